#pragma once

#include "engine/Quaternion.h"
#include "math/SVector3.h"

namespace drevan {

/// A rotation of the simulation. A default-made one is all 0 and no rotation at all; Identity is the one that turns
/// nothing. Angles are in radians. The formulas are exact for unit quaternions only.
struct SQuaternion {
    SFix x, y, z, w;

    static const SQuaternion Identity;

    constexpr SQuaternion() = default;
    constexpr SQuaternion(SFix x, SFix y, SFix z, SFix w) : x(x), y(y), z(z), w(w) {}
    constexpr explicit SQuaternion(engine::Quaternion q) : x(q.x), y(q.y), z(q.z), w(q.w) {}

    friend constexpr bool operator==(const SQuaternion&, const SQuaternion&) = default;
    friend constexpr SQuaternion operator+(const SQuaternion& a, const SQuaternion& b)
    {
        return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
    }
    friend constexpr SQuaternion operator-(const SQuaternion& a, const SQuaternion& b)
    {
        return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
    }
    friend constexpr SQuaternion operator-(const SQuaternion& a) { return {-a.x, -a.y, -a.z, -a.w}; }
    friend constexpr SQuaternion operator*(const SQuaternion& a, SFix s)
    {
        return {a.x * s, a.y * s, a.z * s, a.w * s};
    }
    /// Applies b first, then a.
    friend constexpr SQuaternion operator*(const SQuaternion& a, const SQuaternion& b)
    {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    /// v turned by q.
    friend constexpr SVector3 operator*(const SQuaternion& q, SVector3 v)
    {
        const SVector3 axis{q.x, q.y, q.z};
        const SVector3 t = axis.Cross(v);
        return v + t * (q.w * 2) + axis.Cross(t) * 2;
    }

    constexpr SFix Dot(const SQuaternion& o) const { return x * o.x + y * o.y + z * o.z + w * o.w; }
    /// The dot product without its sign; turns this into its negative, which is the same rotation, where it had one.
    SFix DotSameHemisphere(const SQuaternion& o);
    /// 0 below 1/10000.
    SFix Length() const;
    void Scale(SFix s) { *this = *this * s; }
    /// Becomes the identity when there is no direction left.
    void Normalize();
    SQuaternion Normalized() const;
    constexpr SQuaternion Conjugate() const { return {-x, -y, -z, w}; }
    void ConjugateInPlace() { *this = Conjugate(); }
    SQuaternion Inverse() const;
    /// The rotation that leads from this to o.
    SQuaternion DeltaTo(const SQuaternion& o) const { return o * Inverse(); }

    void ToAngleAxis(SFix& angle, SVector3& axis) const;
    void SetAngleAxis(SFix angle, SVector3 axis);
    void SetEuler(SFix ax, SFix ay, SFix az);
    SVector3 ToEuler() const;
    /// For display only: the angles come from the machine's maths library.
    engine::Vector3 ToEulerFloat() const;
    /// m * v turns v as this does.
    void ToRotationMatrix(SMatrix3x3& m) const;

    /// The same turn t times.
    SQuaternion Power(SFix t) const;
    SQuaternion Slerp(SFix t, SQuaternion to) const;
    SQuaternion Lerp(SFix t, const SQuaternion& to) const { return (*this * (1 - t) + to * t).Normalized(); }

    /// x, y and z only.
    std::string ToString() const;
};

inline constexpr SQuaternion SQuaternion::Identity{0, 0, 0, 1};

} // namespace drevan
