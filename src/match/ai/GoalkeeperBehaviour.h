#pragma once

#include "match/ai/Course.h"

#include <optional>

namespace drevan {

class AiController;
class MatchPlayer;

/// Positions a goalkeeper: in the path of a shot, between the ball and his goal, or further out while play is in the
/// other half.
class GoalkeeperBehaviour {
public:
    explicit GoalkeeperBehaviour(const AiController& ai);

    /// True if the ball is flying at the keeper's goal.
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
    /// Returns a point at this distance from the goal line.
    IntVector3 InFrontOfGoal(int64_t distance, int64_t y = 0) const;

    const AiController& ai;
    const MatchPlayer& keeper;
    const int64_t ownEnd;                 ///< sign of x at the keeper's goal
    std::optional<int64_t> shotCrossingY; ///< y at which a shot on goal will cross the goal line
};

} // namespace drevan
