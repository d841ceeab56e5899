#pragma once

#include "engine/Matrix.h"
#include "stage/Mesh.h"
#include "stage/screen/Rect.h"

#include <vector>

namespace drevan::stage {

class DrawList;
class Material;

/// Collects flat rectangles with the same material, such as letters or the pieces of a picture.
class Quads {
public:
    /// All positions are in the local coordinates of `object`.
    explicit Quads(const engine::Matrix& object) : object(object) {}

    /// Adds a rectangle that shows `part` of the texture, with `part.from` at `area.from`. The colours belong to its
    /// corners: first `area.from`, then the corner to the right of it, and so on around the rectangle.
    void Add(const Rect& area, const Rect& part, const std::array<Bytes4, 4>& colours);
    void Add(const Rect& area, const Rect& part, Bytes4 colour) { Add(area, part, {colour, colour, colour, colour}); }
    /// Adds triangles that all share the first vertex.
    void AddFan(std::span<const Vertex> fan);

    /// Adds everything collected so far to a draw list, and starts again.
    void Draw(DrawList& list, const Material& material);

private:
    const engine::Matrix object;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
