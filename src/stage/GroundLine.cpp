#include "stage/GroundLine.h"

#include "engine/SceneObject.h"
#include "stage/DrawList.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::Vector3;

namespace {

const Material kMaterial("GroundLine");

/// Returns the direction to the left of a line from a to b, along the ground.
Vector3 Side(Vector3 a, Vector3 b) { return Cross(b - a, {0, 1, 0}).Normalized(); }

} // namespace

std::vector<Vector3> GroundLine::Arc(Vector3 centre, float radius, float from, float to)
{
    constexpr float kPiece = 3; // in degrees
    const int pieces = std::max(1, int(std::ceil(std::abs(to - from) / kPiece)));
    std::vector<Vector3> points;
    for (int i = 0; i <= pieces; ++i) {
        const float angle = std::lerp(from, to, float(i) / float(pieces)) / engine::kDegrees;
        points.push_back(centre + Vector3{std::cos(angle), 0, std::sin(angle)} * radius);
    }
    return points;
}

void GroundLine::Draw(DrawList& list)
{
    if (list.view.isScreen || points.size() < 2) return;
    std::vector<Vector3> path;
    for (const Vector3 point : points)
        path.push_back(Object().transform.ToWorld(point));
    const bool isClosed = (path.front() - path.back()).Length() < 1e-3f;
    float reach = width / 2 + 0.5f; // room for soft edges: far away, a pixel is this wide
    if (isClosed)                   // the pieces of a small ring must not reach across its centre
        reach = std::min(reach, (path[0] - path[path.size() / 2]).Length() / 2);

    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i < path.size(); ++i) {
        const Vector3 before = i > 0 ? path[i - 1] : isClosed ? path[path.size() - 2] : path[0] * 2 - path[1];
        const Vector3 after = i + 1 < path.size() ? path[i + 1] : isClosed ? path[1] : path[i] * 2 - path[i - 1];
        // Neighbouring pieces meet on the bisector of their angle. Sharp corners are cut off.
        const Vector3 side = Side(before, path[i]);
        const Vector3 half = (side + Side(path[i], after)).Normalized();
        const float stretch = 1 / std::max(Dot(side, half), 0.25f);

        for (const float across : {-reach, reach}) {
            Vertex& vertex = vertices.emplace_back();
            vertex.position = path[i] + half * (across * stretch);
            vertex.u = across; // the shader takes these as distances, not as a place in a texture
            vertex.v = width / 2;
            vertex.colour = ToBytes(colour);
        }
        if (i == 0) continue;
        const auto last = uint32_t(i) * 2;
        triangles.insert(triangles.end(), {last - 2, last, last - 1, last - 1, last, last + 1});
    }
    list.Add(kMaterial, vertices, triangles, path[0]);
}

} // namespace drevan::stage
