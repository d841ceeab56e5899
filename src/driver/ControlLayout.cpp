#include "driver/ControlLayout.h"

#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

void ControlLayout::Update(const Match& match)
{
    if (IsForAttack(awaitedButton) || IsForDefence(awaitedButton)) {
        type = IsForAttack(awaitedButton) ? ControlType::Attacking : ControlType::Defending;
        return;
    }
    const RefereeState& restart = match.referee.State();
    if (restart.active) {
        if (restart.side == match.UserSide())
            type = ControlType::OwnRestart;
        else if (restart.setPieceType == SetPieceType::KickOff)
            type = ControlType::OpponentKickOff;
        return; // the other restarts of the opponents change nothing
    }

    const MatchTeam& team = match.UserTeam();
    // The momentum (0.5 to 1.5) from which a side counts as attacking in any case: 0.75 right after it has controlled
    // the ball, rising to 1 within 1.2 s.
    const SFix minMomentum = (1 - team.LastTouchRecency(1200, true)) / 4 + 0.75_fix;
    const bool isInOwnHalf = match.ball.CurrentPos().x * team.OwnGoalSide() >= 10000; // by 1 m
    if (!team.IsAttacking() && team.Momentum() < minMomentum)
        type = ControlType::Defending;
    else
        type = isInOwnHalf ? ControlType::Clearing : ControlType::Attacking;
}

} // namespace drevan
