#pragma once

#include "engine/Quaternion.h"

namespace drevan::engine {

/// A transformation from one coordinate system to another. It holds the axes and the origin of the first system, in
/// coordinates of the second.
struct Matrix {
    Vector3 x{1, 0, 0};
    Vector3 y{0, 1, 0};
    Vector3 z{0, 0, 1};
    Vector3 origin;

    /// Returns the matrix that scales, then rotates, then moves.
    static Matrix From(Vector3 position, Quaternion rotation, Vector3 scale = {1, 1, 1})
    {
        return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0}, rotation * Vector3{0, 0, scale.z},
                position};
    }
    /// Returns the inverse. If the matrix flattens space, there is none, and the result takes every point to the
    /// origin.
    Matrix Inverse() const;

    /// Transforms a direction, for which the origin doesn't matter.
    constexpr Vector3 Direction(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
    friend constexpr Vector3 operator*(const Matrix& m, Vector3 point) { return m.Direction(point) + m.origin; }
    /// Applies b first, then a.
    friend constexpr Matrix operator*(const Matrix& a, const Matrix& b)
    {
        return {a.Direction(b.x), a.Direction(b.y), a.Direction(b.z), a * b.origin};
    }
};

} // namespace drevan::engine
