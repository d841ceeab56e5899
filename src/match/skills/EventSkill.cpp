#include "match/skills/EventSkill.h"

#include "match/Match.h"

namespace drevan {

EventSkill::EventSkill(MatchTeam& team, PlayerIndex owner, int32_t id, SkillKind kind) : team(team), id(id), kind(kind)
{
    state.owner = owner;
}

PlayerSkill::PlayerSkill(MatchPlayer& player, int32_t id)
    : EventSkill(player.GetTeam(), player.GetPlayerIndex(), id, SkillKind::Skill)
{
}

PlayerTechnique::PlayerTechnique(MatchPlayer& player, int32_t id)
    : EventSkill(player.GetTeam(), player.GetPlayerIndex(), id, SkillKind::Technich)
{
}

TeamStrategySkill::TeamStrategySkill(MatchTeam& team, int32_t id)
    : EventSkill(team, kNobody, id, SkillKind::TeamStrategy)
{
}

} // namespace drevan
