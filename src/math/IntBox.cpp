/*
 * Handles boxes whose sides are parallel to the axes, given by their lowest and highest corners:
 * growing, moving, turning, overlap tests and drawing. The radius is calculated when first asked
 * for and then cached, so code that changes the size of a box must go through SetMin or SetMax,
 * which discard the cached value.
 */
#include "math/IntBox.h"

#include "engine/DebugDrawing.h"
#include "math/SQuaternion.h"

#include <algorithm>
#include <limits>

namespace drevan {

namespace {

constexpr int64_t kFarthest = std::numeric_limits<int64_t>::max();

// A corner's number has one bit per axis, which is set on the upper side.
constexpr int kCornerCount = 8;
constexpr int kAxisBits[] = {1, 2, 4};

IntVector3 Lower(IntVector3 a, IntVector3 b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
IntVector3 Upper(IntVector3 a, IntVector3 b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }

/// Returns how far v lies outside the range; negative below it.
int64_t Excess(int64_t v, int64_t min, int64_t max) { return v < min ? v - min : max < v ? v - max : 0; }

} // namespace

void IntBox::SetEmpty()
{
    // The corners are reversed, so the first point merged in with Lower and Upper becomes both of
    // them. Until then the box intersects nothing.
    SetMin(IntVector3::CreateUniform(kFarthest));
    SetMax(IntVector3::CreateUniform(-kFarthest));
}

void IntBox::SetMin(IntVector3 corner)
{
    min = corner;
    radius = kUnknown;
}

void IntBox::SetMax(IntVector3 corner)
{
    max = corner;
    radius = kUnknown;
}

void IntBox::Inflate(int64_t margin)
{
    SetMin(min - margin);
    SetMax(max + margin);
}

int64_t IntBox::Radius() const
{
    // Half the diagonal, so a sphere of this radius around the centre encloses the box, apart from
    // rounding.
    if (radius == kUnknown) radius = (max - min).Length() / 2;
    return radius;
}

// Clamps each axis separately, so a point inside the box is returned unchanged.
IntVector3 IntBox::ClosestPoint(IntVector3 p) const { return Lower(Upper(p, min), max); }

bool IntBox::Intersects(const IntBox& other) const
{
    // The comparisons are strict, so boxes that only touch don't intersect.
    return other.min.x < max.x && other.min.y < max.y && other.min.z < max.z && min.x < other.max.x &&
           min.y < other.max.y && min.z < other.max.z;
}

bool IntBox::IntersectsSphere(IntVector3 center, int64_t sphereRadius) const
{
    const IntVector3 gap{Excess(center.x, min.x, max.x), Excess(center.y, min.y, max.y),
                         Excess(center.z, min.z, max.z)};
    // Comparing squares avoids a root. For a box from 0 to 100 on each axis and a centre at (130,
    // 50, 140), the gap is (30, 0, 40), so a radius of 50 just touches, which counts.
    return sphereRadius * sphereRadius >= gap.SqrLength();
}

IntBox operator+(IntBox box, IntVector3 offset)
{
    // Writes the corners directly because moving a box doesn't change its radius, so a cached one
    // stays valid.
    box.min += offset;
    box.max += offset;
    return box;
}

IntBox operator*(const IntBox& box, const SQuaternion& turn)
{
    IntBox turned;
    turned.SetEmpty();
    // Turns all eight corners around the origin, not around the box's centre, and encloses them.
    // The result can be larger than the box, so turning it back may not restore the original.
    for (int i = 0; i < kCornerCount; ++i) {
        const SVector3 corner{i & 1 ? box.max.x : box.min.x, i & 2 ? box.max.y : box.min.y,
                              i & 4 ? box.max.z : box.min.z};
        const SVector3 place = turn * corner;
        const IntVector3 point = IntVector3::FromSFix3(place.x, place.y, place.z);
        turned.SetMin(Lower(turned.min, point));
        turned.SetMax(Upper(turned.max, point));
    }
    return turned;
}

void IntBox::DrawDebug(engine::DebugDrawing& drawing, engine::Colour colour) const
{
    const engine::Vector3 low = min.ToEngineVector(), high = max.ToEngineVector();
    const auto corner = [&](int i) {
        return engine::Vector3{i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
    };
    for (int i = 0; i < kCornerCount; ++i) {
        for (const int axis : kAxisBits) {
            // Drawing only from the corner whose bit is clear gives each of the 12 edges once.
            // Corner 5, for example, draws only the edge along y to corner 7.
            if (!(i & axis)) drawing.lines.push_back({corner(i), corner(i | axis), colour});
        }
    }
}

} // namespace drevan
