/*
 * Changes the length and direction of integer vectors in which 10000 stands for 1, so results are
 * truncated to whole units. The normalising methods all end in NormalizedOr, and the copying
 * length methods call the ones that modify in place. Signed angles have the opposite sign to
 * headings and rotations: RotatedXYL(-SignedAngleXYL(a, b)) turns a towards b.
 */
#include "math/IntVector3.h"

#include "math/FixMath.h"
#include "math/GameLog.h"
#include "math/IntQuaternion.h"
#include "math/SVector3.h"

#include <fmt/core.h>

#include <stdexcept>

namespace drevan {

IntVector3 IntVector3::FromSVector3(const SVector3& metres)
{
    return FromSFix3(metres.x * kUnit, metres.y * kUnit, metres.z * kUnit);
}

// Returning a member pointer lets GetAxis and SetAxis share one lookup and one range check.
int64_t IntVector3::*IntVector3::Axis(int i)
{
    switch (i) {
    case 0: return &IntVector3::x;
    case 1: return &IntVector3::y;
    case 2: return &IntVector3::z;
    }
    throw std::out_of_range(std::to_string(i));
}

void IntVector3::Normalize() { *this = NormalizedOr(Zero); }

IntVector3 IntVector3::Normalized() const
{
    // Normalize gives the same result for a zero vector, but without the log entry.
    if (*this == Zero) GameLog::Log("Trying to nomalize 0 vector");
    return NormalizedOr(Zero);
}

void IntVector3::NormalizeOr(IntVector3 fallback) { *this = NormalizedOr(fallback); }

IntVector3 IntVector3::NormalizedOr(IntVector3 fallback) const
{
    // Multiplies first to keep the precision: (30000, 40000, 0) has length 50000 and becomes
    // (6000, 8000, 0).
    return *this == Zero ? fallback : *this * kUnit / Length();
}

void IntVector3::SetLength(int64_t length)
{
    if (*this == Zero) GameLog::Log("Trying to nomalize 0 vector");
    // The factor is in 1/10000 and truncated, so the result can be slightly short. Going from
    // length 50000 to 100000 gives 20000.
    const int64_t factor = (WrapInt(length) * kUnit / Length()).value;
    *this = *this * factor / kUnit;
}

IntVector3 IntVector3::WithLength(int64_t length) const
{
    IntVector3 copy = *this;
    copy.SetLength(length);
    return copy;
}

void IntVector3::ClampLength(int64_t max)
{
    const int64_t length = Length();
    // As long as max isn't negative, a zero vector fails this test, so the division by length is
    // never by 0.
    if (length > max) *this = *this * kUnit / length * max / kUnit;
}

IntVector3 IntVector3::ClampedLength(int64_t max) const
{
    IntVector3 copy = *this;
    copy.ClampLength(max);
    return copy;
}

IntVector3 IntVector3::PullWithin(IntVector3 target, int64_t maxDistance) const
{
    const IntVector3 toTarget = target - *this;
    const int64_t excess = toTarget.Length() - maxDistance;
    // Moves by the excess only: at 50000 from the target with a maxDistance of 20000, by 30000.
    return excess > 0 ? *this + toTarget.Normalized() * excess / kUnit : *this;
}

int64_t IntVector3::HeadingL() const
{
    const int64_t angle = FixMath::Atan2L(y, x);
    return angle < 0 ? angle + FixMath::kPiTimes2L : angle;
}

SFix IntVector3::Heading() const
{
    const SFix angle = FixMath::Unscaled(FixMath::Atan2L(y, x));
    return angle < 0 ? angle + SFix::kPiTimes2 : angle;
}

namespace {

/// Returns the angle from a to b. A turn from x towards y is positive.
int64_t TurnL(IntVector3 a, IntVector3 b)
{
    // Uses raw products because Cross and Dot divide by 10000, which would wipe out short vectors.
    // The arctangent depends only on the ratio, so the scale doesn't matter.
    const WrapInt cross = WrapInt(a.x) * b.y - WrapInt(a.y) * b.x;
    const WrapInt dot = WrapInt(a.x) * b.x + WrapInt(a.y) * b.y;
    return FixMath::Atan2L(cross.value, dot.value);
}

} // namespace

int64_t IntVector3::SignedAngleXYL(IntVector3 a, IntVector3 b)
{
    return FixMath::Wrap(-FixMath::kPiL, FixMath::kPiL, -TurnL(a, b));
}

SFix IntVector3::SignedAngleXY(IntVector3 a, IntVector3 b)
{
    return FixMath::WrapSFix(-SFix::kPi, SFix::kPi, -FixMath::Unscaled(TurnL(a, b)));
}

IntVector3 IntVector3::RotatedXYL(int64_t angle) const
{
    const int64_t cos = FixMath::CosL(angle);
    const int64_t sin = FixMath::SinL(angle);
    return Of((X() * cos - Y() * sin) / kUnit, (Y() * cos + X() * sin) / kUnit, z);
}

IntVector3 IntVector3::RotatedXY(SFix angle) const
{
    const SFix cos = SFix::Cos(angle);
    const SFix sin = SFix::Sin(angle);
    return {SFix::ToLong(x * cos - y * sin), SFix::ToLong(y * cos + x * sin), z};
}

IntVector3 IntVector3::RotatedXZ(SFix angle) const
{
    const SFix cos = SFix::Cos(angle);
    const SFix sin = SFix::Sin(angle);
    // A positive angle turns z towards x, so a quarter turn takes x to -z.
    return {SFix::ToLong(x * cos + z * sin), y, SFix::ToLong(z * cos - x * sin)};
}

void IntVector3::Rotate(const IntQuaternion& q) { *this = q * *this; }

IntVector3 IntVector3::ClampDirectionBetween(IntVector3 a, IntVector3 b) const
{
    const SFix fromA = SignedAngleXY(*this, a);
    const SFix fromB = SignedAngleXY(*this, b);
    const int side = FixMath::SignNonZero(SignedAngleXY(b, a));
    // Between a and b, the turn to a has the same sign as the turn from b to a, and the turn to b
    // has the other. With a at heading 0, b at 90 degrees and this at 200, the first test fails
    // and b wins, being 110 degrees away against 160.
    if (FixMath::SignNonZero(fromA) == side && FixMath::SignNonZero(fromB) != side) return *this;
    // The chosen limit is returned with its own length and z, and a tie goes to b.
    return SFix::Abs(fromA) < SFix::Abs(fromB) ? a : b;
}

SVector3 IntVector3::ToSVector3() const { return SVector3(x, y, z) / kUnit; }

std::string IntVector3::ToString() const { return fmt::format("{} {} {}", x, y, z); }

} // namespace drevan
