/*
 * Interpolates smoothly through four rotations. SquadSpline derives two control rotations from the
 * neighbours through Log and Exp, and Squad blends the inner pair towards them with three calls of
 * Slerp. Inputs need unit length, since Log and Slerp take acos of w or a dot product.
 */
#include "presentation/QuaternionMath.h"

#include <cmath>
#include <limits>

namespace drevan {

using engine::Quaternion;

Quaternion QuaternionMath::Exp(Quaternion q)
{
    const float angle = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z);
    const float sine = std::sin(angle);
    const float factor = std::abs(sine) < 1e-15f ? 1 : sine / angle;
    return {q.x * factor, q.y * factor, q.z * factor, std::cos(angle)};
}

Quaternion QuaternionMath::Log(Quaternion q)
{
    float factor = 1;
    // Rounding can push w past 1, where acos gives NaN; factor then stays 1.
    if (std::abs(q.w) < 1) {
        const float angle = std::acos(q.w);
        const float sine = std::sin(angle);
        if (std::abs(sine) >= std::numeric_limits<float>::epsilon()) factor = angle / sine;
    }
    return {q.x * factor, q.y * factor, q.z * factor, 0};
}

Quaternion QuaternionMath::Add(Quaternion a, Quaternion b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }

Quaternion QuaternionMath::Scale(Quaternion q, float factor)
{
    return {q.x * factor, q.y * factor, q.z * factor, q.w * factor};
}

Quaternion QuaternionMath::Normalized(Quaternion q) { return Scale(q, 1 / std::sqrt(Dot(q, q))); }

Quaternion QuaternionMath::Slerp(Quaternion a, Quaternion b, float t)
{
    const float cosine = Dot(a, b);
    if (cosine < -0.9999f) return a; // there is no one way to the opposite
    // Nearly equal rotations make sin(angle) almost 0, so a normalized linear blend avoids
    // dividing by it.
    if (cosine > 0.9999f) return Normalized(Add(Scale(a, 1 - t), Scale(b, t)));
    const float angle = std::acos(cosine);
    return Scale(Add(Scale(a, std::sin((1 - t) * angle)), Scale(b, std::sin(t * angle))), 1 / std::sin(angle));
}

Quaternion QuaternionMath::SquadControl(Quaternion previous, Quaternion current, Quaternion next)
{
    const Quaternion back = Inverse(current);
    // With even steps the two logs cancel, Exp gives the identity and the result is current.
    return Normalized(current * Exp(Scale(Add(Log(back * next), Log(back * previous)), -0.25f)));
}

Quaternion QuaternionMath::Squad(Quaternion q1, Quaternion q2, Quaternion a, Quaternion b, float t)
{
    // The weight is 0 at both ends and 0.5 at t = 0.5, so the path still meets q1 and q2.
    return Slerp(Slerp(q1, q2, t), Slerp(a, b, t), 2 * t * (1 - t));
}

Quaternion QuaternionMath::SquadSpline(Quaternion q0, Quaternion q1, Quaternion q2, Quaternion q3, float t)
{
    return Squad(q1, q2, SquadControl(q0, q1, q2), SquadControl(q1, q2, q3), t);
}

} // namespace drevan
