/*
 * Collects what one view shows, in flat arrays that items refer to by index. On a screen, each new
 * thing is compared with the visible area and put into a layer, so that things with the same
 * material can share a draw call without changing what covers what. Triangles that reach beyond
 * the visible area are cut to it here, on the CPU; meshes are taken whole. The limits and
 * `isInSun` in force at the time of an Add apply to that item, so they have to be set before it.
 */
#include "stage/DrawList.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::Vector3;

void DrawList::Add(const Mesh& mesh, const Material& material, std::span<const engine::Matrix> at)
{
    // Needs at least one transform. With bones, the first one stands for the whole mesh.
    const float distance = view.isScreen ? 0 : (view.fromWorld * at[0].origin).z;
    // The extent of a mesh isn't calculated; for the layers it counts as covering the whole
    // visible area.
    const uint32_t layer = view.isScreen ? LayerFor(material, limits.shown) : 0;
    items.push_back({&material, &mesh, uint32_t(transforms.size()), uint32_t(at.size()), distance, layer, isInSun});
    transforms.insert(transforms.end(), at.begin(), at.end());
}

void DrawList::Add(const Material& material, std::span<const Vertex> newVertices,
                   std::span<const uint32_t> newTriangles, Vector3 middle)
{
    const auto first = uint32_t(triangles.size());
    const float distance = view.isScreen ? 0 : (view.fromWorld * middle).z;
    uint32_t layer = 0;
    bool isCut = false;
    if (view.isScreen) {
        const Rect area = AreaOf(newVertices), seen = Common(area, limits.shown);
        // Nothing of it is visible, so it takes up neither a layer nor vertices.
        if (seen.from.x >= seen.to.x || seen.from.y >= seen.to.y) return;
        isCut = seen.from != area.from || seen.to != area.to;
        layer = LayerFor(material, seen);
    }
    const size_t firstVertex = vertices.size();
    if (isCut) {
        AddClipped(newVertices, newTriangles);
    } else {
        // The new indices count from 0, but all triangles share one vertex array. If it already
        // holds 100 vertices, index 2 becomes 102.
        for (const uint32_t vertex : newTriangles)
            triangles.push_back(uint32_t(firstVertex) + vertex);
        vertices.insert(vertices.end(), newVertices.begin(), newVertices.end());
    }
    if (limits.alpha < 1)
        for (size_t i = firstVertex; i < vertices.size(); ++i)
            vertices[i].colour[3] = uint8_t(std::lround(float(vertices[i].colour[3]) * limits.alpha));
    // The count is what was really added since `first`. It can be 0 after clipping, if the
    // bounding area touches the visible one but no triangle does; Drawing::Sort skips such items.
    items.push_back({&material, nullptr, first, uint32_t(triangles.size()) - first, distance, layer, isInSun});
}

void DrawList::Clip(const engine::Matrix& object, const Rect& area)
{
    // Two opposite corners are enough without rotation. A negative scale can swap them, hence the
    // minimum and maximum below. Intersecting with the old area means that a nested clip can't
    // show more than the outer one.
    const Vector3 a = view.fromWorld * (object * Vector3{area.from.x, area.from.y, 0});
    const Vector3 b = view.fromWorld * (object * Vector3{area.to.x, area.to.y, 0});
    limits.shown =
        Common(limits.shown, {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}});
}

Rect DrawList::AreaOf(std::span<const Vertex> shape) const
{
    // Starts inside out, so that the first vertex sets both corners.
    Rect area{{kFar, kFar}, {-kFar, -kFar}};
    for (const Vertex& vertex : shape) {
        const Vector3 p = view.fromWorld * vertex.position;
        area = Around(area, {{p.x, p.y}, {p.x, p.y}});
    }
    return area;
}

uint32_t DrawList::LayerFor(const Material& material, const Rect& area)
{
    constexpr size_t kMaxSearched = 40; // layers, so that a large screen stays fast
    const size_t lowest = layers.size() > kMaxSearched ? layers.size() - kMaxSearched : 0;
    // Searches from the top down. With layers A and B, a new thing of material A may join the
    // lower layer if it doesn't overlap B's area; otherwise B would wrongly cover it, and it gets
    // a new layer. Areas only grow, so a layer can count as overlapping where it has a gap.
    for (size_t i = layers.size(); i-- > lowest;) {
        if (layers[i].material == &material) {
            layers[i].area = Around(layers[i].area, area);
            // Layer numbers start at 1, because 0 means the world.
            return uint32_t(i) + 1;
        }
        if (layers[i].area.Overlaps(area)) break;
    }
    layers.push_back({&material, area});
    return uint32_t(layers.size());
}

/// Clips each triangle against the four edges of the visible area in turn.
void DrawList::AddClipped(std::span<const Vertex> shape, std::span<const uint32_t> shapeTriangles)
{
    struct Point {
        Vertex vertex;
        float x, y; // in view coordinates
    };
    // Makes the point at the fraction `t` of the way from a to b. The normal and the bones stay
    // those of a.
    const auto between = [](const Point& a, const Point& b, float t) {
        Point cut = a;
        cut.x = std::lerp(a.x, b.x, t);
        cut.y = std::lerp(a.y, b.y, t);
        cut.vertex.position = a.vertex.position + (b.vertex.position - a.vertex.position) * t;
        cut.vertex.u = std::lerp(a.vertex.u, b.vertex.u, t);
        cut.vertex.v = std::lerp(a.vertex.v, b.vertex.v, t);
        for (int i = 0; i < 4; ++i)
            cut.vertex.colour[i] =
                uint8_t(std::lround(std::lerp(float(a.vertex.colour[i]), float(b.vertex.colour[i]), t)));
        return cut;
    };
    const Rect& shown = limits.shown;
    std::vector<Point> polygon, rest;
    for (size_t i = 0; i + 2 < shapeTriangles.size(); i += 3) {
        polygon.clear();
        for (size_t k = i; k < i + 3; ++k) {
            const Vertex& vertex = shape[shapeTriangles[k]];
            const Vector3 p = view.fromWorld * vertex.position;
            polygon.push_back({vertex, p.x, p.y});
        }
        for (int edge = 0; edge < 4; ++edge) {
            const auto inside = [&](const Point& p) { // distance from the edge; negative outside
                return edge == 0   ? p.x - shown.from.x
                       : edge == 1 ? shown.to.x - p.x
                       : edge == 2 ? p.y - shown.from.y
                                   : shown.to.y - p.y;
            };
            // Keeps the corners inside this edge and adds a point wherever a side crosses it. A
            // side from 3 inside to 1 outside is cut at t = 3 / (3 + 1) = 0.75. A polygon that
            // lies entirely outside ends up empty and stays so.
            rest.clear();
            for (size_t k = 0; k < polygon.size(); ++k) {
                const Point &a = polygon[k], &b = polygon[(k + 1) % polygon.size()];
                const float atA = inside(a), atB = inside(b);
                if (atA >= 0) rest.push_back(a);
                if ((atA < 0) != (atB < 0)) rest.push_back(between(a, b, atA / (atA - atB)));
            }
            polygon.swap(rest);
        }
        const auto first = uint32_t(vertices.size());
        for (const Point& point : polygon)
            vertices.push_back(point.vertex);
        // Splits the convex polygon into a fan around its first point: five points give 0 1 2, 0 2
        // 3 and 0 3 4. Fewer than three give nothing.
        for (uint32_t k = 2; k < polygon.size(); ++k)
            triangles.insert(triangles.end(), {first, first + k - 1, first + k});
    }
}

} // namespace drevan::stage
