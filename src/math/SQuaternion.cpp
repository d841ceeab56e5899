/*
 * Converts rotations between quaternions, axis and angle, Euler angles and matrices, and blends
 * them in fixed point. Rounding makes quaternions drift away from length 1, so the code guards
 * divisions by small lengths and sines, and clamps w before Acos, which throws outside its range.
 * Power goes through axis and angle and back, while Slerp weights the components directly and uses
 * DotSameHemisphere to take the shorter way.
 */
#include "math/SQuaternion.h"

#include "math/SMatrix3x3.h"

#include <fmt/core.h>

#include <cmath>

namespace drevan {

namespace {

// This truncates to 6 raw units.
constexpr SFix kTiny = SFix::FromRatio(1, 10000);

/// The arguments for the arc functions when a rotation is converted to angles about x, y and z.
struct EulerTerms {
    SFix xSine, xCosine;
    SFix ySine;
    SFix zSine, zCosine;
};

// The x pair and the z pair share the factor cos(y), which cancels when Atan2 divides them.
// Callers must rule out the poles first, where that factor is 0 and both pairs vanish.
EulerTerms TermsOf(const SQuaternion& q)
{
    const SFix two = 2;
    const SFix xx = q.x * q.x;
    const SFix yy = q.y * q.y;
    const SFix zz = q.z * q.z;
    return {
        two * q.x * q.w - two * q.z * q.y, 1 - two * xx - two * yy, two * q.x * q.z + two * q.y * q.w,
        two * q.z * q.w - two * q.x * q.y, 1 - two * zz - two * yy,
    };
}

} // namespace

SFix SQuaternion::DotSameHemisphere(const SQuaternion& o)
{
    const SFix dot = Dot(o);
    if (dot >= 0) return dot;
    *this = -*this;
    return -dot;
}

SFix SQuaternion::Length() const
{
    const SFix length = SFix::Sqrt(Dot(*this));
    return length < kTiny ? 0 : length;
}

void SQuaternion::Normalize()
{
    // The limit applies to the square, so lengths below about 1/100 already become Identity.
    const SFix square = Dot(*this);
    if (square < kTiny) {
        *this = Identity;
        return;
    }
    // Close to length 1 a first-order approximation of the root is good enough.
    const bool isNearOne = SFix::Abs(1 - square) < kTiny;
    Scale(isNearOne ? 2 / (1 + square) : 1 / SFix::Sqrt(square));
}

SQuaternion SQuaternion::Normalized() const
{
    SQuaternion copy = *this;
    copy.Normalize();
    return copy;
}

SQuaternion SQuaternion::Inverse() const
{
    const SFix length = Length();
    return length == 0 ? Identity : Conjugate() * (1 / length);
}

void SQuaternion::ToAngleAxis(SFix& angle, SVector3& axis) const
{
    const SFix cosine = SFix::Clamp(w, -1, 1); // rounding can push w just outside
    const SFix sine = SFix::Sqrt(1 - cosine * cosine);
    angle = SFix::Acos(cosine) * 2;
    axis = {x, y, z};
    // The vector part is the axis times the sine of half the angle. Near a sine of 0 it stays
    // undivided, so the axis is then close to zero instead of unit length.
    if (sine >= kTiny) axis = axis / sine;
}

// The axis must have length 1, otherwise the result isn't a unit quaternion.
void SQuaternion::SetAngleAxis(SFix angle, SVector3 axis)
{
    const SFix half = angle / 2;
    const SFix sine = SFix::Sin(half);
    *this = {sine * axis.x, sine * axis.y, sine * axis.z, SFix::Cos(half)};
}

// Multiplies out y * z * x, the quaternions of the three single turns, which are built from half
// angles.
void SQuaternion::SetEuler(SFix ax, SFix ay, SFix az)
{
    const SFix c1 = SFix::Cos(ax / 2), s1 = SFix::Sin(ax / 2);
    const SFix c2 = SFix::Cos(ay / 2), s2 = SFix::Sin(ay / 2);
    const SFix c3 = SFix::Cos(az / 2), s3 = SFix::Sin(az / 2);
    x = c2 * c3 * s1 + s2 * s3 * c1;
    y = s2 * c3 * c1 + c2 * s3 * s1;
    z = c2 * s3 * c1 - s2 * c3 * s1;
    w = c2 * c3 * c1 - s2 * s3 * s1;
}

SVector3 SQuaternion::ToEuler() const
{
    constexpr SFix kPole = SFix::FromRatio(4999, 10000);
    // This is half the sine of the y angle, so the poles lie at 0.5 and -0.5.
    const SFix test = x * z + y * w;
    if (test > kPole || test < -kPole) { // gimbal lock: x and z turn about the same axis, so z gets the whole angle
        const int side = SFix::Sign(test);
        return {0, SFix::kPiOver2 * side, SFix::Atan2(x, y) * 2 * side};
    }
    const EulerTerms terms = TermsOf(*this);
    // The pole test above also keeps ySine within [-1, 1], so Asin doesn't throw.
    return {SFix::Atan2(terms.xSine, terms.xCosine), SFix::Asin(terms.ySine), SFix::Atan2(terms.zSine, terms.zCosine)};
}

engine::Vector3 SQuaternion::ToEulerFloat() const
{
    constexpr double kPole = 0.49999;
    constexpr float kPiOver2 = 1.5707964f;
    const SFix test = x * z + y * w;
    // One raw unit below 0.5 is about 0.499985, so this test takes effect from 0.5 on.
    if (std::abs(double{SFix::ToFloat(test)}) > kPole) {
        const float side = static_cast<float>(SFix::Sign(test));
        return {0, kPiOver2 * side, 2 * side * std::atan2(SFix::ToFloat(x), SFix::ToFloat(y))};
    }
    const EulerTerms terms = TermsOf(*this);
    return {std::atan2(SFix::ToFloat(terms.xSine), SFix::ToFloat(terms.xCosine)), std::asin(SFix::ToFloat(terms.ySine)),
            std::atan2(SFix::ToFloat(terms.zSine), SFix::ToFloat(terms.zCosine))};
}

void SQuaternion::ToRotationMatrix(SMatrix3x3& m) const
{
    const SFix two = 2;
    const SFix xx = x * x, xy = x * y, xz = x * z, xw = x * w;
    const SFix yy = y * y, yz = y * z, yw = y * w;
    const SFix zz = z * z, zw = z * w;
    m = {
        1 - two * (yy + zz), two * (xy - zw),     two * (xz + yw), //
        two * (xy + zw),     1 - two * (xx + zz), two * (yz - xw), //
        two * (xz - yw),     two * (yz + xw),     1 - two * (xx + yy),
    };
}

SQuaternion SQuaternion::Power(SFix t) const
{
    SFix angle;
    SVector3 axis;
    ToAngleAxis(angle, axis);
    // The angle is between 0 and 2 pi. Beyond pi the other way round is shorter: 3/2 pi becomes
    // -pi/2, and half of the rotation is then -pi/4 instead of 3/4 pi.
    if (angle > SFix::kPi) angle -= SFix::kPiTimes2;
    SQuaternion result;
    result.SetAngleAxis(angle * t % SFix::kPiTimes2, axis);
    result.Normalize();
    return result;
}

SQuaternion SQuaternion::Slerp(SFix t, SQuaternion to) const
{
    const SFix cosine = to.DotSameHemisphere(*this);
    // The sine would be 0 here and couldn't serve as a divisor.
    if (cosine >= 1) return *this;
    const SFix angle = SFix::Acos(cosine);
    const SFix sine = SFix::Sqrt(1 - cosine * cosine); // at least 364 raw units, since the cosine is below 1
    // With an angle of pi/2 and t = 1/2, both weights are about 0.707.
    return *this * (SFix::Sin((1 - t) * angle) / sine) + to * (SFix::Sin(t * angle) / sine);
}

std::string SQuaternion::ToString() const { return SVector3(x, y, z).ToString(); }

} // namespace drevan
