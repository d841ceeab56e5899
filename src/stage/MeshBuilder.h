#pragma once

#include "stage/Mesh.h"

namespace drevan::stage {

/// Puts a mesh together from simple shapes.
class MeshBuilder {
public:
    engine::Colour colour; ///< of the next shapes
    uint8_t bone = 0;      ///< that they follow

    /// Four corners, counter-clockwise seen from the front. The texture begins at the first one: the bottom left.
    void AddFace(const std::array<engine::Vector3, 4>& places) { AddFace(places, {colour, colour, colour, colour}); }
    void AddFace(const std::array<engine::Vector3, 4>& places, const std::array<engine::Colour, 4>& colours);
    void AddBox(engine::Vector3 least, engine::Vector3 most);

    /// A rounded solid between two points: limbs, heads and posts are made of it. `side` and `depth` are half its width
    /// and half its depth at `from`, square to each other; at `to` it is `taper` times as thick.
    void AddSolid(engine::Vector3 from, engine::Vector3 to, engine::Vector3 side, engine::Vector3 depth, float taper);
    /// The same, round in section.
    void AddRod(engine::Vector3 from, engine::Vector3 to, float radius, float taper = 1);
    void AddBall(engine::Vector3 centre, float radius);

    /// What was added so far, and starts anew.
    engine::Asset<Mesh> Build(std::vector<Mesh::Bone> bones = {});

private:
    void AddCorner(engine::Vector3 place, engine::Vector3 normal, float u, float v);

    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
