#pragma once

#include "engine/Vector3.h"

namespace drevan::engine {

/// A rotation of the displayed world.
struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    /// Rotates about x, then y, then z; all angles in degrees.
    static Quaternion FromEuler(Vector3 degrees);
    /// Returns no rotation if the axis is 0.
    static Quaternion FromAngleAxis(float degrees, Vector3 axis);
    /// Turns z to `forward`, and y as near to `up` as that allows.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
    /// Returns the angles that FromEuler takes, each in (-180, 180].
    Vector3 ToEuler() const;

    friend constexpr bool operator==(const Quaternion&, const Quaternion&) = default;
    /// Applies b first, then a.
    friend constexpr Quaternion operator*(Quaternion a, Quaternion b)
    {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
                a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    friend constexpr Vector3 operator*(Quaternion q, Vector3 v)
    {
        const Vector3 axis{q.x, q.y, q.z};
        const Vector3 t = Cross(axis, v) * 2.0f;
        return v + t * q.w + Cross(axis, t);
    }
};

constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
/// Interpolates along the shorter arc from a (t = 0) to b (t = 1). Other values of t extrapolate.
Quaternion Slerp(Quaternion a, Quaternion b, float t);
constexpr Quaternion Inverse(Quaternion q) { return {-q.x, -q.y, -q.z, q.w}; }
/// Returns the angle in degrees, from 0 to 180.
float AngleBetween(Quaternion a, Quaternion b);

} // namespace drevan::engine
