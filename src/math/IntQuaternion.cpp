/*
 * Rotation arithmetic on integers, where the product of two components carries the factor 10000
 * twice and is divided by it once. Conversions from angles and to an axis go through SQuaternion,
 * while products, blending and ToEulerL work on the integers directly. Divisions truncate, so Lerp
 * and ScaleAngle normalise their results. The product of two quaternions doesn't, so its length
 * drifts over a chain of products until Normalize is called.
 */
#include "math/IntQuaternion.h"

#include "math/FixMath.h"
#include "math/SQuaternion.h"

#include <fmt/core.h>

namespace drevan {

namespace {

constexpr int64_t kUnit = 10000;

IntQuaternion Of(int64_t x, int64_t y, int64_t z, int64_t w)
{
    return {static_cast<int32_t>(x), static_cast<int32_t>(y), static_cast<int32_t>(z), static_cast<int32_t>(w)};
}

/// Returns a * fa + b * fb, with factors in 1/10000.
IntQuaternion Blend(const IntQuaternion& a, int64_t fa, const IntQuaternion& b, int64_t fb)
{
    return Of((a.x * fa + b.x * fb) / kUnit, (a.y * fa + b.y * fb) / kUnit, (a.z * fa + b.z * fb) / kUnit,
              (a.w * fa + b.w * fb) / kUnit);
}

int64_t DotProduct(const IntQuaternion& a, const IntQuaternion& b)
{
    // Widened before multiplying, since components well above 1 would overflow 32 bits. The result
    // has 1 as 100000000.
    return int64_t{a.x} * b.x + int64_t{a.y} * b.y + int64_t{a.z} * b.z + int64_t{a.w} * b.w;
}

} // namespace

IntQuaternion IntQuaternion::FromSQuaternion(const SQuaternion& q)
{
    return Of(FixMath::Scaled(q.x), FixMath::Scaled(q.y), FixMath::Scaled(q.z), FixMath::Scaled(q.w));
}

IntQuaternion IntQuaternion::FromAngleAxis(SFix angle, const SVector3& axis)
{
    const SFix half = SFix::kHalf * angle;
    const SVector3 vector = axis * SFix::Sin(half);
    return FromSQuaternion({vector.x, vector.y, vector.z, SFix::Cos(half)});
}

void IntQuaternion::SetEuler(SFix ax, SFix ay, SFix az)
{
    SQuaternion q;
    q.SetEuler(ax, ay, az);
    *this = FromSQuaternion(q);
}

IntQuaternion operator*(const IntQuaternion& a, const IntQuaternion& b)
{
    const int64_t ax = a.x, ay = a.y, az = a.z, aw = a.w;
    return Of((aw * b.x + ax * b.w + ay * b.z - az * b.y) / kUnit, (aw * b.y + ay * b.w + az * b.x - ax * b.z) / kUnit,
              (aw * b.z + az * b.w + ax * b.y - ay * b.x) / kUnit, (aw * b.w - ax * b.x - ay * b.y - az * b.z) / kUnit);
}

IntVector3 operator*(const IntQuaternion& q, IntVector3 v)
{
    const IntVector3 axis{q.x, q.y, q.z};
    const IntVector3 t = IntVector3::Cross(axis, v);
    // Needs a q of length 1. Cross has already divided by 10000, so only the term with w is
    // divided here. A quarter turn about z, (0, 0, 7071, 7071), takes (10000, 0, 0) to t = (0,
    // 7071, 0) and then to (2, 9999, 0), which is the y axis but for rounding.
    return v + t * 2 * q.w / kUnit + IntVector3::Cross(axis, t) * 2;
}

int32_t IntQuaternion::Length() const { return static_cast<int32_t>(FixMath::ISqrt(DotProduct(*this, *this))); }

IntQuaternion IntQuaternion::Inverse() const
{
    const int64_t length = Length();
    if (length == 0) return Identity;
    // Negating the vector part reverses the rotation, and dividing by the length gives the result
    // a length of about 1.
    return Of(x * -kUnit / length, y * -kUnit / length, z * -kUnit / length, w * kUnit / length);
}

void IntQuaternion::Normalize() { *this = Normalized(); }

IntQuaternion IntQuaternion::Normalized() const
{
    const int64_t length = Length();
    if (length == 0) return Identity;
    // The factor is in 1/10000, so a length of 20000 gives 5000 and halves each component. The
    // zero second operand adds nothing.
    return Blend(*this, kUnit * kUnit / length, {}, 0);
}

IntQuaternion IntQuaternion::Scale(SFix s) const
{
    return {SFix::ToInt(s * x), SFix::ToInt(s * y), SFix::ToInt(s * z), SFix::ToInt(s * w)};
}

IntQuaternion IntQuaternion::Lerp(const IntQuaternion& other, int64_t weight) const
{
    return Blend(*this, kUnit - weight, other, weight).Normalized();
}

IntQuaternion IntQuaternion::Slerp(IntQuaternion other, SFix weight) const
{
    int64_t dot = DotProduct(*this, other);
    // q and -q are the same rotation, so flipping the sign selects the shorter of the two arcs.
    if (dot < 0) {
        other = -other;
        dot = -dot;
    }
    if (dot >= kUnit * kUnit) return *this;
    const int64_t cosine = dot / kUnit;
    const int64_t angle = FixMath::AcosL(cosine);
    const int64_t sine = FixMath::ISqrt(kUnit * kUnit - cosine * cosine); // at least 141, since the cosine is below 1
    // Weights each end by sin(part * angle) / sin(angle), which keeps the turning speed even. At
    // weight 0.5 and an angle of 90 degrees, both shares are about 7071.
    const auto share = [&](SFix part) { return FixMath::SinL(SFix::ToLong(part * angle)) * kUnit / sine; };
    return Blend(*this, share(1 - weight), other, share(weight)).Normalized();
}

IntQuaternion IntQuaternion::ScaleAngle(SFix factor) const
{
    SFix angle;
    SVector3 axis;
    ToAngleAxis(angle, axis);
    // Takes the shorter way round, so 270 degrees with a factor of 0.5 becomes -45 degrees and not
    // 135.
    if (angle > SFix::kPi) angle -= SFix::kPiTimes2;
    return FromAngleAxis(angle * factor % SFix::kPiTimes2, axis).Normalized();
}

SFix IntQuaternion::AlignedDot(const IntQuaternion& other)
{
    const int64_t dot = DotProduct(*this, other) / kUnit;
    if (dot < 0) *this = -*this;
    return FixMath::Unscaled(dot < 0 ? -dot : dot);
}

int64_t IntQuaternion::AngleTo(const IntQuaternion& other) const
{
    // Rounding can push the product slightly past 10000, outside the domain of the arc cosine. The
    // product is the cosine of half the angle, hence the doubling.
    return 2 * FixMath::AcosL(FixMath::Clamp(DotProduct(*this, other) / kUnit, -kUnit, kUnit));
}

void IntQuaternion::ToAngleAxis(SFix& angle, SVector3& axis) const { ToSQuaternion().ToAngleAxis(angle, axis); }

IntVector3 IntQuaternion::ToEulerL() const
{
    // At length 1, test reaches at most 50000000, half of kOne. Stopping short of that keeps the
    // arcsine argument below within 9999 in size.
    constexpr int64_t kPole = 49999000;
    const int64_t lx = x, ly = y, lz = z, lw = w;
    const int64_t test = lx * lz + ly * lw;
    if (test > kPole || test < -kPole) { // gimbal lock: x and z turn about the same axis, so z gets the whole angle
        const int side = FixMath::SignNonZeroL(test);
        return {0, FixMath::kPiOver2L * side, 2 * side * FixMath::Atan2L(lx, ly)};
    }
    constexpr int64_t kOne = kUnit * kUnit;
    return {FixMath::Atan2L(2 * lx * lw - 2 * lz * ly, kOne - 2 * lx * lx - 2 * ly * ly),
            FixMath::AsinL(2 * test / kUnit),
            FixMath::Atan2L(2 * lz * lw - 2 * lx * ly, kOne - 2 * lz * lz - 2 * ly * ly)};
}

SVector3 IntQuaternion::ToEuler() const { return ToEulerL().ToSVector3(); }

SQuaternion IntQuaternion::ToSQuaternion() const
{
    return {FixMath::Unscaled(x), FixMath::Unscaled(y), FixMath::Unscaled(z), FixMath::Unscaled(w)};
}

/// Writes the numbers as they are stored, so 1 becomes "10000.0000".
std::string IntQuaternion::ToString() const { return fmt::format("{}.0000 {}.0000 {}.0000 {}.0000", x, y, z, w); }

} // namespace drevan
