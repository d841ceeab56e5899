#pragma once

#include "match/bodies/AnimationPlan.h"

#include <span>

namespace drevan {

class HumanoidAnimation;
class SHumanoidBase;

// Velocities along a path with one point for each 10 ms; horizontal, in 0.1 mm/s.
using PathView = std::span<const IntVector3>;
/// Returns the velocity at a frame, averaged over `window` frames to either side; 0 beyond the end.
IntVector3 SamplePath(PathView path, int32_t frame, int32_t window);
/// Returns the velocity at the end of the path, for a body that plays it at the given speed.
IntVector3 PathEndVelocity(PathView path, SFix playSpeed);

/// Works out the path that a body would take with each clip that it might play next. The path starts with the body's
/// velocity, follows the clip, and bends towards the wanted movement as far as the body can.
class PathPlanner {
public:
    /// `yaw` is the heading at which the clips start. `endFacing` is the direction to face at the end, relative to the
    /// body.
    PathPlanner(const SHumanoidBase& body, SFix yaw, const ActionCandidate& command, IntVector3 endFacing);

    struct End {
        IntVector3 velocity;
        SFix turn; ///< extra turn of the body, on top of the clip's
    };
    /// Extends the path until the clip has played for `endMs`, or to the clip's end if `endMs` is negative.
    End ComputeAnimationPath(RootPath& path, const HumanoidAnimation& clip, int32_t endMs = -1) const;

    /// Fills in the clip's own path from a frame on. A difference in speed between body and clip fades out before the
    /// ball is touched.
    void BuildWorldPath(RootPath& path, const HumanoidAnimation& clip, int32_t startFrame) const;

private:
    struct PathRequest;

    IntVector3 ToWorld(IntVector3 clipVector) const;
    int64_t TurnRate(const HumanoidAnimation& clip) const;
    int64_t PathTurnAngle(const PathRequest& request) const;
    IntVector3 PathStepTarget(const PathRequest& request, int64_t progress, int64_t speed) const;
    int64_t RemapSprintSpeed(int64_t speed) const;
    // `pace` is the speed as a share of the fastest sprint, in 1/10000.
    static void LimitPathTurnRate(const PathRequest& request, IntVector3 velocity, int64_t pace, IntVector3& change);
    void LimitPathAcceleration(const PathRequest& request, int64_t pace, int32_t ms, IntVector3& change) const;
    IntVector3 SnapEndGait(const HumanoidAnimation& clip, IntVector3 velocity) const;

    // The body's movement now
    SFix yaw;
    int64_t cosYaw, sinYaw; ///< in 1/10000
    IntVector3 velocity, facing;
    SFix playSpeed;
    // The wanted movement
    bool hasDirection;
    IntVector3 wantedVelocity, endFacing;
    // The owner's attributes
    SFix agility, ballControl;
    int64_t topSpeed;
    int64_t control; ///< in 1/10000; lower just after a touch of the ball or a push
};

} // namespace drevan
