/*
 * Collects the vertices and triangles of simple shapes until Build moves them into a mesh. The
 * shapes take the builder's current colour and bone, so both have to be set before a shape is
 * added, and they stay set after Build. AddBox is made of faces, while AddRod and AddBall merely
 * choose the axes for AddSolid.
 */
#include "stage/MeshBuilder.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace drevan::stage {

using engine::Vector3;

void MeshBuilder::AddVertex(Vector3 place, Vector3 normal, float u, float v)
{
    // The normal may have any length but zero. The weights keep their default, so the vertex
    // follows a single bone entirely.
    vertices.push_back({place, normal.Normalized(), u, v, ToBytes(colour), {bone}});
}

void MeshBuilder::AddFace(const std::array<Vector3, 4>& places, const std::array<engine::Colour, 4>& colours)
{
    const auto first = uint32_t(vertices.size());
    // The order of the factors makes the normal point to the front: the corners (0,0,0), (1,0,0),
    // (1,1,0) give (0,0,-1).
    const Vector3 normal = Cross(places[2] - places[0], places[1] - places[0]);
    for (int i = 0; i < 4; ++i) {
        // v counts from the top, so the first corner gets (0, 1), the bottom left of the texture.
        AddVertex(places[i], normal, i == 1 || i == 2, i < 2);
        vertices.back().colour = ToBytes(colours[i]);
    }
    for (const uint32_t vertex : {0, 1, 2, 0, 2, 3})
        triangles.push_back(first + vertex);
}

void MeshBuilder::AddBox(Vector3 least, Vector3 most)
{
    // The bits of a corner choose between least and most: 1 for x, 2 for y, 4 for z. Corner 5 has
    // the most x, the least y and the most z.
    const auto at = [&](int corner) {
        return Vector3{corner & 1 ? most.x : least.x, corner & 2 ? most.y : least.y, corner & 4 ? most.z : least.z};
    };
    constexpr int kFaces[][4] = {{0, 1, 3, 2}, {5, 4, 6, 7}, {4, 0, 2, 6}, {1, 5, 7, 3}, {2, 3, 7, 6}, {4, 5, 1, 0}};
    for (const auto& face : kFaces)
        AddFace({at(face[0]), at(face[1]), at(face[2]), at(face[3])});
}

void MeshBuilder::AddSolid(Vector3 from, Vector3 to, Vector3 side, Vector3 depth, float taper)
{
    constexpr int kAround = 12; // faces around each ring
    constexpr int kRings = 6;   // from pole to pole; the middle ring is added twice, once for each end
    const float width = side.Length(), thickness = depth.Length(), height = std::min(width, thickness);
    // Neither `side` nor `depth` may have length 0, as the normals are divided by their squares.
    Vector3 cap = Cross(depth, side).Normalized(); // makes the rings run counter-clockwise
    // The cap has to point from `from` to `to`. Depth is reversed with it, or the triangles would
    // face inwards.
    if (Dot(cap, to - from) < 0) {
        cap = cap * -1;
        depth = depth * -1;
    }

    const auto first = uint32_t(vertices.size());
    for (int ring = 0; ring <= kRings + 1; ++ring) {
        const bool isFar = ring > kRings / 2;
        // Rings 0 to 3 lie around `from` at -90, -60, -30 and 0 degrees, rings 4 to 7 around `to`
        // at 0, 30, 60 and 90.
        const float latitude = std::numbers::pi_v<float> * (float(isFar ? ring - 1 : ring) / kRings - 0.5f);
        // The last vertex of a ring repeats the place of the first, but with u = 1 instead of 0,
        // so that the texture closes.
        for (int i = 0; i <= kAround; ++i) {
            const float longitude = 2 * std::numbers::pi_v<float> * float(i) / kAround;
            const float x = std::cos(latitude) * std::cos(longitude), y = std::sin(latitude),
                        z = std::cos(latitude) * std::sin(longitude);
            const Vector3 out = (side * x + depth * z + cap * (y * height)) * (isFar ? taper : 1);
            const Vector3 normal = side * (x / Dot(side, side)) + depth * (z / Dot(depth, depth)) + cap * (y / height);
            AddVertex((isFar ? to : from) + out, normal, float(i) / kAround, 1 - float(ring) / (kRings + 1));
            if (ring == 0 || i == 0) continue;
            // A ring has 13 vertices. For ring 1 and i = 1, `at` is 14 and `below` is 1 after
            // `first`, which gives the triangles 0, 1, 14 and 0, 14, 13.
            const uint32_t at = first + ring * (kAround + 1) + i, below = at - kAround - 1;
            triangles.insert(triangles.end(), {below - 1, below, at, below - 1, at, at - 1});
        }
    }
}

void MeshBuilder::AddRod(Vector3 from, Vector3 to, float radius, float taper)
{
    const Vector3 along = to - from;
    // The cross product with the y axis shrinks to nothing for an upright rod, so a steep one uses
    // the x axis.
    const Vector3 side = Cross(along, std::abs(along.y) < 0.9f * along.Length() ? Vector3{0, 1, 0} : Vector3{1, 0, 0});
    AddSolid(from, to, side.Normalized() * radius, Cross(along, side).Normalized() * radius, taper);
}

void MeshBuilder::AddBall(Vector3 centre, float radius) { AddSolid(centre, centre, {radius, 0, 0}, {0, 0, radius}, 1); }

engine::Asset<Mesh> MeshBuilder::Build(std::vector<Mesh::Bone> bones)
{
    return engine::Asset<Mesh>::Make(std::exchange(vertices, {}), std::exchange(triangles, {}), std::move(bones));
}

} // namespace drevan::stage
