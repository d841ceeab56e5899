#pragma once

#include "math/IntVector3.h"

namespace drevan {

namespace engine {
struct DebugDrawing;
struct Colour;
} // namespace engine
struct SQuaternion;

/// An axis-aligned box, such as the bounds of a body part.
class IntBox {
public:
    /// Makes the box empty, so that it can then be extended point by point.
    void SetEmpty();
    IntVector3 Min() const { return min; }
    IntVector3 Max() const { return max; }
    void SetMin(IntVector3 corner);
    void SetMax(IntVector3 corner);
    /// Moves every side outward by `margin`, or inward if it is negative.
    void Inflate(int64_t margin);

    IntVector3 Center() const { return (min + max) / 2; }
    /// Returns the radius of the bounding sphere around the centre. The result is cached until a corner changes.
    int64_t Radius() const;
    IntVector3 ClosestPoint(IntVector3 p) const;
    /// Boxes that only touch don't intersect.
    bool Intersects(const IntBox& other) const;
    /// A sphere that only touches the box intersects it.
    bool IntersectsSphere(IntVector3 center, int64_t radius) const;

    friend IntBox operator+(IntBox box, IntVector3 offset);
    /// Returns the axis-aligned box that encloses the rotated box.
    friend IntBox operator*(const IntBox& box, const SQuaternion& turn);

    void DrawDebug(engine::DebugDrawing& drawing, engine::Colour colour) const;

private:
    static constexpr int64_t kUnknown = -1;

    IntVector3 min;
    IntVector3 max;
    mutable int64_t radius = 0;
};

} // namespace drevan
