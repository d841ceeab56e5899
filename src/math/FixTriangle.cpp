/*
 * Finds where a segment crosses the plane of a triangle, then checks whether that point lies
 * within the triangle.
 */
#include "math/FixTriangle.h"

#include "math/FixSegment.h"

namespace drevan {

bool FixTriangle::IntersectSegment(const FixSegment& segment, IntVector3& hit) const
{
    const IntVector3 start = segment.GetPoint(0);
    const IntVector3 direction = segment.GetPoint(1) - start;
    // Both products contain the length of the normal, which cancels out in t. With a height of 300
    // and a climb of -400, t is 0.75.
    const int64_t height = IntVector3::Dot(normal, start - vertices[0]);
    const int64_t climb = IntVector3::Dot(normal, direction);
    if (climb == 0) return false;
    const SFix t = -SFix::FromLong(height) / climb;
    if (t <= SFix::kZero || t >= SFix::kOne) return false;
    hit = start + direction * t;

    // The position of the hit, as shares of the two edges that start at corner 0, in 1/10000.
    const IntVector3 edge1 = vertices[1] - vertices[0];
    const IntVector3 edge2 = vertices[2] - vertices[0];
    const IntVector3 inside = hit - vertices[0];
    const WrapInt d11 = IntVector3::Dot(edge1, edge1);
    const WrapInt d12 = IntVector3::Dot(edge1, edge2);
    const WrapInt d22 = IntVector3::Dot(edge2, edge2);
    const WrapInt h1 = IntVector3::Dot(inside, edge1);
    const WrapInt h2 = IntVector3::Dot(inside, edge2);
    // For edges (100, 0, 0) and (0, 100, 0) and inside (25, 50, 0), scale is -10000 and the shares
    // are 2500 and 5000.
    const WrapInt scale = (d12 * d12 - d11 * d22) / 10000;
    const int64_t share1 = ((d12 * h2 - d22 * h1) / scale).value;
    const int64_t share2 = ((d12 * h1 - d11 * h2) / scale).value;
    // Once share1 is known to be 0 or more, the subtraction can't overflow, as a sum of the shares
    // could.
    return share1 >= 0 && share2 >= 0 && share2 <= 10000 - share1;
}

} // namespace drevan
