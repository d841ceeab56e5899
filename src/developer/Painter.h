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

/// Draws simple pictures for developers without needing a scene. They consist of flat strips on the ground and solids
/// that cast shadows.
class Painter {
public:
    /// The viewpoint of a picture. `height` is the visible height at the target, in metres.
    struct View {
        engine::Vector3 position;
        engine::Vector3 target;
        float height = 2;
    };

    /// `content` is the path of the folder "content", where the shaders are.
    explicit Painter(const std::string& content);
    ~Painter();

    /// Adds a strip on the ground, at height 0. Later strips cover earlier ones.
    void AddStrip(engine::Vector3 from, engine::Vector3 to, float width, engine::Colour colour);
    stage::MeshBuilder solids;

    /// Draws everything that was added since the last picture. Returns nothing, after logging an error, if the machine
    /// has no OpenGL ES 3.
    std::optional<engine::Picture> Draw(const View& view, int width, int height);

private:
    engine::Resources resources;
    const std::unique_ptr<engine::OffscreenGl> gl;
    std::unique_ptr<stage::Drawing> drawing;
    std::vector<stage::Vertex> vertices; ///< of the strips
    std::vector<uint32_t> triangles;
};

} // namespace drevan
