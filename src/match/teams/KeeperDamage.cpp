// What abilities do to the other side's keeper. It doesn't hurt him at once but waits until he faces the ball: a pool
// that lasts for two touches, and the damage of a team tactic, which lasts until somebody else touches the ball.

#include "match/Match.h"

namespace drevan {

void MatchTeam::AddKeeperDamage(SFix value) { state.keeperDamagePool += value; }

void MatchTeam::ExpireKeeperDamage()
{
    if (state.keeperDamagePool == 0) return;
    if (state.keeperDamageExpiring) state.keeperDamagePool = 0;
    state.keeperDamageExpiring = !state.keeperDamageExpiring;
}

void MatchTeam::SetKeeperTacticDamage(SFix value, const MatchPlayer& source)
{
    if (value >= 0) return ClearKeeperTacticDamage();
    const MatchTeam& other = source.GetTeam().Opponent();
    const MatchPlayer* keeper = other.Goalkeeper();
    state.keeperTacticDamage = value;
    state.keeperTacticArmed = true;
    state.keeperTacticTarget = IndexOf(keeper ? keeper : other.players.front());
}

void MatchTeam::ClearKeeperTacticDamage()
{
    state.keeperTacticDamage = 0;
    state.keeperTacticArmed = false;
    state.keeperTacticTarget = kNobody;
}

void MatchTeam::ResolveKeeperDamageOnTouch(const MatchPlayer* toucher)
{
    if (!state.keeperTacticArmed) return;
    if (IndexOf(toucher) == state.keeperTacticTarget)
        state.keeperTacticArmed = false; // the damage stays counted
    else
        ClearKeeperTacticDamage();
}

void MatchTeam::ClearKeeperDamage()
{
    state.keeperDamagePool = 0;
    state.keeperDamageExpiring = false;
    ClearKeeperTacticDamage();
}

SFix MatchTeam::KeeperDamage() const { return state.keeperTacticDamage + state.keeperDamagePool; }

} // namespace drevan
