#pragma once

#include "data/Gait.h"
#include "match/ai/ActionCandidate.h"

namespace drevan {

/// A path over the ground, with one point for each 10 ms. The longest clip has 401.
using RootPath = FixedList<IntVector3, 401>;

/// The extra turn of a body, on top of its clip's: at the first frame, and after the last one.
struct YawCorrection {
    SFix start{}, end{};
};

/// The clip that a body plays, and how. The offsets are added to the root's position and grow to their end values.
struct AnimationPlan {
    int32_t animationIndex = 0;
    int32_t startFrame = 0;
    int32_t frame = 0;
    SFix timeMs{};           ///< position within the clip
    bool timeScaled = false; ///< plays faster until the contact, to be in time for the ball
    SFix playbackSpeed = 1;
    uint64_t startTime = 0;
    uint64_t speedChangeTime = 0; ///< when the ball is touched and faster playback ends; 0 if it's never touched
    PlayerAction action = PlayerAction::Movement;
    InterruptionType interruption = InterruptionType::None; ///< why the clip before it ended; nothing reads it yet
    IntVector3 contactIkOffset{};                   ///< from where the clip expects the ball to where it will be
    IntVector3 contactOffsetEnd{}, contactOffset{}; ///< towards the ball
    IntVector3 driftOffsetEnd{}, driftOffset{};     ///< keeps a dribbler close to the ball
    YawCorrection yawCorrection{};
    SFix yawCorrectionNow{};
    int32_t contactFrame = -1;
    IntVector3 contactPosition{}; ///< where the ball will be at the contact
    int64_t headerHeight = 0;     ///< how high the body jumps for a header
    IntVector3 startVelocity{}, pathEndVelocity{};
    IntVector3 shiftSinceStart{}; ///< by Translate()
    ActionCandidate command{};
    RootPath positions{}; ///< from `startFrame` on, relative to the body's base position

    bool HasBallContact() const { return contactFrame != -1; }
};

/// How a body is moving. Directions have length 10000, yaws are measured from -y.
struct MotionState {
    IntVector3 position{};
    SFix yaw{};                      ///< of `facing`
    IntVector3 facing{0, -10000, 0}; ///< the direction of movement, or where the body faces if it is at rest
    Gait gait = Gait::Idle;
    SFix speed{};          ///< m/s
    IntVector3 velocity{}; ///< without the corrections that follow
    IntVector3 contactCorrectionVelocity{}, driftCorrectionVelocity{}, impulseVelocity{};
    // Where the body faces. "Relative" values are relative to `facing`, "snapped" ones are rounded by
    // SnapToReferenceDirection().
    IntVector3 snappedDirection{0, -10000, 0};
    SFix relativeBodyAngle{}, snappedRelativeAngle{};
    IntVector3 snappedRelativeDirection{0, -10000, 0}, relativeBodyDirection{0, -10000, 0};
    FootSide footSide = FootSide::Right;
};

} // namespace drevan
