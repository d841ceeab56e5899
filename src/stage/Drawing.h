#pragma once

#include "engine/Picture.h"
#include "engine/Resources.h"
#include "stage/DrawList.h"
#include "stage/Gl.h"
#include "stage/screen/Rect.h"

#include <map>
#include <memory>

namespace drevan::stage {

class Shader;

/// Sun, sky and weather of a frame, laid out like the last fields of the uniform block View in Common.glsl.
struct Daylight {
    engine::Vector3 toSun{0, 1, 0};
    float hazePerMetre = 0;
    engine::Vector3 sun;
    float shadow = 0;
    engine::Vector3 sky;
    float buildings = 1;
    engine::Vector3 haze;
    float clouds = 0;
    engine::Vector3 zenith;
    float wetness = 0;
    engine::Vector3 grass{1, 1, 1};
    float lamps = 0;
};

/// Renders draw lists with OpenGL ES 3 and owns the OpenGL objects needed for it. The context in which an instance was
/// made has to be current in every call.
class Drawing {
public:
    explicit Drawing(const engine::Resources& resources);
    ~Drawing();

    /// Starts a new frame. Several samples for each pixel smooth its edges.
    void Begin(int newWidth, int newHeight, int newSamples);
    void Clear(engine::Colour background);
    /// Clears depth and stencil but keeps the colours, so that whatever is drawn next covers the frame so far.
    void ClearDepth();
    /// Redirects drawing into a texture, or back into the frame if `texture` is null.
    void DrawInto(const Texture* texture);
    /// Fits everything that's drawn until the next call into a part of the frame or texture. The whole runs from 0, 0
    /// in the lower left corner to 1, 1.
    void SetViewport(const Rect& newPart);
    /// Gives the current texture several samples for each pixel, until Finish merges them.
    void UseMultisampling(int frameSamples);
    /// Completes the current texture: merges its samples and updates its mipmaps.
    void Finish();
    /// Copies what has been drawn so far into a texture, scaled to its size.
    void CopyTo(const Texture& texture);
    void Draw(const DrawList& list, const Daylight& daylight, double seconds);
    /// Copies the frame to the window that the OpenGL context belongs to.
    void Show();
    engine::Picture Read();

    int DrawCalls() const { return drawCalls; }
    int ObjectCount() const { return context->Count(); }

    static constexpr Rect kWhole{{0, 0}, {1, 1}};

private:
    /// A framebuffer with the renderbuffers that it draws into.
    struct Framebuffer {
        GlObject object, colour, depth;
    };
    struct SortedItem;
    struct Batch;

    /// Returns the wanted number of samples or, if the driver supports fewer, its highest number; 0 for no smoothing.
    static int SupportedSamples(int wanted);
    Framebuffer MakeFramebuffer(std::pair<int, int> size, int frameSamples) const;
    /// Merges the samples of the frame and returns the framebuffer that it can be read from.
    unsigned Resolve() const;
    /// Merges the samples drawn so far into the current texture.
    void ResolveSamples() const;

    void UploadView(const View& view, const Daylight& daylight, double seconds);
    /// Returns the list's items in drawing order.
    std::vector<SortedItem> Sort(const DrawList& list);
    /// Merges neighbours that can be drawn with one call, and uploads the data of all of them.
    std::vector<Batch> Upload(const DrawList& list, std::span<const SortedItem> items);
    void DrawBatch(const Batch& batch);

    const Shader* Find(const std::string& shader, bool cutsOut);
    void Bind(const Mesh& mesh);
    void Bind(const Texture& texture);
    void BindTextures(const Shader& shader, const Material& material);

    const engine::Resources& resources;
    const std::shared_ptr<GlContext> context = std::make_shared<GlContext>();
    /// By name and whether the shader discards transparent pixels; null for shaders that failed to load.
    std::map<std::pair<std::string, bool>, std::unique_ptr<Shader>> shaders;
    GlObject viewBuffer, transformBuffer;
    GlObject vertexArray, vertexBuffer, triangleBuffer; ///< for triangles that belong to no mesh
    Texture white;
    const Texture* target = nullptr; ///< the texture to draw into; null for the frame
    Rect part = kWhole;              ///< the part of the frame or texture that drawing is limited to
    int width = 0;
    int height = 0;
    int samples = 0;
    int drawCalls = 0;
    Framebuffer drawn;    ///< the frame, with several samples for each pixel if it's smoothed
    Framebuffer resolved; ///< the same frame with its samples merged; unused without anti-aliasing
    /// The framebuffer with several samples for each pixel that replaces a texture's own between UseMultisampling and
    /// Finish.
    struct Multisampled {
        Framebuffer framebuffer;
        std::pair<int, int> size;
        int samples = 0;
        bool isInUse = false;
    };
    Multisampled multisampled;
};

} // namespace drevan::stage
