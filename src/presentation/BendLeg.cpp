#include "presentation/BendLeg.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Quaternion;
using engine::Vector3;

namespace {

/// Returns the angle between the sides a and b of a triangle, in degrees.
float TriangleAngle(float a, float b, float opposite)
{
    const float cosine = (a * a + b * b - opposite * opposite) / (2 * a * b);
    return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * engine::kDegrees;
}

} // namespace

void BendLeg(const Leg& leg, Vector3 target)
{
    const Vector3 hip = leg.thigh->Position(), knee = leg.knee->Position(), ankle = leg.ankle->Position();
    const Quaternion hipRotation = leg.thigh->Rotation(), kneeRotation = leg.knee->Rotation();
    const Quaternion ankleRotation = leg.ankle->Rotation();
    const float upper = (knee - hip).Length(), lower = (ankle - knee).Length();
    constexpr float kMargin = 0.01f; // metres that a leg keeps from being fully folded or stretched
    const float reach = std::clamp((target - hip).Length(), kMargin, upper + lower - kMargin);

    const Vector3 bendAxis = Cross(ankle - hip, knee - hip);
    const Vector3 swingAxis = Cross(ankle - hip, target - hip);
    const float hipBend = TriangleAngle(reach, upper, lower) - AngleBetween(ankle - hip, knee - hip);
    const float kneeBend = TriangleAngle(upper, lower, reach) - AngleBetween(hip - knee, ankle - knee);
    const float swing = AngleBetween(ankle - hip, target - hip);

    const auto turn = [](float degrees, Quaternion frame, Vector3 axis) {
        return Quaternion::FromAngleAxis(degrees, Inverse(frame) * axis);
    };
    // Change the leg's length first, then swing it to the target.
    leg.thigh->SetLocalRotation(leg.thigh->LocalRotation() * turn(swing, hipRotation, swingAxis) *
                                turn(hipBend, hipRotation, bendAxis));
    leg.knee->SetLocalRotation(leg.knee->LocalRotation() * turn(kneeBend, kneeRotation, bendAxis));
    leg.ankle->SetRotation(ankleRotation);
}

} // namespace drevan
