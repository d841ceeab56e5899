/*
 * Makes rotations from angles, axes and directions, turns them back into angles, and blends and
 * compares them. The functions count on quaternions of length 1. As q and -q are the same
 * rotation, Slerp and AngleBetween take whichever sign gives the shorter way.
 */
#include "engine/Quaternion.h"

#include <algorithm>
#include <cmath>

namespace drevan::engine {

namespace {
// A quaternion holds the sine and cosine of half the angle, so 90 degrees become pi / 4.
constexpr float kHalfRadians = std::numbers::pi_v<float> / 360;
}

Quaternion Quaternion::FromEuler(Vector3 degrees)
{
    const Vector3 half = degrees * kHalfRadians;
    const Quaternion x{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quaternion y{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quaternion z{0, 0, std::sin(half.z), std::cos(half.z)};
    return z * y * x;
}

Quaternion Quaternion::FromAngleAxis(float degrees, Vector3 axis)
{
    if (axis == Vector3{}) return {};
    const Vector3 v = axis.Normalized() * std::sin(degrees * kHalfRadians);
    return {v.x, v.y, v.z, std::cos(degrees * kHalfRadians)};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up)
{
    const Vector3 z = forward.Normalized();
    // `forward` must be neither 0 nor parallel to `up`, or there is no direction for x.
    const Vector3 x = Cross(up, z).Normalized();
    const Vector3 y = Cross(z, x);
    // Each row is the rotation times four times one of its components. The longest row is the most exact.
    const Quaternion rows[] = {{1 + x.x - y.y - z.z, x.y + y.x, z.x + x.z, y.z - z.y},
                               {x.y + y.x, 1 - x.x + y.y - z.z, y.z + z.y, z.x - x.z},
                               {z.x + x.z, y.z + z.y, 1 - x.x - y.y + z.z, x.y - y.x},
                               {y.z - z.y, z.x - x.z, x.y - y.x, 1 + x.x + y.y + z.z}};
    // A row's length is four times its component's size. The largest component is at least 0.5, so
    // the divisor is at least 2, while the last row is 0 for a half turn.
    const Quaternion row = *std::ranges::max_element(rows, {}, [](Quaternion q) { return Dot(q, q); });
    const float length = std::sqrt(Dot(row, row));
    return {row.x / length, row.y / length, row.z / length, row.w / length};
}

Vector3 Quaternion::ToEuler() const
{
    const float sineY = 2 * (w * y - x * z);
    if (std::abs(sineY) > 0.999999f) // gimbal lock: x and z turn about the same axis, so x gets the whole angle
        return {2 * std::atan2(x, w) * kDegrees, std::copysign(90.0f, sineY), 0};
    return {std::atan2(2 * (w * x + y * z), 1 - 2 * (x * x + y * y)) * kDegrees, std::asin(sineY) * kDegrees,
            std::atan2(2 * (w * z + x * y), 1 - 2 * (y * y + z * z)) * kDegrees};
}

Quaternion Slerp(Quaternion a, Quaternion b, float t)
{
    float cosine = Dot(a, b);
    const float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;
    float fromA = 1 - t;
    float fromB = t;
    // Below about 0.8 degrees the sines come close to 0 / 0, so the plain weights stay, and the
    // division by the length corrects the sum. This also keeps acos from a cosine that rounding
    // has pushed above 1.
    if (cosine < 0.9999f) {
        const float angle = std::acos(cosine);
        fromA = std::sin(fromA * angle) / std::sin(angle);
        fromB = std::sin(fromB * angle) / std::sin(angle);
    }
    fromB *= sign;
    const Quaternion sum{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
                         a.w * fromA + b.w * fromB};
    const float length = std::sqrt(Dot(sum, sum));
    return {sum.x / length, sum.y / length, sum.z / length, sum.w / length};
}

float AngleBetween(Quaternion a, Quaternion b)
{
    const Quaternion turn = b * Inverse(a);
    // Unlike an arc cosine, atan2 stays exact for tiny angles.
    return 2 * std::atan2(Vector3{turn.x, turn.y, turn.z}.Length(), std::abs(turn.w)) * kDegrees;
}

} // namespace drevan::engine
