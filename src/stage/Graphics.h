#pragma once

#include "engine/Asset.h"
#include "engine/Matrix.h"
#include "engine/Picture.h"
#include "engine/Subsystem.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace drevan::engine {
class Engine;
class OffscreenGl;
} // namespace drevan::engine

namespace drevan::stage {

class Camera;
class Canvas;
class Drawing;
class Light;
class Material;
class Mesh;
class Renderer;
class Window;

/// Draws what the cameras see: into the window in every frame, and into pictures on request. Without a window, only
/// requested pictures are drawn.
class Graphics : public engine::Subsystem {
public:
    explicit Graphics(engine::Engine& engine);
    ~Graphics() override;

    /// Draws the screen as it looks now, at any size. Returns nothing, after logging an error, if the machine has no
    /// OpenGL ES 3.
    std::optional<engine::Picture> TakePicture(int width, int height);

    /// The width of the window in pixels or, if there is no window, of the last picture.
    int ScreenWidth() const { return width; }
    int ScreenHeight() const { return height; }

    /// Returns all canvases, including hidden ones. Later ones cover earlier ones.
    const std::vector<Canvas*>& Canvases() const { return canvases; }

    /// Shows a mesh in this frame only. A mesh with bones has to be baked first (MeshRenderer::Bake).
    void DrawOnce(engine::Asset<Mesh> mesh, engine::Asset<Material> material, const engine::Matrix& at, int layer = 0);

    /// Returns the enabled camera that is drawn first on the screen, or null. Sounds are heard from its position.
    const Camera* FirstCamera() const;

    /// Returns the number of draw calls in the last frame.
    int DrawCalls() const;
    /// Returns the number of textures, buffers and other objects that the graphics driver keeps.
    int ObjectCount() const;

private:
    friend class Camera;
    friend class Canvas;
    friend class Light;
    friend class Renderer;
    friend class Window;

    void OnInput() override;
    void OnDraw() override;
    void SetWindow(Window* newWindow);
    /// Makes the OpenGL context current, and creates it if necessary. Returns false, after logging an error, if that
    /// fails.
    bool Open();
    void MakeCurrent();
    void Close();
    void ArrangeScreens();
    void Draw();
    void DrawWorld(const Camera& camera, const Light* light);
    /// Draws the canvases of a camera or, if `camera` is null, those that have no camera.
    void DrawScreens(const Camera* camera, const Light* light);
    /// Returns the size of the camera's target texture or, if it has none, of the screen.
    std::pair<int, int> SizeFor(const Camera* camera) const;

    engine::Engine& engine;
    std::vector<Camera*> cameras;
    std::vector<Canvas*> canvases;
    std::vector<Renderer*> renderers;
    std::vector<Light*> lights;
    /// A mesh that DrawOnce shows in the current frame.
    struct OneFrameMesh {
        engine::Asset<Mesh> mesh;
        engine::Asset<Material> material;
        engine::Matrix at;
        int layer;
    };
    std::vector<OneFrameMesh> oneFrameMeshes;
    Window* window = nullptr;
    std::unique_ptr<engine::OffscreenGl> offscreen; ///< only used without a window
    std::unique_ptr<Drawing> drawing;
    int width = 1280;
    int height = 720;
    int64_t frameNumber = 0; ///< counts all drawn frames, including those for TakePicture
};

} // namespace drevan::stage
