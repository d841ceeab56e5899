#pragma once

#include "match/bodies/AnimationPlan.h"

#include <span>

namespace drevan {

class HumanoidAnimation;
class SHumanoidBase;

// Velocities along a way that has a point for each 10 ms, on the ground and in 0.1 mm/s.
using PathView = std::span<const IntVector3>;
/// At a frame, averaged over `window` frames to either side; 0 beyond the end.
IntVector3 SamplePath(PathView path, int32_t frame, int32_t window);
/// Of a body that plays the path at that speed, at its end.
IntVector3 PathEndVelocity(PathView path, SFix playSpeed);

/// Lays the ways on which a body would go with the clips that it may play next. Such a way begins with the body's
/// velocity, follows that of the clip and bends toward what is wished for, as far as the body is able to.
class PathPlanner {
public:
    /// The clips start at that yaw. `endFacing` is where the body shall look in the end, as seen from it now.
    PathPlanner(const SHumanoidBase& body, SFix yaw, const ActionCandidate& command, IntVector3 endFacing);

    struct End {
        IntVector3 velocity;
        SFix turn; ///< of the body, beyond that of the clip
    };
    /// Goes on from the end of the path until the clip has played for that time, or is over.
    End ComputeAnimationPath(RootPath& path, const HumanoidAnimation& clip, int32_t endMs = -1) const;

    /// The clip's own way from a frame on. By how much the body is faster wears off until the ball is met.
    void BuildWorldPath(RootPath& path, const HumanoidAnimation& clip, int32_t startFrame) const;

private:
    struct ClipWish;

    IntVector3 ToWorld(IntVector3 ofClip) const;
    int64_t TurnRate(const HumanoidAnimation& clip) const;
    int64_t PathTurnAngle(const ClipWish& wish) const;
    IntVector3 PathStepTarget(const ClipWish& wish, int64_t progress, int64_t speed) const;
    int64_t RemapSprintSpeed(int64_t speed) const;
    // The pace is the speed's share of the fastest.
    static void LimitPathTurnRate(const ClipWish& wish, IntVector3 velocity, int64_t pace, IntVector3& change);
    void LimitPathAcceleration(const ClipWish& wish, int64_t pace, int32_t ms, IntVector3& change) const;
    IntVector3 SnapEndGait(const HumanoidAnimation& clip, IntVector3 velocity) const;

    // As the body is now
    SFix yaw;
    int64_t cosYaw, sinYaw; ///< in 1/10000
    IntVector3 velocity, facing;
    SFix playSpeed;
    // What is wished for
    bool hasDirection;
    IntVector3 wantedVelocity, endFacing;
    // What the body is able to; shares in 1/10000
    SFix agility, ballControl;
    int64_t topSpeed;
    int64_t control; ///< less after a touch of the ball or a push
};

} // namespace drevan
