#include "presentation/BendLeg.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Quaternion;
using engine::Vector3;

namespace {

float Length(Vector3 v) { return std::sqrt(Dot(v, v)); }
Vector3 Unit(Vector3 v)
{
    const float length = Length(v);
    return length > 0 ? v * (1 / length) : v;
}

float SafeAcos(float cosine) { return std::acos(std::clamp(cosine, -1.0f, 1.0f)); }
float AngleBetween(Vector3 a, Vector3 b) { return SafeAcos(Dot(Unit(a), Unit(b))); }
/// The angle of a triangle between the sides a and b.
float TriangleAngle(float a, float b, float opposite)
{
    return SafeAcos((a * a + b * b - opposite * opposite) / (2 * a * b));
}

/// No turn when there is no axis.
Quaternion Turn(float angle, Vector3 axis)
{
    if (axis == Vector3{}) return {};
    const Vector3 v = axis * std::sin(angle / 2);
    return {v.x, v.y, v.z, std::cos(angle / 2)};
}

} // namespace

void BendLeg(const Leg& leg, Vector3 target)
{
    const Vector3 hip = leg.thigh->Position(), knee = leg.knee->Position(), ankle = leg.ankle->Position();
    const Quaternion hipRotation = leg.thigh->Rotation(), kneeRotation = leg.knee->Rotation();
    const Quaternion ankleRotation = leg.ankle->Rotation();
    const float upper = Length(knee - hip), lower = Length(ankle - knee);
    constexpr float kMargin = 0.01f; // a leg never folds or stretches wholly
    const float reach = std::clamp(Length(target - hip), kMargin, upper + lower - kMargin);

    const Vector3 bendAxis = Unit(Cross(ankle - hip, knee - hip));
    const Vector3 swingAxis = Unit(Cross(ankle - hip, target - hip));
    const float hipBend = TriangleAngle(reach, upper, lower) - AngleBetween(ankle - hip, knee - hip);
    const float kneeBend = TriangleAngle(upper, lower, reach) - AngleBetween(hip - knee, ankle - knee);
    const float swing = AngleBetween(ankle - hip, target - hip);

    leg.thigh->localRotation = leg.thigh->localRotation * Turn(swing, Inverse(hipRotation) * swingAxis) *
                               Turn(hipBend, Inverse(hipRotation) * bendAxis);
    leg.knee->localRotation = leg.knee->localRotation * Turn(kneeBend, Inverse(kneeRotation) * bendAxis);
    leg.ankle->SetRotation(ankleRotation);
}

} // namespace drevan
