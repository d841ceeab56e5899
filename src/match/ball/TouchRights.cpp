// Decides which players may touch the ball, by the abilities that affect it.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

namespace {

constexpr int32_t kPierceMs = 500; // how long no outfield opponent can touch a ball that has gone through one of them

} // namespace

bool Ball::CanTouchBall(MatchPlayer& player, bool withModelPower)
{
    const MatchPlayer* piercer = match.PlayerByIndex(state.throughKeepPlayer);
    if (piercer && match.SimTime() < state.throughKeepTime && piercer->TeamIndex() != player.TeamIndex() &&
        !player.IsGoalkeeper())
        return false;
    if (state.touchLevel > 0) {
        MatchPlayer* giver = match.PlayerByIndex(state.setTouchLevelPlayer);
        int32_t level = player.ResolveTouchLevel(state.touchLevel, giver);
        const bool isTeammate = giver && giver->TeamIndex() == player.TeamIndex();
        if (&player != giver && (isTeammate || player.IsGoalkeeper())) ++level;
        if (level < state.touchLevel) return false;
    }
    return ResolveQueuedSkills(player) && (!withModelPower || ResolveModelPower(player));
}

/// Applies the abilities that are waiting on the ball to the first opponent who meets it. Returns false if he is too
/// weak afterwards, so that the ball goes through him.
bool Ball::ResolveQueuedSkills(MatchPlayer& player)
{
    if (state.skills.empty()) return true;
    const MatchPlayer* source = nullptr;
    SFix threshold = GameDefines::FatigueWeakValue;
    for (const QueuedBallSkill& queued : state.skills) {
        const MatchPlayer* caster = match.PlayerByIndex(queued.player);
        if (player.IsGoalkeeper() || !caster || !caster->IsActive() || caster->TeamIndex() == player.TeamIndex())
            continue;
        source = caster;
        const EventSkill& ability = match.events.Ability(queued.ability);
        const SkillActionRecord& action = ability.Events()[queued.event].Actions[queued.action];
        threshold = SFix::Max(threshold, SFix::FromRatio(SkillUtil::At(action.ActionValues, 1), 100));
        bool critical = false;
        const SFix damage = SkillUtil::GetValueByFunctype(ability.Id(), action, *caster, critical, player);
        SkillUtil::ChangeStamina(player, damage, FloatingTextStyle::Yellow);
        SkillUtil::ShowNumber(player, damage, FloatingTextStyle::Yellow, *caster);
    }
    ClearAddSkill();
    if (!source || player.Stamina() > player.MaxStamina() * threshold) return true;
    SkillUtil::ShowPiercing(player);
    SetSpecialTouchLevel(*source, kPierceMs);
    return false;
}

/// Applies the power that a tactic routine has given to the ball to the first outfield opponent who meets it. Returns
/// false if he is too weak afterwards, so that the ball goes through him.
bool Ball::ResolveModelPower(MatchPlayer& player)
{
    constexpr int32_t kPiercesFurther = 2;
    MatchPlayer* source = match.PlayerByIndex(state.modelSourcePlayer);
    if (state.modelPower == 0 || player.IsGoalkeeper() || !source || !source->IsActive() ||
        source->TeamIndex() == player.TeamIndex())
        return true;
    const bool isPierced = SkillUtil::ApplyStunDamage(*source, state.modelPower, player);
    source->ClearModelPower();
    if (isPierced) {
        SetSpecialTouchLevel(*source, kPierceMs);
        if (state.modelEffectType == kPiercesFurther) source->SetPierceUntil(kPierceMs);
    }
    ResetModelPower();
    return !isPierced;
}

void Ball::SetBallTouchState(int16_t level, const MatchPlayer* player, int32_t ms)
{
    state.touchLevel = level;
    state.setTouchLevelPlayer = IndexOf(player);
    state.touchLevelEndtime = match.SimTime() + ms;
}

void Ball::SetSpecialTouchLevel(const MatchPlayer& player, int32_t ms)
{
    state.throughKeepPlayer = player.GetPlayerIndex();
    state.throughKeepTime = match.SimTime() + ms;
}

void Ball::AddModelPower(const MatchPlayer& player, SFix power, int16_t effectType, int32_t ms)
{
    state.modelPower = power;
    state.modelSourcePlayer = player.GetPlayerIndex();
    state.modelPowerEndTime = match.SimTime() + ms;
    state.modelEffectType = effectType;
}

void Ball::ResetModelPower()
{
    state.modelPower = 0;
    state.modelSourcePlayer = kNobody;
    state.modelPowerEndTime = 0;
    state.modelEffectType = 0;
}

void Ball::TryResetModelPower(const MatchPlayer& player)
{
    if (state.modelSourcePlayer == player.GetPlayerIndex()) ResetModelPower();
}

void Ball::ExpireTouchRights()
{
    const uint64_t now = match.SimTime();
    if (state.touchLevel > 0 && state.touchLevelEndtime < now) SetBallTouchState(0, nullptr, 0);
    if (state.throughKeepTime != 0 && state.throughKeepTime < now) {
        state.throughKeepPlayer = kNobody;
        state.throughKeepTime = 0;
    }
    if (state.modelPower > 0 && state.modelPowerEndTime < now) ResetModelPower();
}

} // namespace drevan
