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
    const SFix minMomentum = (1 - team.LastTouchRecency(1200, true)) / 4 + 0.75_fix;
    const bool isInOwnHalf = match.ball.CurrentPos().x * team.OwnGoalSide() >= 10000; // by 1 m
    if (!team.IsAttacking() && team.Momentum() < minMomentum)
        type = ControlType::Defending;
    else
        type = isInOwnHalf ? ControlType::Clearing : ControlType::Attacking;
}

} // namespace drevan
