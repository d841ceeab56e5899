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

/// What the sun, the sky and the weather do to a picture; Common.glsl reads it like this.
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

/// Brings draw lists into a picture with OpenGL ES 3, and keeps what the graphics driver needs for that. Every call
/// needs the context to be current in which it was made.
class Drawing {
public:
    explicit Drawing(const engine::Resources& resources);
    ~Drawing();

    /// Starts a picture. Several samples for each pixel smooth its edges.
    void Begin(int newWidth, int newHeight, int newSamples);
    void Clear(engine::Colour background);
    /// What is drawn next covers all that there is.
    void ClearDepth();
    /// What comes next goes into that texture or, without one, into the picture again.
    void DrawInto(const Texture* texture);
    /// What comes next stays in that part of it, counted from the lower left corner, until there is another one.
    void StayIn(const Rect& newPart);
    /// What comes next into the texture gets several samples for each pixel, until Finish puts them together.
    void Refine(int frameSamples);
    /// All is drawn that the texture is to show.
    void Finish();
    /// Copies what was drawn so far into a texture of any size.
    void CopyTo(const Texture& texture);
    void Draw(const DrawList& list, const Daylight& daylight, float seconds);
    /// Copies the picture to the window whose context this is.
    void Show();
    engine::Picture Read();

    int DrawCalls() const { return drawCalls; }
    int ObjectCount() const { return context->Count(); }

    static constexpr Rect kWhole{{0, 0}, {1, 1}};

private:
    struct Frame {
        GlObject frame, colour, depth;
    };
    struct Thing;
    struct Batch;

    static int MostSamples(int wanted);
    Frame MakeFrame(std::pair<int, int> size, int frameSamples) const;
    /// The frame from which the picture can be read and copied.
    unsigned Resolve() const;
    /// Gives a texture what it has so far.
    void PutTogether() const;

    void UploadView(const View& view, const Daylight& daylight, float seconds);
    /// The things of a list in the order in which they are drawn.
    std::vector<Thing> Sort(const DrawList& list);
    /// Brings neighbours together that one call can draw, and all that they need to the graphics driver.
    std::vector<Batch> Upload(const DrawList& list, std::span<const Thing> things);
    void DrawBatch(const Batch& batch);

    const Shader* Find(const std::string& shader, bool cutsOut);
    void Bind(const Mesh& mesh);
    void Bind(const Texture& texture);
    void BindTextures(const Shader& shader, const Material& material);

    const engine::Resources& resources;
    const std::shared_ptr<GlContext> context = std::make_shared<GlContext>();
    /// By name and whether they cut out what is clear; null for those that don't work.
    std::map<std::pair<std::string, bool>, std::unique_ptr<Shader>> shaders;
    GlObject viewBuffer, placeBuffer;
    GlObject corners, cornerBuffer, triangleBuffer; ///< of the list that is drawn
    Texture white;
    const Texture* target = nullptr; ///< that is drawn into now; null for the picture
    Rect part = kWhole;              ///< of it
    int width = 0;
    int height = 0;
    int samples = 0;
    int drawCalls = 0;
    Frame drawn;
    Frame resolved; ///< the same with one sample a pixel; unused when it has only one anyway
    /// What stands in for a texture that gets several.
    struct Refined {
        Frame frame;
        std::pair<int, int> size;
        int samples = 0;
        bool isInUse = false;
    };
    Refined refined;
};

} // namespace drevan::stage
