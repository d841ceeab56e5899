#pragma once

#include "engine/Quaternion.h"

namespace drevan::engine {

/// Takes points from one frame of reference to another: where its three axes and its origin go.
struct Matrix {
    Vector3 x{1, 0, 0};
    Vector3 y{0, 1, 0};
    Vector3 z{0, 0, 1};
    Vector3 origin;

    /// Scales, then rotates, then moves.
    static Matrix From(Vector3 position, Quaternion rotation, Vector3 scale = {1, 1, 1})
    {
        return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0}, rotation * Vector3{0, 0, scale.z},
                position};
    }
    /// The way back. What was flattened has none and goes to the origin.
    Matrix Inverse() const;

    /// A direction has a length but no place.
    constexpr Vector3 Direction(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
    friend constexpr Vector3 operator*(const Matrix& m, Vector3 point) { return m.Direction(point) + m.origin; }
    /// Applies b first, then a.
    friend constexpr Matrix operator*(const Matrix& a, const Matrix& b)
    {
        return {a.Direction(b.x), a.Direction(b.y), a.Direction(b.z), a * b.origin};
    }
};

} // namespace drevan::engine
