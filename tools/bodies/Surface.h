#pragma once

#include "bodies/Body.h"

#include <array>
#include <cstdint>
#include <functional>

namespace drevan::bodies {

/// Where a triangle lies. Borders between marks stay sharp and exact, however few triangles are left.
enum Mark : uint8_t {
    Back = 1, ///< on the back half of its garment
    LeftSleeve = 2,
    RightSleeve = 4,
    Collar = 8,
    Hair = 8,    ///< on skin
    Lining = 16, ///< inside an opening of its garment
};

struct Triangle {
    std::array<uint32_t, 3> points;
    uint16_t solid = 0; ///< index in Body::solids
    uint8_t marks = 0;
};

/// Triangles over points, counter-clockwise seen from outside (in a world whose z points to the viewer).
struct Surface {
    std::vector<Vec> points;
    std::vector<Triangle> triangles;

    void Add(const Surface& other);
    void RemoveTriangles(const std::function<bool(const Triangle&)>& isUnwanted);
    /// Removes points that belong to no triangle.
    void RemoveUnusedPoints();
    /// Marks everything where the measure is positive. Triangles that lie across the border are split.
    void SetMark(Mark mark, const std::function<float(Vec, const Triangle&)>& measure);
    Vec Normal(const Triangle& triangle) const; ///< its length is twice the triangle's area
};

/// Returns the surface of one solid, in triangles of about 6 mm.
Surface MakeSurface(const Body& body, size_t solid);

/// Returns everything that is visible of the body, with its marks.
Surface MakeSurface(const Body& body);

/// Returns a simpler surface for each of the given numbers of triangles, of which the largest has to come first. More
/// triangles stay where `weight` is high.
std::vector<Surface> Simplify(const Surface& surface, const std::vector<size_t>& triangleCounts,
                              const std::function<float(Vec, const Triangle&)>& weight);

} // namespace drevan::bodies
