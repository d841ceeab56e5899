#pragma once

#include "engine/Vector3.h"
#include "math/SFix.h"

namespace drevan {

struct SMatrix3x3;
struct SMatrix4x4;
struct SQuaternion;

/// A direction or a small offset in the simulation, in metres. x and y span the ground, and z points up. The displayed
/// scene has y up, so conversions to and from engine vectors swap y and z unless stated otherwise.
struct SVector3 {
    SFix x, y, z;

    static const SVector3 zero, SVOne, SV100, SV010, SV001, SVm100, SV0m10, SV00m1;

    constexpr SVector3() = default;
    constexpr SVector3(SFix x, SFix y, SFix z) : x(x), y(y), z(z) {}
    constexpr explicit SVector3(int n) : SVector3(n, n, n) {}
    constexpr explicit SVector3(engine::Vector3 v) : x(v.x), y(v.z), z(v.y) {}

    /// Sets this vector to the direction (0, 0, -1), rotated by q.
    void Set(const SQuaternion& q);

    /// Compares x first, then y, then z.
    friend constexpr auto operator<=>(const SVector3&, const SVector3&) = default;
    friend constexpr SVector3 operator+(SVector3 a, SVector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr SVector3 operator-(SVector3 a, SVector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr SVector3 operator-(SVector3 a) { return {-a.x, -a.y, -a.z}; }
    friend constexpr SVector3 operator*(SVector3 a, SVector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr SVector3 operator/(SVector3 a, SVector3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
    friend constexpr SVector3 operator+(SVector3 a, SFix s) { return {a.x + s, a.y + s, a.z + s}; }
    friend constexpr SVector3 operator-(SVector3 a, SFix s) { return {a.x - s, a.y - s, a.z - s}; }
    friend constexpr SVector3 operator*(SVector3 a, SFix s) { return {a.x * s, a.y * s, a.z * s}; }
    friend constexpr SVector3 operator/(SVector3 a, SFix s) { return {a.x / s, a.y / s, a.z / s}; }
    friend constexpr SVector3 operator/(SVector3 a, Integer auto n) { return {a.x / n, a.y / n, a.z / n}; }
    constexpr SVector3& operator+=(SVector3 b) { return *this = *this + b; }
    constexpr SVector3& operator-=(SVector3 b) { return *this = *this - b; }
    constexpr SVector3& operator*=(SFix s) { return *this = *this * s; }

    constexpr SFix Dot(SVector3 b) const { return x * b.x + y * b.y + z * b.z; }
    constexpr SVector3 Cross(SVector3 b) const { return {y * b.z - z * b.y, z * b.x - x * b.z, x * b.y - y * b.x}; }
    SFix GetLength() const { return SFix::Sqrt(Dot(*this)); }
    /// Returns 0 for points that are at most 5 raw units apart.
    SFix GetDistance(SVector3 b) const;
    constexpr SFix GetDistanceSquare(SVector3 b) const;

    // A zero vector can't be normalised: it stays zero or becomes the fallback.
    void Normalize();
    void Normalize(SVector3 fallback);
    void NormalizeTo(SFix length);
    /// Shortens the vector to `length` if it is longer.
    void NormalizeMax(SFix length);
    SVector3 GetNormalized() const;
    SVector3 GetNormalized(SVector3 fallback) const;
    SVector3 GetNormalizedTo(SFix length) const;
    SVector3 GetNormalizedMax(SFix length) const;

    /// Returns the heading on the ground, in [0, 2 pi).
    SFix GetAngle2D() const;
    /// Returns the signed angle to b on the ground. A turn from x towards y is negative.
    SFix GetAngle2D(SVector3 b) const;
    /// Rotates about z, from x towards y.
    void Rotate2D(SFix angle) { *this = GetRotated2D(angle); }
    SVector3 GetRotated2D(SFix angle) const;
    void Rotate(const SQuaternion& q);
    constexpr SVector3 Get2D() const { return {x, y, 0}; }
    constexpr SVector3 GetAbsolute() const { return {SFix::Abs(x), SFix::Abs(y), SFix::Abs(z)}; }
    /// Returns this point, moved towards `reference` until it is at most maxDeviation away.
    SVector3 EnforceMaximumDeviation(SVector3 reference, SFix maxDeviation) const;
    /// Returns this direction if it lies between a and b on the ground, otherwise the nearer of the two.
    SVector3 GetClamped2D(SVector3 a, SVector3 b) const;
    /// Sets this vector to the distance covered at `velocity` in the given time.
    constexpr void Extrapolate(SVector3 velocity, int64_t ms) { *this = velocity * SFix(ms) / 1000; }

    /// Swaps y and z.
    constexpr void Revert() { *this = {x, z, y}; }
    constexpr engine::Vector3 RevertToVec3() const { return {SFix::ToFloat(x), SFix::ToFloat(z), SFix::ToFloat(y)}; }
    /// Converts without swapping y and z.
    constexpr engine::Vector3 ToVec3() const { return {SFix::ToFloat(x), SFix::ToFloat(y), SFix::ToFloat(z)}; }
    /// Writes the components into the diagonal of a matrix, without changing its other elements.
    void ConstructMatrix(SMatrix3x3& m) const;
    std::string ToString() const;
};

/// A vector on the ground.
struct SVector2 {
    SFix x, y;
};

/// Multiplies v, as a row vector, by the matrix.
SVector3 operator*(SVector3 v, const SMatrix3x3& m);
/// Transforms the point v by m. Here v is a column vector, unlike in the 3 x 3 product.
SVector3 operator*(SVector3 v, const SMatrix4x4& m);

constexpr SFix SVector3::GetDistanceSquare(SVector3 b) const
{
    const SVector3 d = *this - b;
    const SFix square = d.Dot(d);
    return square > SFix::FromRaw(5) ? square : 0;
}

inline constexpr SVector3 SVector3::zero{0, 0, 0};
inline constexpr SVector3 SVector3::SVOne{1, 1, 1};
inline constexpr SVector3 SVector3::SV100{1, 0, 0};
inline constexpr SVector3 SVector3::SV010{0, 1, 0};
inline constexpr SVector3 SVector3::SV001{0, 0, 1};
inline constexpr SVector3 SVector3::SVm100{-1, 0, 0};
inline constexpr SVector3 SVector3::SV0m10{0, -1, 0};
inline constexpr SVector3 SVector3::SV00m1{0, 0, -1};

} // namespace drevan
