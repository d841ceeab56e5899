#pragma once

#include "math/IntVector3.h"
#include "math/RecyclePool.h"

#include <array>

namespace drevan {

/// Two points and the line through them. Calculations ignore the height unless stated otherwise.
class FixSegment : public IsDirtyClass {
public:
    /// A pool of temporary segments for the simulation thread.
    static RecyclePool<FixSegment> Pool;

    FixSegment() = default;
    FixSegment(IntVector3 start, IntVector3 end) : points{start, end} {}

    // The points have the indexes 0 and 1. Any other throws std::out_of_range.
    IntVector3 GetPoint(int32_t i) const { return points.at(i); }
    void SetPoint(int32_t i, IntVector3 point) { points.at(i) = point; }

    /// Returns the length in space.
    int64_t Length() const { return (points[0] - points[1]).Length(); }

    /// Returns the position of p along the line: 0 at point 0 and 1 at point 1, less or more beyond them.
    SFix ProjectParameter(IntVector3 p) const;

    /// Returns the distance from p to the line, and in t the position of the nearest point along the line. That point
    /// is on the ground, so the height of p counts.
    int64_t ClosestPoint(IntVector3 p, SFix& t) const;

    /// True if p is to the left, seen from point 0 towards point 1. False for a point on the line.
    bool IsOnLeft(IntVector3 p) const;

    /// Returns the point of this line where the other line crosses it, and in t its position along this line. For
    /// parallel lines returns point 0 and leaves t unchanged.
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
