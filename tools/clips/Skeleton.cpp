#include "clips/Skeleton.h"

#include "animation/HumanoidRig.h"

namespace drevan::clips {

namespace {

constexpr float kOverGround = 0.045f; // of knees and elbows

/// The direction of the upper part of a limb that reaches from its root to the target and bends towards `bend`, or
/// as far to the side of that as the ground wants it.
Vec UpperDirection(Vec root, Vec reach, Vec bend, float upper, float lower)
{
    const float distance = std::clamp(Length(reach), std::abs(upper - lower) + 0.01f, (upper + lower) * 0.9995f);
    const Vec d = Unit(reach);
    const Vec p = Unit(bend - d * engine::Dot(bend, d));
    const Vec q = engine::Cross(d, p);
    const float cosine = (upper * upper + distance * distance - lower * lower) / (2 * upper * distance);
    const float angle = std::acos(std::clamp(cosine, -1.0f, 1.0f));
    const float up = q.z < 0 ? -1.0f : 1.0f;
    for (float turn = 0;; turn += 1) {
        const Vec side = p * std::cos(turn * kDegree) + q * (up * std::sin(turn * kDegree));
        const Vec direction = d * std::cos(angle) + side * std::sin(angle);
        if (turn >= 180 || root.z + direction.z * upper > kOverGround) return direction;
    }
}

Vec ToWorld(Vec v) { return {v.x, v.z, v.y}; }
Quat ToWorld(Quat q) { return {-q.x, -q.z, -q.y, q.w}; }

} // namespace

Skeleton::Skeleton(const HumanoidRig& rig)
{
    for (size_t i = 0; i < kJoints; ++i) {
        const BodyPartRef* node = rig.GetNodeInfo(kBoneNames[i]);
        const IntVector3 place = node ? node->localPosition : IntVector3{};
        offsets[i] = Vec{float(place.x), float(place.y), float(place.z)} * 1e-4f;
        parents[i] = -1;
        if (!node || node->parent < 0) continue;
        for (size_t j = 0; j < kJoints; ++j)
            if (kBoneNames[j] == rig.Nodes()[node->parent].name) parents[i] = int(j);
    }
    upperArm = Length(Offset(Joint::LeftElbow));
    thigh = Length(Offset(Joint::LeftKnee));
    shin = Length(Offset(Joint::LeftAnkle));
}

LimbTurn Skeleton::LegTo(Vec hip, Vec ankle, Vec ahead) const
{
    const Vec reach = ankle - hip;
    const Vec upper = UpperDirection(hip, reach, ahead, thigh, shin);
    const Vec target = Unit(reach) * std::min(Length(reach), (thigh + shin) * 0.9995f);
    const Vec lower = Unit(target - upper * thigh);
    const Vec x = Unit(engine::Cross(upper, lower)); // the knee's hinge
    return {FromAxes(x, engine::Cross(upper * -1, x), upper * -1),
            FromAxes(x, engine::Cross(lower * -1, x), lower * -1)};
}

LimbTurn Skeleton::ArmTo(Vec shoulder, Vec hand, Vec out) const
{
    const Vec reach = hand - shoulder;
    const Vec upper = UpperDirection(shoulder, reach, out, upperArm, kForearm);
    const Vec target = Unit(reach) * std::min(Length(reach), (upperArm + kForearm) * 0.9995f);
    const Vec lower = Unit(target - upper * upperArm);
    const Vec x = Unit(engine::Cross(lower, upper)); // the elbow's hinge, which closes the other way
    return {FromAxes(x, engine::Cross(upper * -1, x), upper * -1),
            FromAxes(x, engine::Cross(lower * -1, x), lower * -1)};
}

engine::FigurePose Skeleton::Place(const Pose& pose) const
{
    std::array<Vec, kJoints> places;
    std::array<Quat, kJoints> turns;
    engine::FigurePose figure;
    for (size_t i = 0; i < kJoints; ++i) { // parents come first
        const int parent = parents[i];
        places[i] = parent < 0 ? pose.root : places[parent] + turns[parent] * offsets[i];
        turns[i] = parent < 0 ? pose.turned[i] : turns[parent] * pose.turned[i];
        figure[i] = {ToWorld(places[i]), ToWorld(turns[i])};
    }
    return figure;
}

} // namespace drevan::clips
