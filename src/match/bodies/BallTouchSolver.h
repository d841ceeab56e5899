#pragma once

#include "match/bodies/AnimationPlan.h"
#include "math/SVector3.h"

#include <string_view>

namespace drevan {

class Match;
class MatchPlayer;

/// How the ball leaves a body that plays it.
namespace BallTouchSolver {

/// What a touch has to know of the body that makes it.
struct Touch {
    MatchPlayer& player;
    const AnimationPlan& plan;
    const MotionState& motion;
    IntVector3 pushVector;
    IntVector3 predictedEndPosition; ///< of the clip that plays
    SFix predictedEndYaw;
    SFix endHeading; ///< where it goes at its end
};

/// Turns about the axes in rad/s.
struct Spin {
    SFix x, y, z;
};

// Velocities in m/s.
SVector3 ControlTouchVelocity(const Touch& touch, Spin& spin);
SVector3 DribbleTouchVelocity(const Touch& touch, SFix extraDistance, Spin& spin);
SVector3 ShotVelocity(const Touch& touch, Spin& spin);

struct ErrorFactors {
    SFix distance, height, movement;
};
/// How hard a ball is to take that lies off the body by the offset, in metres.
ErrorFactors TouchErrorFactors(const MatchPlayer& player, SVector3 offset);

/// Where a dribbler has the ball, seen from his body, in metres.
SVector3 DribbleBallOffset(SFix speed, SFix relativeYaw, SFix ballHeight);

/// By how much a ball curls that is kicked across the way of the body, in half turns.
SFix CurlOf(IntVector3 run, IntVector3 kick);
/// How the kick leaves him when the ball curls so much.
IntVector3 Curled(IntVector3 kick, SFix curl);

/// How steeply a shot rises with its power, and how much of that its distance lets through.
SFix ShotCurve(SFix power, SFix distanceFactor);
SFix ShotDistanceFactor(int64_t distance);

/// What a pass promises to the man who heads it.
SFix CrossQuality(const MatchPlayer& passer, const MatchPlayer* receiver);
/// Spoils a header that an opponent contests.
void ApplyHeaderPressure(IntVector3& velocity, MatchPlayer& player);
/// How much a man with the ball is put off by an opponent close to him, 0 to 1.
SFix Unrest(const MatchPlayer& player);
TouchIntent TouchIntentOfBone(std::string_view bone);

} // namespace BallTouchSolver

} // namespace drevan
