/*
 * Projects points onto a line and finds where two lines cross, using dot and cross products of x
 * and y. Where a point on the line is needed, its position along the line is found first and the
 * point is interpolated from it.
 */
#include "math/FixSegment.h"

#include "math/FixMath.h"

namespace drevan {

namespace {
constexpr WrapInt CrossXY(IntVector3 a, IntVector3 b) { return WrapInt(a.x) * b.y - WrapInt(a.y) * b.x; }
constexpr WrapInt DotXY(IntVector3 a, IntVector3 b) { return WrapInt(a.x) * b.x + WrapInt(a.y) * b.y; }
} // namespace

RecyclePool<FixSegment> FixSegment::Pool;

SFix FixSegment::ProjectParameter(IntVector3 p) const
{
    const IntVector3 line = points[1] - points[0];
    const int64_t length = line.Length(); // divisions by a length of 0 give 0
    // For a line from (0, 0) to (1000, 0) and p at (250, 40), this gives 250 and the result is
    // 0.25.
    const WrapInt along = DotXY(p - points[0], line) / length;
    return SFix::FromLong(along.value) / length;
}

int64_t FixSegment::ClosestPoint(IntVector3 p, SFix& t) const
{
    t = ProjectParameter(p);
    const auto interpolate = [&](int64_t start, int64_t end) {
        return SFix::ToLong(SFix::FromLong(start) + t * (WrapInt(end) - start).value);
    };
    const IntVector3 nearest{interpolate(points[0].x, points[1].x), interpolate(points[0].y, points[1].y), 0};
    return (nearest - p).Length();
}

bool FixSegment::IsOnLeft(IntVector3 p) const { return CrossXY(points[1] - points[0], p - points[0]).value > 0; }

IntVector3 FixSegment::IntersectLines(const FixSegment& other, SFix& t) const
{
    const IntVector3 line = points[1] - points[0];
    const IntVector3 otherLine = other.points[1] - other.points[0];
    // Dividing here makes the quotient below count in 1/10000: products of 1000000 and 500000 give
    // 500000 / 100 = 5000, halfway along. Lines whose product is below 10000 also count as
    // parallel.
    const WrapInt denominator = CrossXY(line, otherLine) / 10000;
    if (denominator.value == 0) return points[0];
    const WrapInt numerator = CrossXY(otherLine, points[0] - other.points[0]);
    t = FixMath::Unscaled((numerator / denominator).value);
    return points[0] + line * t;
}

} // namespace drevan
