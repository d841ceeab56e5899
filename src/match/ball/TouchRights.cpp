// Who may touch the ball.

#include "match/Match.h"

namespace drevan {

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
