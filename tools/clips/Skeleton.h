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

/// A pose as clips store it: where the root is and how each joint is turned against its parent.
struct Pose {
    Vec root;
    std::array<Quat, kJoints> turned;
};

/// The upper and lower part of an arm or leg, turned as the world sees them.
struct LimbTurn {
    Quat upper;
    Quat lower;
};

/// The lengths of the body, and the joint angles that bring a hand or a foot to a place.
class Skeleton {
public:
    explicit Skeleton(const HumanoidRig& rig);

    /// Where a joint hangs on its parent.
    Vec Offset(Joint joint) const { return offsets[size_t(joint)]; }
    float LegLength() const { return thigh + shin; }

    /// Bends the knee towards `ahead`. A place out of reach is approached as far as the leg allows.
    LimbTurn LegTo(Vec hip, Vec ankle, Vec ahead) const;
    /// Brings the middle of the hand, where a held ball has its centre, to the place; the elbow points to `out`.
    LimbTurn ArmTo(Vec shoulder, Vec hand, Vec out) const;

    /// From the elbow to the middle of the hand.
    static constexpr float kForearm = 30.0f / 85;

private:
    std::array<Vec, kJoints> offsets;
    float upperArm;
    float thigh;
    float shin;
};

} // namespace drevan::clips
