#include "clips/Skeleton.h"

#include "animation/HumanoidRig.h"

namespace drevan::clips {

namespace {

constexpr float kOverGround = 0.045f; // metres that knees and elbows stay above the ground

enum class Fold { Knee, Elbow };

/// Brings the end of a limb to the target, or as near as it reaches. The limb bends towards `bend`, or to the side of
/// that if its joint would get into the ground.
LimbTurn Reach(Vec root, Vec target, Vec bend, float upperLength, float lowerLength, Fold fold)
{
    const Vec along = (target - root).Normalized();
    const float distance = std::clamp((target - root).Length(), std::abs(upperLength - lowerLength) + 0.01f,
                                      (upperLength + lowerLength) * 0.9995f);
    const float cosine =
        (upperLength * upperLength + distance * distance - lowerLength * lowerLength) / (2 * upperLength * distance);
    const float angle = std::acos(std::clamp(cosine, -1.0f, 1.0f));

    const Vec wanted = (bend - along * engine::Dot(bend, along)).Normalized();
    const float up = engine::Cross(along, wanted).z < 0 ? -1.0f : 1.0f;
    Vec side, upper;
    for (float turn = 0; turn <= 180; turn += 1) {
        side = Quat::FromAngleAxis(up * turn, along) * wanted;
        upper = along * std::cos(angle) + side * std::sin(angle);
        if (root.z + upper.z * upperLength > kOverGround) break;
    }
    const Vec lower = (along * distance - upper * upperLength).Normalized();
    const Vec hinge = fold == Fold::Knee ? engine::Cross(side, along) : engine::Cross(along, side);
    const auto hanging = [&](Vec down) { return Quat::LookRotation(down * -1, engine::Cross(hinge, down)); };
    return {hanging(upper), hanging(lower)};
}

} // namespace

Skeleton::Skeleton(const HumanoidRig& rig)
{
    for (size_t i = 0; i < kJoints; ++i) {
        const BodyPartRef* node = rig.GetNodeInfo(kBoneNames[i]);
        const IntVector3 place = node ? node->localPosition : IntVector3{};
        offsets[i] = Vec{float(place.x), float(place.y), float(place.z)} * 1e-4f;
    }
    upperArm = Offset(Joint::LeftElbow).Length();
    thigh = Offset(Joint::LeftKnee).Length();
    shin = Offset(Joint::LeftAnkle).Length();
}

LimbTurn Skeleton::LegTo(Vec hip, Vec ankle, Vec ahead) const
{
    return Reach(hip, ankle, ahead, thigh, shin, Fold::Knee);
}

LimbTurn Skeleton::ArmTo(Vec shoulder, Vec hand, Vec out) const
{
    return Reach(shoulder, hand, out, upperArm, kForearm, Fold::Elbow);
}

} // namespace drevan::clips
