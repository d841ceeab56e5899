#pragma once

#include "data/Gait.h"
#include "match/ai/ActionCandidate.h"

namespace drevan {

/// Points of a way over the ground, one for each 10 ms. The longest clip has 401.
using RootPath = FixedList<IntVector3, 401>;

/// The turn that a body makes beyond that of its clip: at the first and after the last frame.
struct YawCorrection {
    SFix start{}, end{};
};

/// What a body plays. Offsets are added to the root; each grows toward its end value.
struct AnimationPlan {
    int32_t animationIndex = 0;
    int32_t startFrame = 0;
    int32_t frame = 0;
    SFix timeMs{}; ///< the play position
    bool timeScaled = false;
    SFix playbackSpeed = 1;
    uint64_t startTime = 0;
    uint64_t speedChangeTime = 0; ///< when the ball is met; 0 for never
    PlayerAction action = PlayerAction::Movement;
    InterruptionType interruption = InterruptionType::None; ///< that it began with; nothing reads it yet
    IntVector3 contactIkOffset{};
    IntVector3 contactOffsetEnd{}, contactOffset{}; ///< toward the ball
    IntVector3 driftOffsetEnd{}, driftOffset{};     ///< toward the better way
    YawCorrection yawCorrection{};
    SFix yawCorrectionNow{};
    int32_t contactFrame = -1;
    IntVector3 contactPosition{}; ///< of the ball
    int64_t headerHeight = 0;
    IntVector3 startVelocity{}, pathEndVelocity{};
    IntVector3 shiftSinceStart{};
    ActionCandidate command{};
    RootPath positions{}; ///< from `startFrame` on, relative to the body's base position

    bool HasBallContact() const { return contactFrame != -1; }
};

/// How a body moves now. Directions have length 10000, yaws are measured from -y.
struct MotionState {
    IntVector3 position{};
    SFix yaw{};
    IntVector3 facing{0, -10000, 0};
    Gait gait = Gait::Idle;
    SFix speed{};          ///< m/s
    IntVector3 velocity{}; ///< without what moves it beside its clip:
    IntVector3 contactCorrectionVelocity{}, driftCorrectionVelocity{}, impulseVelocity{};
    IntVector3 snappedDirection{0, -10000, 0};
    SFix relativeBodyAngle{}, snappedRelativeAngle{};
    IntVector3 snappedRelativeDirection{0, -10000, 0}, relativeBodyDirection{0, -10000, 0};
    FootSide footSide = FootSide::Right;
};

} // namespace drevan
