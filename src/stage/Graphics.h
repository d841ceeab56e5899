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

/// Draws what the cameras see: into the window in each frame, and into pictures for whoever asks. Without a window
/// nothing else is drawn.
class Graphics : public engine::Subsystem {
public:
    explicit Graphics(engine::Engine& engine);
    ~Graphics() override;

    /// The screen as it looks now, at any size. Nothing, with an error line, on a machine without OpenGL ES 3.
    std::optional<engine::Picture> TakePicture(int width, int height);

    /// In pixels; without a window that of the last picture.
    int ScreenWidth() const { return width; }
    int ScreenHeight() const { return height; }

    /// In the order in which they cover each other, also those that aren't shown.
    const std::vector<Canvas*>& Canvases() const { return canvases; }

    /// Shows a mesh at that place in this frame only. One with bones can't be shown like this, but baked.
    void DrawOnce(engine::Asset<Mesh> mesh, engine::Asset<Material> material, const engine::Matrix& at, int layer = 0);

    /// The first one of those that are on, or null. What is heard is heard from there.
    const Camera* FirstCamera() const;

    /// How many calls of the graphics driver the last drawing took.
    int DrawCalls() const;
    /// How many textures, buffers and so on the graphics driver keeps.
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
    /// Makes sure that there is something to draw with. False, with an error line, when there can't be.
    bool Open();
    void MakeCurrent();
    void Close();
    void ArrangeScreens();
    void Draw();
    void DrawWorld(const Camera& camera, const Light* light);
    /// Those that belong to the camera or, without one, to none.
    void DrawScreens(const Camera* camera, const Light* light);
    /// Of the picture that the camera takes part in.
    std::pair<int, int> SizeFor(const Camera* camera) const;

    engine::Engine& engine;
    std::vector<Camera*> cameras;
    std::vector<Canvas*> canvases;
    std::vector<Renderer*> renderers;
    std::vector<Light*> lights;
    struct Once {
        engine::Asset<Mesh> mesh;
        engine::Asset<Material> material;
        engine::Matrix at;
        int layer;
    };
    std::vector<Once> once;
    Window* window = nullptr;
    std::unique_ptr<engine::OffscreenGl> offscreen; ///< only without a window
    std::unique_ptr<Drawing> drawing;
    int width = 1280;
    int height = 720;
    int64_t picture = 0; ///< counts them
};

} // namespace drevan::stage
