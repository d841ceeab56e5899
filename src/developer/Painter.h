#pragma once

#include "engine/Picture.h"
#include "engine/Resources.h"
#include "stage/MeshBuilder.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace drevan {

namespace engine {
class OffscreenGl;
}
namespace stage {
class Drawing;
}

/// Draws simple pictures for developers, without a scene: flat strips on the ground, and solids above it that throw
/// shadows.
class Painter {
public:
    /// Where a picture is taken from. The height, in metres, is what is seen of the plane at the target.
    struct View {
        engine::Vector3 position;
        engine::Vector3 target;
        float height = 2;
    };

    /// The folder "content" holds the shaders.
    explicit Painter(const std::string& content);
    ~Painter();

    /// A strip on the ground (height 0). Later ones cover earlier ones.
    void AddStrip(engine::Vector3 from, engine::Vector3 to, float width, engine::Colour colour);
    stage::MeshBuilder solids;

    /// Shows what was added since the last picture. Nothing, with an error line, on a machine without OpenGL ES 3.
    std::optional<engine::Picture> Draw(const View& view, int width, int height);

private:
    engine::Resources resources;
    const std::unique_ptr<engine::OffscreenGl> gl;
    std::unique_ptr<stage::Drawing> drawing;
    std::vector<stage::Corner> corners; ///< of the strips
    std::vector<uint32_t> triangles;
};

} // namespace drevan
