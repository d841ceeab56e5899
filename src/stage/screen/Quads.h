#pragma once

#include "engine/Matrix.h"
#include "stage/Mesh.h"
#include "stage/screen/Rect.h"

#include <vector>

namespace drevan::stage {

class DrawList;
class Material;

/// Gathers flat rectangles of one material, such as letters or the pieces of a picture.
class Quads {
public:
    /// Places are measured in the frame of an object.
    explicit Quads(const engine::Matrix& object) : object(object) {}

    /// `part` is what it shows of the texture, `colours` those of its four corners: both begin at `area.from`, and the
    /// colours go on to the right.
    void Add(const Rect& area, const Rect& part, const std::array<Bytes4, 4>& colours);
    void Add(const Rect& area, const Rect& part, Bytes4 colour) { Add(area, part, {colour, colour, colour, colour}); }
    /// Any shape of triangles around its first corner.
    void AddFan(std::span<const Corner> fan);

    /// Hands them to the list and starts anew.
    void Draw(DrawList& list, const Material& material);

private:
    const engine::Matrix object;
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
