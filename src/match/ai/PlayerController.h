#pragma once

#include "match/ai/ControllerBase.h"
#include "match/ai/PerceptionFrame.h"

namespace drevan {

class MatchPlayer;
class MatchTeam;

/// What the computer's and the users' minds have in common: the situation around the ball, and wishes for the body.
class PlayerController : public ControllerBase {
public:
    using ControllerBase::ControllerBase;

    void Tick() override;
    void Attach(MatchPlayerBase& person) override;
    void Reset() override;

    MatchPlayer& Player() const;
    MatchTeam& Team() const;
    MatchTeam& Opponent() const;
    SFix Momentum() const { return state.momentum; }

    /// How a save will turn out.
    TouchQuality SaveQuality();
    /// Where to stand to mark an opponent, goal-side of him.
    IntVector3 MarkingPosition(const MatchPlayer& opponent, int64_t distance) const;
    /// Draws the target toward whom he is to mark; -1 for the mark that his side has given him.
    void PullTowardMark(IntVector3& target, SFix weight, PlayerIndex mark) const;
    /// Whether the opponent nearest to the ball is about to shoot.
    bool OpponentShooting() const;
};

} // namespace drevan
