#pragma once

#include "math/IntVector3.h"
#include "math/RecyclePool.h"

#include <array>

namespace drevan {

/// Two points and the line through them. The questions are about the ground plane, unless they say otherwise.
class FixSegment : public IsDirtyClass {
public:
    /// For those who need a segment for a moment; on the simulation thread only.
    static RecyclePool<FixSegment> Pool;

    FixSegment() = default;
    FixSegment(IntVector3 start, IntVector3 end) : points{start, end} {}

    // Point 0 or 1; std::out_of_range for any other.
    IntVector3 GetPoint(int32_t i) const { return points.at(i); }
    void SetPoint(int32_t i, IntVector3 point) { points.at(i) = point; }

    /// In space.
    int64_t Length() const { return (points[0] - points[1]).Length(); }

    /// Where p lies along the line: 0 at point 0 and 1 at point 1, beyond them outside that range.
    SFix ProjectParameter(IntVector3 p) const;

    /// The distance of p from the line, and in t where the nearest point lies along it. That point is on the ground, so
    /// the height of p counts.
    int64_t ClosestPoint(IntVector3 p, SFix& t) const;

    /// Seen from point 0 toward point 1; a point on the line isn't.
    bool IsOnLeft(IntVector3 p) const;

    /// Where the two lines cross, as a point of this line, and in t how far along it. For parallel lines that is point
    /// 0, and t stays as it is.
    IntVector3 IntersectLines(const FixSegment& other, SFix& t) const;
    IntVector3 IntersectLines(const FixSegment& other) const
    {
        SFix t;
        return IntersectLines(other, t);
    }

    void Reset() override
    {
        IsDirtyClass::Reset();
        points = {};
    }

private:
    std::array<IntVector3, 2> points;
};

} // namespace drevan
