#include "data/MatchData.h"

namespace drevan {

MatchData::MatchData(int32_t homeTeamId, int32_t awayTeamId)
    : teams{std::make_shared<TeamData>(homeTeamId), std::make_shared<TeamData>(awayTeamId)}
{
}

bool MatchData::ShotForGoalJudge(int32_t side, bool onGoal)
{
    if (state.shotsJudged[side] >= state.shots[side]) return false;
    if (onGoal) ++state.shotsForGoal[side];
    state.shotsJudged = state.shots;
    return onGoal;
}

} // namespace drevan
