#pragma once

#include "math/IntVector3.h"

#include <array>

namespace drevan {

class FixSegment;

/// A triangle in space that can tell whether something flew through it.
class FixTriangle {
public:
    /// Corner 0, 1 or 2; std::out_of_range for any other.
    void SetVertex(int32_t i, IntVector3 corner) { vertices.at(i) = corner; }
    /// Of any length, but square to the triangle.
    void SetNormals(IntVector3 n) { normal = n; }

    /// Does the segment pass through the triangle? Its edges belong to it; a segment that starts or ends in its plane
    /// doesn't pass. `hit` is set as soon as the segment crosses the plane.
    bool IntersectSegment(const FixSegment& segment, IntVector3& hit) const;

private:
    std::array<IntVector3, 3> vertices;
    IntVector3 normal;
};

} // namespace drevan
