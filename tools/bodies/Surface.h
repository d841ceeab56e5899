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
    uint16_t solid = 0; ///< in Body::solids
    uint8_t marks = 0;
};

/// Triangles over points, counter-clockwise seen from outside (in a world whose z points to the viewer).
struct Surface {
    std::vector<Vec> points;
    std::vector<Triangle> triangles;

    void Add(const Surface& other);
    void RemoveTriangles(const std::function<bool(const Triangle&)>& isUnwanted);
    /// Forgets points that no triangle has.
    void RemoveUnusedPoints();
    /// Gives the mark to what lies where the measure is positive. Triangles that the border crosses are split.
    void SetMark(Mark mark, const std::function<float(Vec, const Triangle&)>& measure);
    Vec Normal(const Triangle& triangle) const; ///< as long as the triangle has twice the area
};

/// The surface of one solid in triangles of about 6 mm.
Surface MakeSurface(const Body& body, size_t solid);

/// The whole body: all that shows, marked.
Surface MakeSurface(const Body& body);

/// Fewer and fewer triangles: one surface for each of the wanted numbers, which fall. Where `weight` is high more stay.
std::vector<Surface> Simplify(const Surface& surface, const std::vector<size_t>& wanted,
                              const std::function<float(Vec, const Triangle&)>& weight);

} // namespace drevan::bodies
