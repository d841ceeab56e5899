#pragma once

#include "engine/Vector3.h"
#include "math/FixMath.h"

namespace drevan {

struct IntQuaternion;
struct SVector3;

/// A position, velocity or direction in the match, in units of 0.1 mm: 1 m is 10000, and so is the length of a unit
/// vector. x runs along the pitch, y across it and z up. The displayed scene has y up, so conversions to and from
/// engine vectors swap y and z unless stated otherwise. Functions ending in L use angles in 1/10000 rad.
struct IntVector3 {
    int64_t x = 0;
    int64_t y = 0;
    int64_t z = 0;

    static const IntVector3 Zero, One, AxisX, AxisY, AxisZ, NegAxisX, NegAxisY, NegAxisZ;

    constexpr IntVector3() = default;
    constexpr IntVector3(int64_t x, int64_t y, int64_t z) : x(x), y(y), z(z) {}
    static constexpr IntVector3 CreateUniform(int64_t v) { return {v, v, v}; }
    /// Takes values in 0.1 mm and truncates them.
    static constexpr IntVector3 FromSFix3(SFix x, SFix y, SFix z);
    /// Converts from metres.
    static IntVector3 FromSVector3(const SVector3& metres);
    static constexpr IntVector3 FromEngineVector(engine::Vector3 v);

    /// Index 0 is x, 1 is y and 2 is z. Any other index throws std::out_of_range.
    int64_t GetAxis(int i) const { return this->*Axis(i); }
    void SetAxis(int i, int64_t v) { this->*Axis(i) = v; }

    friend constexpr bool operator==(const IntVector3&, const IntVector3&) = default;
    friend constexpr IntVector3 operator+(IntVector3 a, IntVector3 b)
    {
        return Of(a.X() + b.x, a.Y() + b.y, a.Z() + b.z);
    }
    friend constexpr IntVector3 operator-(IntVector3 a, IntVector3 b)
    {
        return Of(a.X() - b.x, a.Y() - b.y, a.Z() - b.z);
    }
    friend constexpr IntVector3 operator-(IntVector3 a) { return Of(-a.X(), -a.Y(), -a.Z()); }
    friend constexpr IntVector3 operator+(IntVector3 a, Integer auto n) { return Of(a.X() + n, a.Y() + n, a.Z() + n); }
    friend constexpr IntVector3 operator-(IntVector3 a, Integer auto n) { return Of(a.X() - n, a.Y() - n, a.Z() - n); }
    friend constexpr IntVector3 operator*(IntVector3 a, Integer auto n) { return Of(a.X() * n, a.Y() * n, a.Z() * n); }
    friend constexpr IntVector3 operator/(IntVector3 a, Integer auto n) { return Of(a.X() / n, a.Y() / n, a.Z() / n); }
    friend constexpr IntVector3 operator*(IntVector3 a, SFix s) { return a * s.rawValue / SFix::kOneRaw; }
    friend constexpr IntVector3 operator/(IntVector3 a, SFix s) { return FromSFix3(a.x / s, a.y / s, a.z / s); }
    /// Multiplies component by component, with 10000 as 1.
    friend constexpr IntVector3 operator*(IntVector3 a, IntVector3 b)
    {
        return Of(a.X() * b.x, a.Y() * b.y, a.Z() * b.z) / kUnit;
    }
    constexpr IntVector3& operator+=(auto b) { return *this = *this + b; }
    constexpr IntVector3& operator-=(auto b) { return *this = *this - b; }
    constexpr IntVector3& operator*=(auto b) { return *this = *this * b; }
    constexpr IntVector3& operator/=(auto b) { return *this = *this / b; }

    constexpr int64_t SqrLength() const { return (X() * x + Y() * y + Z() * z).value; }
    int64_t Length() const { return FixMath::ISqrt(SqrLength()); }
    static int64_t Distance(IntVector3 a, IntVector3 b) { return (a - b).Length(); }
    static constexpr int64_t Dot(IntVector3 a, IntVector3 b)
    {
        return ((a.X() * b.x + a.Y() * b.y + a.Z() * b.z) / kUnit).value;
    }
    static constexpr IntVector3 Cross(IntVector3 a, IntVector3 b)
    {
        return Of(a.Y() * b.z - a.Z() * b.y, a.Z() * b.x - a.X() * b.z, a.X() * b.y - a.Y() * b.x) / kUnit;
    }
    constexpr IntVector3 Abs() const
    {
        return {x < 0 ? (-X()).value : x, y < 0 ? (-Y()).value : y, z < 0 ? (-Z()).value : z};
    }
    /// Returns the projection onto the ground.
    constexpr IntVector3 Flat() const { return {x, y, 0}; }

