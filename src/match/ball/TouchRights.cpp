// Who may touch the ball.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

namespace {

constexpr int32_t kPierceMs = 500; // for which a ball that has gone through somebody is the kicker's

} // namespace

bool Ball::CanTouchBall(MatchPlayer& player, bool withModelPower)
{
    const MatchPlayer* keeper = match.PlayerByIndex(state.ThroughKeepPlayer);
    if (keeper && match.SimTime() < state.ThroughKeepTime && keeper->TeamIndex() != player.TeamIndex() &&
        !player.IsGoalkeeper())
        return false;
    if (state.TouchLevel > 0) {
        MatchPlayer* giver = match.PlayerByIndex(state.SetTouchLevelPlayer);
        int32_t level = player.ResolveTouchLevel(state.TouchLevel, giver);
        const bool isTeammate = giver && giver->TeamIndex() == player.TeamIndex();
        if (&player != giver && (isTeammate || player.IsGoalkeeper())) ++level;
        if (level < state.TouchLevel) return false;
    }
    return ResolveQueuedSkills(player) && (!withModelPower || ResolveModelPower(player));
}

/// What abilities have put on it hits the first opponent; who is weak then can't keep it from going through.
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

/// The power of a tactic routine does the same.
bool Ball::ResolveModelPower(MatchPlayer& player)
{
    constexpr int32_t kPiercesFurther = 2;
    MatchPlayer* source = match.PlayerByIndex(state.ModelSourcePlayer);
    if (state.ModelPower == 0 || player.IsGoalkeeper() || !source || !source->IsActive() ||
        source->TeamIndex() == player.TeamIndex())
        return true;
    const bool isPierced = SkillUtil::ApplyStunDamage(*source, state.ModelPower, player);
    source->ClearModelPower();
    if (isPierced) {
        SetSpecialTouchLevel(*source, kPierceMs);
        if (state.ModelEffectType == kPiercesFurther) source->SetPierceUntil(kPierceMs);
    }
    ResetModelPower();
    return !isPierced;
}

void Ball::SetBallTouchState(int16_t level, const MatchPlayer* player, int32_t ms)
{
    state.TouchLevel = level;
    state.SetTouchLevelPlayer = player ? player->GetPlayerIndex() : kNobody;
    state.TouchLevelEndtime = match.SimTime() + ms;
}

void Ball::SetSpecialTouchLevel(const MatchPlayer& player, int32_t ms)
{
    state.ThroughKeepPlayer = player.GetPlayerIndex();
    state.ThroughKeepTime = match.SimTime() + ms;
}

void Ball::AddModelPower(const MatchPlayer& player, SFix power, int16_t effectType, int32_t ms)
{
    state.ModelPower = power;
    state.ModelSourcePlayer = player.GetPlayerIndex();
    state.ModelPowerEndTime = match.SimTime() + ms;
    state.ModelEffectType = effectType;
}

void Ball::ResetModelPower()
{
    state.ModelPower = 0;
    state.ModelSourcePlayer = kNobody;
    state.ModelPowerEndTime = 0;
    state.ModelEffectType = 0;
}

void Ball::TryResetModelPower(const MatchPlayer& player)
{
    if (state.ModelSourcePlayer == player.GetPlayerIndex()) ResetModelPower();
}

void Ball::ExpireTouchRights()
{
    const uint64_t now = match.SimTime();
    if (state.TouchLevel > 0 && state.TouchLevelEndtime < now) SetBallTouchState(0, nullptr, 0);
    if (state.ThroughKeepTime != 0 && state.ThroughKeepTime < now) {
        state.ThroughKeepPlayer = kNobody;
        state.ThroughKeepTime = 0;
    }
    if (state.ModelPower > 0 && state.ModelPowerEndTime < now) ResetModelPower();
}

} // namespace drevan
