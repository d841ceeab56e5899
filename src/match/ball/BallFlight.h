#pragma once

#include "math/IntQuaternion.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

namespace drevan {

/// The position and movement of a ball. The spin is its rotation in one step.
struct BallMotion {
    IntVector3 position, velocity;
    IntQuaternion spin = IntQuaternion::Identity;

    friend bool operator==(const BallMotion&, const BallMotion&) = default;
};

/// The physics of a football, in steps of 10 ms.
namespace BallFlight {

inline constexpr int32_t kStepMs = 10;
inline constexpr int64_t kGroundHeight = 1599; ///< centre of a ball that lies on the ground

/// Enables collisions with the goals, their nets and the boards around the pitch, and reports them.
struct Obstacles {
    bool isGoal = false; ///< the ball is in the goal, so the nets hold it inside
    // Results of the step
    bool hasBounced = false; ///< off the frame of a goal or the boards
    bool touchedNet = false;
};

/// Moves the ball by one step. Without obstacles, it only collides with the ground.
void Step(BallMotion& ball, Obstacles* obstacles = nullptr);

/// Returns a spin about an axis by `turn` rad in each step, limited to just under a quarter turn.
IntQuaternion SpinAbout(const SVector3& axis, SFix turn);

/// Returns the rotation of a ball with this spin after one step.
IntQuaternion Turned(const IntQuaternion& rotation, const IntQuaternion& spin);

} // namespace BallFlight

} // namespace drevan
