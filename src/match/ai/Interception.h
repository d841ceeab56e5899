#pragma once

#include "match/ai/Course.h"

namespace drevan {

class Ball;
class MatchPlayer;
class PerceptionFrame;

/// Works out when a player reaches the ball, and how he should run for it. Lengths are in 0.1 mm, times in ms.
namespace AiEvaluator {

struct InterceptTimes {
    uint32_t controlMs = 0;   ///< time to get within 0.28 m of the point
    uint32_t challengeMs = 0; ///< time to get within 0.9 m of the point
};
/// Estimates how long a runner needs to a point. To save time, the result is only rough if it is above `limit` (-1 for
/// no limit), or if the point is more than 16 m away, or 48 m with `wide`.
InterceptTimes InterceptTime(IntVector3 runner, IntVector3 velocity, IntVector3 point, int64_t topSpeed, bool wide,
                             int32_t limit = -1);

/// True if the player can play the ball now.
bool BallInReach(const Ball& ball, const MatchPlayer& player);

/// A run to the ball.
struct Steering {
    Course course{};
    IntVector3 aim{};     ///< the direction that the player turns to
    int32_t reachMs = -1; ///< time until the player meets the ball
};
/// Leads a player to a point where he can meet the ball: the earliest one if he chases the ball, otherwise the one that
/// best suits the run he has in mind.
Steering InterceptSteer(const PerceptionFrame& frame, const MatchPlayer& player, const Course& desired, bool chases);
/// Keeps a dribbling player behind the ball.
Steering DribbleTouchSteer(const PerceptionFrame& frame, const MatchPlayer& player, int64_t speed);

} // namespace AiEvaluator

} // namespace drevan
