#pragma once

#include "math/IntVector3.h"

namespace drevan {

namespace engine {
struct DebugDrawing;
struct Colour;
} // namespace engine
struct SQuaternion;

/// A box along the axes, such as the space that a part of a body takes.
class IntBox {
public:
    /// Makes it hold nothing, ready to grow.
    void SetEmpty();
    IntVector3 Min() const { return min; }
    IntVector3 Max() const { return max; }
    void SetMin(IntVector3 corner);
    void SetMax(IntVector3 corner);
    /// Moves every side outward, or inward by a negative margin.
    void Inflate(int64_t margin);

    IntVector3 Center() const { return (min + max) / 2; }
    /// Of the sphere around the centre that holds the box. Worked out once for each pair of corners.
    int64_t Radius() const;
    IntVector3 ClosestPoint(IntVector3 p) const;
    /// Boxes that only touch don't intersect.
    bool Intersects(const IntBox& other) const;
    /// Touching counts.
    bool IntersectsSphere(IntVector3 center, int64_t radius) const;

    friend IntBox operator+(IntBox box, IntVector3 way);
    /// The box that holds the turned box.
    friend IntBox operator*(const IntBox& box, const SQuaternion& turn);

    void DrawDebug(engine::DebugDrawing& drawing, engine::Colour colour) const;

private:
    static constexpr int64_t kUnknown = -1;

    IntVector3 min;
    IntVector3 max;
    mutable int64_t radius = 0;
};

} // namespace drevan
