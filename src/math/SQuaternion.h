#pragma once

#include "engine/Quaternion.h"
#include "math/SVector3.h"

namespace drevan {

/// A rotation in the simulation, with angles in radians. The default constructor sets all components to 0, which isn't
/// a rotation; Identity is the one that changes nothing. The formulas are exact for unit quaternions only.
struct SQuaternion {
    SFix x, y, z, w;

    static const SQuaternion Identity;

    constexpr SQuaternion() = default;
    constexpr SQuaternion(SFix x, SFix y, SFix z, SFix w) : x(x), y(y), z(z), w(w) {}
    /// Doesn't swap y and z, unlike the conversions of SVector3 and IntQuaternion.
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
    /// Rotates v by q.
    friend constexpr SVector3 operator*(const SQuaternion& q, SVector3 v)
    {
        const SVector3 axis{q.x, q.y, q.z};
        const SVector3 t = axis.Cross(v);
        return v + t * (q.w * 2) + axis.Cross(t) * 2;
    }

    constexpr SFix Dot(const SQuaternion& o) const { return x * o.x + y * o.y + z * o.z + w * o.w; }
    /// Returns the absolute value of the dot product. If the product is negative, also negates this quaternion, which
    /// leaves the rotation as it is.
    SFix DotSameHemisphere(const SQuaternion& o);
    /// Returns 0 for lengths below 1/10000.
    SFix Length() const;
    void Scale(SFix s) { *this = *this * s; }
    /// Becomes Identity if the length is almost 0.
    void Normalize();
    SQuaternion Normalized() const;
    constexpr SQuaternion Conjugate() const { return {-x, -y, -z, w}; }
    void ConjugateInPlace() { *this = Conjugate(); }
    SQuaternion Inverse() const;
    /// Returns the rotation that leads from this one to o.
    SQuaternion DeltaTo(const SQuaternion& o) const { return o * Inverse(); }

    void ToAngleAxis(SFix& angle, SVector3& axis) const;
    void SetAngleAxis(SFix angle, SVector3 axis);
    /// Sets this to a rotation about x, then z, then y.
    void SetEuler(SFix ax, SFix ay, SFix az);
    /// Returns the angles of rotations about z, then y, then x that give this one. That isn't the order of SetEuler.
    SVector3 ToEuler() const;
    /// For display only, because the floating-point result may differ between machines.
    engine::Vector3 ToEulerFloat() const;
    /// Sets m so that m * v rotates v as this quaternion does.
    void ToRotationMatrix(SMatrix3x3& m) const;

    /// Returns a rotation about the same axis by t times the angle.
    SQuaternion Power(SFix t) const;
    SQuaternion Slerp(SFix t, SQuaternion to) const;
    SQuaternion Lerp(SFix t, const SQuaternion& to) const { return (*this * (1 - t) + to * t).Normalized(); }

    /// Formats x, y and z only.
    std::string ToString() const;
};

inline constexpr SQuaternion SQuaternion::Identity{0, 0, 0, 1};

} // namespace drevan
