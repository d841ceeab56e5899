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
    const IntVector3 way = points[1] - points[0];
    const int64_t length = way.Length(); // divisions by a length of 0 give 0
    const WrapInt along = DotXY(p - points[0], way) / length;
    return SFix::FromLong(along.value) / length;
}

int64_t FixSegment::ClosestPoint(IntVector3 p, SFix& t) const
{
    t = ProjectParameter(p);
    const auto on = [&](int64_t start, int64_t end) {
        return SFix::ToLong(SFix::FromLong(start) + t * (WrapInt(end) - start).value);
    };
    const IntVector3 foot{on(points[0].x, points[1].x), on(points[0].y, points[1].y), 0};
    return (foot - p).Length();
}

bool FixSegment::IsOnLeft(IntVector3 p) const { return CrossXY(points[1] - points[0], p - points[0]).value > 0; }

IntVector3 FixSegment::IntersectLines(const FixSegment& other, SFix& t) const
{
    const IntVector3 way = points[1] - points[0];
    const IntVector3 otherWay = other.points[1] - other.points[0];
    const WrapInt spread = CrossXY(way, otherWay) / 10000;
    if (spread.value == 0) return points[0];
    const WrapInt offset = CrossXY(otherWay, points[0] - other.points[0]);
    t = FixMath::Unscaled((offset / spread).value);
    return points[0] + way * t;
}

} // namespace drevan
