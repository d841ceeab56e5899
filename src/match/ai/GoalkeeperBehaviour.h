#pragma once

#include "match/ai/Course.h"

#include <optional>

namespace drevan {

class AiController;
class MatchPlayer;

/// Where a goalkeeper goes: into the way of a shot, between the ball and his goal, or ahead while play is elsewhere.
class GoalkeeperBehaviour {
public:
    explicit GoalkeeperBehaviour(const AiController& mind);

    /// The ball flies at his goal.
    bool ShotOnGoal() const { return shotCrossingY.has_value(); }
    Course ComputeMove() const;

private:
    struct Target {
        IntVector3 point;
        int64_t topSpeed;
    };
    Target MeetShot() const;
    Target CloseAngle() const;
    IntVector3 GuardPoint(IntVector3 threat) const;
    SFix AdvanceAgainst(const MatchPlayer& attacker, IntVector3 from) const;
    IntVector3 BeforeGoal(int64_t distance, int64_t y = 0) const;

    const AiController& mind;
    const MatchPlayer& keeper;
    const int64_t home;                   ///< the sign of x at his goal
    std::optional<int64_t> shotCrossingY; ///< where it would cross the goal line
};

} // namespace drevan
