#pragma once

#include "match/ai/Course.h"

namespace drevan {

class Ball;
class MatchPlayer;
class PerceptionFrame;

/// Who gets to a ball, when, and how he should run for it. Lengths are in 0.1 mm, times in ms.
namespace AiEvaluator {

struct InterceptTimes {
    uint32_t controlMs = 0;   ///< until he is within 0.28 m
    uint32_t challengeMs = 0; ///< until he is within 0.9 m
};
/// With a limit from 0 on, later times are worked out roughly. `wide` is for the active player.
InterceptTimes InterceptTime(IntVector3 runner, IntVector3 velocity, IntVector3 point, int64_t topSpeed, bool wide,
                             int32_t limit = -1);

/// Whether he can play the ball now.
bool BallInReach(const Ball& ball, const MatchPlayer& player);

/// How to run for a ball.
struct Steering {
    Course course{};
    IntVector3 aim{};     ///< where he turns to
    int32_t reachMs = -1; ///< ms ahead at which he meets the ball
};
/// Leads a runner to where he meets the ball: as early as he can when he chases it, else where it suits his way best.
Steering InterceptSteer(const PerceptionFrame& frame, const MatchPlayer& player, const Course& wish, bool chases);
/// Keeps somebody behind the ball that he has at his feet.
Steering DribbleTouchSteer(const PerceptionFrame& frame, const MatchPlayer& player, int64_t speed);

} // namespace AiEvaluator

} // namespace drevan
