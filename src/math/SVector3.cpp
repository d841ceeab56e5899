/*
 * Implements lengths, directions, angles in the x-y plane and transforms of fixed-point vectors.
 * The in-place normalizing methods hold the arithmetic, and their Get counterparts run them on a
 * copy, so a change to one affects both.
 */
#include "math/SVector3.h"

#include "math/FixMath.h"
#include "math/GameLog.h"
#include "math/SMatrix4x4.h"
#include "math/SQuaternion.h"

#include <fmt/core.h>

namespace drevan {

void SVector3::Set(const SQuaternion& q)
{
    // Turns the direction (0, 0, -1) by q, written as a quaternion with w = 0; Identity therefore
    // gives (0, 0, -1).
    const SQuaternion turned = q * SQuaternion(0, 0, -1, 0) * q.Inverse();
    *this = {turned.x, turned.y, turned.z};
}

SFix SVector3::GetDistance(SVector3 b) const
{
    const SFix distance = (*this - b).GetLength();
    return distance > SFix::FromRaw(5) ? distance : 0;
}

// Division by 0 gives 0 for SFix, so a length of 0 leads to the zero vector instead of a failure.
void SVector3::Normalize() { *this *= 1 / GetLength(); }

void SVector3::Normalize(SVector3 fallback)
{
    const SFix length = GetLength();
    *this = length == 0 ? fallback : *this * (1 / length);
}

void SVector3::NormalizeTo(SFix length)
{
    if (*this == zero) GameLog::Log("Trying to nomalize 0 vector");
    *this *= length / GetLength();
}

void SVector3::NormalizeMax(SFix length)
{
    if (length >= GetLength()) return;
    Normalize();
    *this *= length;
}

SVector3 SVector3::GetNormalized() const
{
    if (*this == zero) GameLog::Log("Trying to nomalize 0 vector");
    SVector3 copy = *this;
    copy.Normalize();
    return copy;
}

SVector3 SVector3::GetNormalized(SVector3 fallback) const
{
    SVector3 copy = *this;
    copy.Normalize(fallback);
    return copy;
}

SVector3 SVector3::GetNormalizedTo(SFix length) const
{
    SVector3 copy = *this;
    copy.NormalizeTo(length);
    return copy;
}

SVector3 SVector3::GetNormalizedMax(SFix length) const
{
    SVector3 copy = *this;
    copy.NormalizeMax(length);
    return copy;
}

SFix SVector3::GetAngle2D() const
{
    const SFix angle = SFix::Atan2(y, x);
    return angle < 0 ? angle + SFix::kPiTimes2 : angle;
}

SFix SVector3::GetAngle2D(SVector3 b) const
{
    // The cross and dot products give the angle from this vector to b, and the negation makes it
    // the angle from b to this one: (1, 0) with b = (0, 1) gives -pi/2.
    const SFix angle = SFix::Atan2(x * b.y - y * b.x, y * b.y + x * b.x);
    return FixMath::WrapSFix(-SFix::kPi, SFix::kPi, -angle);
}

SVector3 SVector3::GetRotated2D(SFix angle) const
{
    const SFix cos = SFix::Cos(angle);
    const SFix sin = SFix::Sin(angle);
    return {x * cos - y * sin, x * sin + y * cos, z};
}

void SVector3::Rotate(const SQuaternion& q) { *this = q * *this; }

SVector3 SVector3::EnforceMaximumDeviation(SVector3 reference, SFix maxDeviation) const
{
    const SVector3 toReference = reference - *this;
    // At a distance of 5 with a limit of 3, the excess is 2, and the point moves 2 towards the
    // reference.
    const SFix excess = toReference.GetLength() - maxDeviation;
    return excess > 0 ? *this + toReference.GetNormalized() * excess : *this;
}

SVector3 SVector3::GetClamped2D(SVector3 a, SVector3 b) const
{
    const SFix fromA = GetAngle2D(a);
    const SFix fromB = GetAngle2D(b);
    const int side = FixMath::SignNonZero(b.GetAngle2D(a));
    // The vector lies between a and b if it is on b's side of a, but not beyond b. With a at 0 and
    // b at 90 degrees, 45 is kept, while 120 is 120 from a and 30 from b, so b is returned with
    // its own length.
    if (FixMath::SignNonZero(fromA) == side && FixMath::SignNonZero(fromB) != side) return *this;
    return SFix::Abs(fromA) < SFix::Abs(fromB) ? a : b;
}

// Writes just the diagonal, so m must be zero elsewhere to become a pure scale.
void SVector3::ConstructMatrix(SMatrix3x3& m) const
{
    m.m00 = x;
    m.m11 = y;
    m.m22 = z;
}

std::string SVector3::ToString() const { return fmt::format("{} {} {}", x.ToString(), y.ToString(), z.ToString()); }

SVector3 operator*(SVector3 v, const SMatrix3x3& m)
{
    return {v.x * m.m00 + v.y * m.m10 + v.z * m.m20, v.x * m.m01 + v.y * m.m11 + v.z * m.m21,
            v.x * m.m02 + v.y * m.m12 + v.z * m.m22};
}

// Takes v as a column, unlike the 3 x 3 overload above, which takes it as a row. The bottom row of
// m isn't read.
SVector3 operator*(SVector3 v, const SMatrix4x4& m) { return m.RotationBlock() * v + SVector3(m.m03, m.m13, m.m23); }

} // namespace drevan
