#include "match/players/MatchPlayer.h"

#include "match/Match.h"

namespace drevan {

MatchPlayer::MatchPlayer(MatchTeam& team, PlayerIndex index, PlayerData& data)
    : MatchPlayerBase(team.GetMatch(), index, data), team(team), body(match, *this), ai(match), effects(*this)
{
}

void MatchPlayer::Init()
{
    state.IsActive = true;
    ai.Attach(*this);
    const IntVector3 slot = IntVector3::FromSVector3(GetFormationEntry().position) * 25;
    const int64_t side = team.OwnGoalSide();
    body.PlaceAt({slot.x * -side, slot.y * -side, 0}, {});
}

ControllerBase& MatchPlayer::Controller()
{
    if (state.userSlot >= 0) return team.UserSlots()[state.userSlot].Controller();
    return ai;
}

int32_t MatchPlayer::TeamIndex() const { return team.TeamIndex(); }

const FormationEntry& MatchPlayer::GetFormationEntry() const
{
    return team.FormationSlot(index % GameDefines::kPlayerNum);
}

const FormationEntry& MatchPlayer::OwnFormationEntry() const
{
    return team.FormationSlot(state.formationSlot);
}

} // namespace drevan
