/*
 * Builds a ribbon with two vertices per point, pushed apart at right angles to both the line and
 * the direction of view. It is rebuilt on every Draw, because it depends on the camera.
 */
#include "stage/effects/Line.h"

#include "engine/SceneObject.h"
#include "stage/DrawList.h"
#include "stage/motion/Ease.h"

#include <algorithm>

namespace drevan::stage {

using engine::Vector3;

void Line::Draw(DrawList& list)
{
    // A single point has no direction, and `part` would divide by zero.
    if (points.size() < 2) return;
    const engine::Matrix& world = Object().transform.WorldMatrix();
    const auto at = [&](size_t i) { return isLocal ? world * points[i] : points[i]; };
    const engine::Matrix view = list.view.fromWorld.Inverse();

    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vector3 place = at(i);
        // Inner points use the direction between their neighbours, which makes the corners even.
        const Vector3 along = at(std::min(i + 1, points.size() - 1)) - at(i > 0 ? i - 1 : 0);
        const float part = float(i) / float(points.size() - 1);
        const Vector3 side = Cross(along, list.view.isFlat ? view.z : place - view.origin).Normalized() *
                             (Mix(width.x, width.y, part) / 2);
        const Bytes4 tint = ToBytes(Mix(colour, endColour, part));
        vertices.push_back({place - side, {}, part, 1, tint});
        vertices.push_back({place + side, {}, part, 0, tint});
        if (i == 0) continue;
        const auto last = uint32_t(i) * 2;
        // For i = 1 these are the triangles 0, 2, 1 and 1, 2, 3.
        triangles.insert(triangles.end(), {last - 2, last, last - 1, last - 1, last, last + 1});
    }
    list.Add(material ? *material : Material::kPlain, vertices, triangles, at(points.size() / 2));
}

} // namespace drevan::stage
