#pragma once

#include "stage/Mesh.h"

namespace drevan::stage {

/// Builds a mesh from simple shapes.
class MeshBuilder {
public:
    engine::Colour colour; ///< colour of the shapes that are added next
    uint8_t bone = 0;      ///< index of the bone that these shapes follow

    /// Adds a quadrilateral with its vertices counter-clockwise as seen from the front. The first vertex shows the
    /// bottom left corner of the texture.
    void AddFace(const std::array<engine::Vector3, 4>& places) { AddFace(places, {colour, colour, colour, colour}); }
    void AddFace(const std::array<engine::Vector3, 4>& places, const std::array<engine::Colour, 4>& colours);
    void AddBox(engine::Vector3 least, engine::Vector3 most);

    /// Adds a rounded solid between two points, such as a limb, a head or a post. `side` and `depth` are perpendicular
    /// to each other and as long as half its width and half its depth at `from`; at `to` it is `taper` times as thick.
    void AddSolid(engine::Vector3 from, engine::Vector3 to, engine::Vector3 side, engine::Vector3 depth, float taper);
    /// Adds a rounded solid with a circular cross-section.
    void AddRod(engine::Vector3 from, engine::Vector3 to, float radius, float taper = 1);
    void AddBall(engine::Vector3 centre, float radius);

    /// Returns a mesh of all shapes added so far and starts a new one.
    engine::Asset<Mesh> Build(std::vector<Mesh::Bone> bones = {});

private:
    void AddVertex(engine::Vector3 place, engine::Vector3 normal, float u, float v);

    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
