#pragma once

#include "animation/EffectAttachPoint.h"
#include "clips/Geometry.h"
#include "engine/Figure.h"

#include <array>

namespace drevan {
class HumanoidRig;
}

namespace drevan::clips {

using engine::Joint;
inline constexpr size_t kJoints = size_t(Joint::Count);

static_assert(kJoints == kBoneNames.size());

enum Side { Left, Right };

/// A pose as clips store it: the place of the root, and the turn of each joint relative to its parent.
struct Pose {
    Vec root;
    std::array<Quat, kJoints> turned;
};

/// The turns of the upper and the lower part of an arm or leg, in the clip's frame.
struct LimbTurn {
    Quat upper;
    Quat lower;
};

/// The lengths of the body, and the joint angles that bring a hand or a foot to a place.
class Skeleton {
public:
    explicit Skeleton(const HumanoidRig& rig);

    /// Returns the place of a joint relative to its parent.
    Vec Offset(Joint joint) const { return offsets[size_t(joint)]; }
    float LegLength() const { return thigh + shin; }

    /// Bends the knee towards `ahead`. If the place is out of reach, the ankle gets as near as the leg allows.
    LimbTurn LegTo(Vec hip, Vec ankle, Vec ahead) const;
    /// Brings the middle of the hand to the place, where the centre of a held ball is. The elbow points to `out`.
    LimbTurn ArmTo(Vec shoulder, Vec hand, Vec out) const;

    /// The distance from the elbow to the middle of the hand.
    static constexpr float kForearm = 30.0f / 85;

private:
    std::array<Vec, kJoints> offsets;
    float upperArm;
    float thigh;
    float shin;
};

} // namespace drevan::clips
