/*
 * Runs the team's planning for one tick. Momentum and the defensive line are brought up to date
 * first, then forward runs and runs for a cross get their step. The slower decisions hang on
 * multiples of the match time.
 */
#include "match/teams/TeamAi.h"

#include "match/Match.h"

namespace drevan {

TeamAi::TeamAi(MatchTeam& team) : team(team), match(team.GetMatch())
{
    LoadTactic();
    LoadCrossPoints();
    RefreshTacticParams();
}

void TeamAi::Tick()
{
    const uint64_t now = match.SimTime();
    if (now % 1000 == 0) RefreshTacticParams();
    state.momentum = team.Momentum();
    UpdateDefensiveLine();
    ForwardRunStep();
    CrossRunStep();
    if (now % 1500 == 0) ChooseCoverPlayer();
    if (now % 500 == 0 && ShouldPress()) RequestTeamPressure();
}

void TeamAi::ChooseCoverPlayer()
{
    const MatchPlayer& active = team.ActivePlayer();
    // 15000 units are 1.5 m, so a team-mate slightly ahead of the ball is preferred to one behind
    // it.
    const IntVector3 ahead = {team.AttackSide() * int64_t{15000}, 0, 0};
    state.coverPlayer = IndexOf(AiEvaluator::NearestTeammate(team, active.Position().Flat() + ahead, false, &active));
}

// Fields not named here return to their defaults. With the refill timer at zero, the next
// ForwardRunStep grants one run.
void TeamAi::Reset() { state = {.tactic = state.tactic, .runBudget = 0, .runRefillTimer = 0, .runCooldown = 0}; }

void TeamAi::OnPlayerLeft(PlayerIndex player)
{
    for (PlayerIndex* mention :
         {&state.setPieceTaker, &state.forwardRunner, &state.teamPressurePlayer, &state.coverPlayer}) {
        if (*mention == player) *mention = kNobody;
    }
    erase_if(state.headerRunners, [player](PlayerIndex runner) { return runner == player; });
}

} // namespace drevan
