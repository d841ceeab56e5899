#pragma once

#include "math/IntQuaternion.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

namespace drevan {

/// Where a ball is and how it flies. The spin is the turn that it makes in one step.
struct BallMotion {
    IntVector3 position, velocity;
    IntQuaternion spin = IntQuaternion::Identity;

    friend bool operator==(const BallMotion&, const BallMotion&) = default;
};

/// The physics of a football, in steps of 10 ms.
namespace BallFlight {

inline constexpr int32_t kStepMs = 10;
inline constexpr int64_t kGroundHeight = 1599; ///< of a ball's middle when it lies

/// What a ball may run into: goals, their nets and the boards around the pitch.
struct Obstacles {
    bool isGoal = false; ///< the ball has just crossed a goal line: the nets hold it inside
    // What the step has met
    bool turnedBall = false;
    bool touchedNet = false;
};

/// Without obstacles the ball flies as if there were only grass.
void Step(BallMotion& ball, Obstacles* obstacles = nullptr);

/// A spin about an axis that makes that turn in a step; less than half a turn is what it can make.
IntQuaternion SpinAbout(const SVector3& axis, SFix turn);

/// The rotation that a ball with that spin has after a step.
IntQuaternion Turned(const IntQuaternion& rotation, const IntQuaternion& spin);

} // namespace BallFlight

} // namespace drevan
