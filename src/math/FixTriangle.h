#pragma once

#include "math/IntVector3.h"

#include <array>

namespace drevan {

class FixSegment;

/// A triangle in space, for checking whether the ball has passed through it.
class FixTriangle {
public:
    /// Sets corner 0, 1 or 2. Any other index throws std::out_of_range.
    void SetVertex(int32_t i, IntVector3 corner) { vertices.at(i) = corner; }
    /// Sets the normal. It may have any length but must be perpendicular to the triangle.
    void SetNormals(IntVector3 n) { normal = n; }

    /// Tells whether the segment passes through the triangle or its edges. A segment that only starts or ends in the
    /// triangle's plane doesn't. `hit` is set whenever the segment crosses the plane, even outside the triangle.
    bool IntersectSegment(const FixSegment& segment, IntVector3& hit) const;

private:
    std::array<IntVector3, 3> vertices;
    IntVector3 normal;
};

} // namespace drevan
