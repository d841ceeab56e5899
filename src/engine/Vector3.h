#pragma once

#include <numbers>

namespace drevan::engine {

/// The degrees in a radian.
inline constexpr float kDegrees = 180 / std::numbers::pi_v<float>;

/// A point or direction of the displayed world: metres, y up.
struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    friend constexpr bool operator==(const Vector3&, const Vector3&) = default;
    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }

    float Length() const;
    /// Returns the same direction with length 1; 0 stays 0.
    Vector3 Normalized() const;
};

constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
/// Returns the angle in degrees, from 0 to 180.
float AngleBetween(Vector3 a, Vector3 b);

} // namespace drevan::engine
