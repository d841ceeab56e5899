#pragma once

#include "match/bodies/AnimationPlan.h"
#include "math/SVector3.h"

#include <string_view>

namespace drevan {

class Match;
class MatchPlayer;

/// Works out how the ball leaves the body of a player who touches it.
namespace BallTouchSolver {

/// A touch of the ball: the player, and how his body is moving.
struct Touch {
    MatchPlayer& player;
    const AnimationPlan& plan;
    const MotionState& motion;
    IntVector3 pushVector;           ///< how far others have just pushed the body
    IntVector3 predictedEndPosition; ///< at the end of the current clip
    SFix predictedEndYaw;            ///< direction of movement at that time
    SFix endBodyYaw;                 ///< yaw of the body at that time
};

/// Angular velocities about the axes, in rad/s.
struct Spin {
    SFix x, y, z;
};

// These return the ball's velocity in m/s. `extraDistance` is how many metres too far ahead of the dribbler a poor
// touch sends the ball.
SVector3 ControlTouchVelocity(const Touch& touch, Spin& spin);
SVector3 DribbleTouchVelocity(const Touch& touch, SFix extraDistance, Spin& spin);
SVector3 ShotVelocity(const Touch& touch, Spin& spin);

/// The ways in which a touch goes wrong: the ball goes too far, jumps up, or keeps its former movement.
struct ErrorFactors {
    SFix distance, height, movement;
};
/// Returns how badly a touch goes wrong, each factor from 0 to 1. `push` is the push on the body, in metres.
ErrorFactors TouchErrorFactors(const MatchPlayer& player, SVector3 push);

/// Returns the ideal position of the ball for a dribbler, relative to his body and in metres.
SVector3 DribbleBallOffset(SFix speed, SFix relativeYaw, SFix ballHeight);

/// Returns the curl of a kick, from -0.5 to 0.5: 0 along the player's run, and most at right angles to it.
SFix CurlOf(IntVector3 run, IntVector3 kick);
/// Returns the launch velocity for a kick with the given curl.
IntVector3 Curled(IntVector3 kick, SFix curl);

/// Returns how high a shot of the given power rises, as a share of the full height. The distance factor comes from
/// ShotDistanceFactor().
SFix ShotCurve(SFix power, SFix distanceFactor);
SFix ShotDistanceFactor(int64_t distance);

/// Returns how much a cross helps its receiver to win the header; negative for a poor cross, 0 for any other pass.
SFix CrossQuality(const MatchPlayer& passer, const MatchPlayer* receiver);
/// Makes a header weaker and less accurate if an opponent contests it.
void ApplyHeaderPressure(IntVector3& velocity, MatchPlayer& player);
/// Returns how much a close opponent unsettles the player on the ball, from 0 to 1.
SFix Nervousness(const MatchPlayer& player);
/// Returns how an intended touch with this bone counts: as kicked, or as played with another part of the body.
TouchIntent TouchIntentOfBone(std::string_view bone);

} // namespace BallTouchSolver

} // namespace drevan