    // A zero vector can't be normalised: it stays zero or becomes the fallback.
    void Normalize();
    IntVector3 Normalized() const;
    void NormalizeOr(IntVector3 fallback);
    IntVector3 NormalizedOr(IntVector3 fallback) const;
    void SetLength(int64_t length);
    IntVector3 WithLength(int64_t length) const;
    IntVector3 ExtendedBy(int64_t delta) const { return WithLength(Length() + delta); }
    /// Shortens the vector to `max` if it is longer.
    void ClampLength(int64_t max);
    IntVector3 ClampedLength(int64_t max) const;
    /// Returns this point, moved towards the target until it is at most maxDistance away.
    IntVector3 PullWithin(IntVector3 target, int64_t maxDistance) const;

    /// Returns the heading on the ground, in [0, 2 pi).
    int64_t HeadingL() const;
    SFix Heading() const;
    /// Returns the signed angle from a to b on the ground. A turn from x towards y is negative.
    static int64_t SignedAngleXYL(IntVector3 a, IntVector3 b);
    static SFix SignedAngleXY(IntVector3 a, IntVector3 b);
    void RotateXYL(int64_t angle) { *this = RotatedXYL(angle); }
    IntVector3 RotatedXYL(int64_t angle) const;
    void RotateXY(SFix angle) { *this = RotatedXY(angle); }
    IntVector3 RotatedXY(SFix angle) const;
    IntVector3 RotatedXZ(SFix angle) const;
    void Rotate(const IntQuaternion& q);
    /// Returns this direction if it lies between a and b on the ground, otherwise the nearer of the two.
    IntVector3 ClampDirectionBetween(IntVector3 a, IntVector3 b) const;

    /// Converts to metres.
    SVector3 ToSVector3() const;
    constexpr engine::Vector3 ToEngineVector() const { return {Metres(x), Metres(z), Metres(y)}; }
    /// Converts without swapping y and z.
    constexpr engine::Vector3 ToEngineVectorRaw() const { return {Metres(x), Metres(y), Metres(z)}; }
    std::string ToString() const;

private:
    static constexpr int64_t kUnit = 10000;

    static constexpr IntVector3 Of(WrapInt x, WrapInt y, WrapInt z) { return {x.value, y.value, z.value}; }
    static constexpr float Metres(int64_t v) { return static_cast<float>(v) / kUnit; }
    constexpr WrapInt X() const { return x; }
    constexpr WrapInt Y() const { return y; }
    constexpr WrapInt Z() const { return z; }
    static int64_t IntVector3::*Axis(int i);
};

/// A vector on the ground, in 0.1 mm.
struct IntVector2 {
    int64_t x = 0;
    int64_t y = 0;
};

constexpr IntVector3 IntVector3::FromSFix3(SFix x, SFix y, SFix z)
{
    return {SFix::ToLong(x), SFix::ToLong(y), SFix::ToLong(z)};
}

constexpr IntVector3 IntVector3::FromEngineVector(engine::Vector3 v)
{
    return {LongFromFloat(v.x * kUnit), LongFromFloat(v.z * kUnit), LongFromFloat(v.y * kUnit)};
}

inline constexpr IntVector3 IntVector3::Zero{0, 0, 0};
inline constexpr IntVector3 IntVector3::One{kUnit, kUnit, kUnit};
inline constexpr IntVector3 IntVector3::AxisX{kUnit, 0, 0};
inline constexpr IntVector3 IntVector3::AxisY{0, kUnit, 0};
inline constexpr IntVector3 IntVector3::AxisZ{0, 0, kUnit};
inline constexpr IntVector3 IntVector3::NegAxisX{-kUnit, 0, 0};
inline constexpr IntVector3 IntVector3::NegAxisY{0, -kUnit, 0};
inline constexpr IntVector3 IntVector3::NegAxisZ{0, 0, -kUnit};

} // namespace drevan
