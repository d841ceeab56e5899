#pragma once

#include "engine/Quaternion.h"
#include "math/IntVector3.h"

namespace drevan {

struct SQuaternion;

/// A rotation in animation data and of simulated bodies, with 1 stored as 10000. The length must be about 1. Functions
/// ending in L return angles in 1/10000 rad, the others use SFix radians.
struct IntQuaternion {
    int32_t x = 0;
    int32_t y = 0;
    int32_t z = 0;
    int32_t w = 0;

    static const IntQuaternion Identity;

    constexpr IntQuaternion() = default;
    constexpr IntQuaternion(int32_t x, int32_t y, int32_t z, int32_t w) : x(x), y(y), z(z), w(w) {}
    static IntQuaternion FromSQuaternion(const SQuaternion& q);
    /// Swaps y and z, as the conversion of vectors does. Converting back gives -q, which is the same rotation.
    static constexpr IntQuaternion FromEngineQuaternion(engine::Quaternion q);
    static IntQuaternion FromAngleAxis(SFix angle, const SVector3& axis);
    /// Sets this to a rotation about x, then z, then y.
    void SetEuler(SFix ax, SFix ay, SFix az);

    friend constexpr bool operator==(const IntQuaternion&, const IntQuaternion&) = default;
    friend constexpr IntQuaternion operator-(const IntQuaternion& q) { return {-q.x, -q.y, -q.z, -q.w}; }
    friend constexpr IntQuaternion operator*(const IntQuaternion& q, int32_t n)
    {
        return {q.x * n, q.y * n, q.z * n, q.w * n};
    }
    /// Applies b first, then a.
    friend IntQuaternion operator*(const IntQuaternion& a, const IntQuaternion& b);
    /// Rotates v by q.
    friend IntVector3 operator*(const IntQuaternion& q, IntVector3 v);

    int32_t Length() const;
    IntQuaternion Inverse() const;
    /// Returns the rotation that leads from this one to other.
    IntQuaternion RelativeTo(const IntQuaternion& other) const { return other * Inverse(); }
    /// Becomes Identity if all components are 0.
    void Normalize();
    IntQuaternion Normalized() const;
    IntQuaternion Scale(SFix s) const;
    /// The weight is in 1/10000.
    IntQuaternion Lerp(const IntQuaternion& other, int64_t weight) const;
    IntQuaternion Slerp(IntQuaternion other, SFix weight) const;
    /// Returns a rotation about the same axis by `factor` times the angle.
    IntQuaternion ScaleAngle(SFix factor) const;
    /// Returns the absolute value of the dot product. If the product is negative, also negates this quaternion, which
    /// leaves the rotation as it is.
    SFix AlignedDot(const IntQuaternion& other);
    /// Returns the angle between two rotations in 1/10000 rad; it is a full turn between a quaternion and its negative.
    int64_t AngleTo(const IntQuaternion& other) const;

    void ToAngleAxis(SFix& angle, SVector3& axis) const;
    /// Returns the angles of rotations about z, then y, then x that give this one. SetEuler has another order, so the
    /// two only match for a rotation about a single axis.
    IntVector3 ToEulerL() const;
    SVector3 ToEuler() const;
    SQuaternion ToSQuaternion() const;
    constexpr engine::Quaternion ToEngineQuaternion() const;
    std::string ToString() const;
};

constexpr IntQuaternion IntQuaternion::FromEngineQuaternion(engine::Quaternion q)
{
    const auto scaled = [](float f) { return static_cast<int32_t>(LongFromFloat(f * 10000)); };
    return {scaled(q.x), scaled(q.z), scaled(q.y), scaled(-q.w)};
}

constexpr engine::Quaternion IntQuaternion::ToEngineQuaternion() const
{
    const auto unscaled = [](int32_t n) { return static_cast<float>(n) / 10000; };
    return {unscaled(-x), unscaled(-z), unscaled(-y), unscaled(w)};
}

inline constexpr IntQuaternion IntQuaternion::Identity{0, 0, 0, 10000};

} // namespace drevan
