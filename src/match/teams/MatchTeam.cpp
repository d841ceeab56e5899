#include "match/teams/MatchTeam.h"

#include "match/Match.h"

namespace drevan {

MatchTeam::MatchTeam(Match& match, int32_t index, TeamData& data)
    : match(match), index(index), data(data), teamAi(*this), routines(*this)
{
    for (int32_t number : match.constants.lineups[index]) {
        PlayerData* player = data.GetPlayerData(number - 1);
        if (!player) continue;
        players.push_back(&playerStore.emplace_back(*this, index * GameDefines::kPlayerNum + number - 1, *player));
    }
    state.activePlayer = players.front()->GetPlayerIndex();
}

MatchTeam& MatchTeam::Opponent() const { return match.TeamAt(1 - index); }

int32_t MatchTeam::OwnGoalSide() const
{
    const bool changedEnds = match.Period() == MatchPhase::SecondHalf || match.Period() == MatchPhase::SecondExtraTime;
    return (index == 0) != changedEnds ? -1 : 1;
}

MatchPlayer* MatchTeam::PlayerByIndex(PlayerIndex player) const
{
    for (MatchPlayer* candidate : players) {
        if (candidate->GetPlayerIndex() == player) return candidate;
    }
    return nullptr;
}

MatchPlayer& MatchTeam::ActivePlayer() const { return *PlayerByIndex(state.activePlayer); }
MatchPlayer& MatchTeam::BallChaser() const { return ActivePlayer(); }

void MatchTeam::ProcessPlayers()
{
    for (MatchPlayer* player : players) {
        if (player->IsActive()) player->Tick();
    }
}

} // namespace drevan
