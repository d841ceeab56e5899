// What a footballer does in a tick.

#include "data/MatchData.h"
#include "data/PitchAreaMgr.h"
#include "match/ai/Space.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

void MatchPlayer::Tick()
{
    if (!state.IsActive) return;
    const uint64_t now = match.SimTime();
    if (state.StaminaRecoveryTime != 0 && state.StaminaRecoveryTime == now) RecoverQueuedStamina();
    CountDownReactions();
    if (!UserSlotControlled()) ai.SetDevice(DeviceForAi());
    Controller().Tick();
    if (match.IsBallInPlay()) {
        if (now % 1000 == 0) LeaveTrail();
        UpdatePossessionTime();
        if ((now + index * 10) % 100 == 0) UpdateRangeState();
    }
    if (match.IsOpenPlay()) TickAbilities();
    EndSpecialRoles();

    const IntVector3 before = Position();
    body.Process();
    state.PitchArea = PitchAreaMgr::GetAreaId(Position());
    if (match.IsOpenPlay() && !IsGoalkeeper()) ChangeStamina(StaminaChange(IntVector3::Distance(Position(), before)));

    if (IsSentOff()) SendOff();
    if (MustBeReplaced()) {
        team.RequestPause(true);
        LeavePitch();
    }
    ExpireRights();
}

void MatchPlayer::RecoverQueuedStamina()
{
    const SFix before = Stamina();
    ChangeStamina(SFix::FromRatio(SFix::ToInt(state.StaminaRecoveryAmount), 100));
    match.outbox.Send(StrategyEvent{StrategyEventKind::ResumeFatigue, index, before, Stamina()});
}

void MatchPlayer::QueueStaminaRecovery(SFix amount)
{
    if (state.StaminaRecoveryTime < match.SimTime()) {
        state.StaminaRecoveryAmount = 0;
        state.StaminaRecoveryTime = match.SimTime() + 30;
    }
    state.StaminaRecoveryAmount += amount;
}

void MatchPlayer::CountDownReactions()
{
    state.ReachLock = std::max(state.ReachLock - GameDefines::kLogicFrameTime, 0);
    state.ReactionDelay -= GameDefines::kLogicFrameTime;
    if (state.ReactionDelay < 1 || team.BallPartner(nullptr) == this) {
        state.ReactionDelay = 0;
        state.BallPerceptionOffset = {};
    }
}

/// The device whose user helps the computer to play his side: he gives orders to the active player.
int32_t MatchPlayer::DeviceForAi() const
{
    constexpr int32_t kNone = -1, kLocal = 0, kRecorder = 1;
    if (&team.ActivePlayer() != this || IsGoalkeeper()) return kNone;
    if (match.IsLockstep()) return team.HasUserControl() ? kNone : team.TeamIndex() + 1;
    if (team.UserSlots().empty()) return kNone;
    // A record plays on while slow motion waits for the user.
    const RecorderState recorder = match.inputs.recorder;
    return recorder == RecorderState::Playing || recorder == RecorderState::Paused ? kRecorder : kLocal;
}

void MatchPlayer::LeaveTrail()
{
    if (state.Trail.IsFull()) state.Trail.erase(state.Trail.begin());
    state.Trail.push_back(Position());
}

void MatchPlayer::UpdatePossessionTime()
{
    constexpr uint64_t kGraceMs = 500;
    if (state.HasBallInReach) {
        state.PossessionTime += GameDefines::kLogicFrameTime;
        state.LastInReachTime = match.SimTime();
    } else if (state.LastInReachTime + kGraceMs < match.SimTime()) {
        state.PossessionTime = 0;
    }
}

void MatchPlayer::UpdateRangeState()
{
    const PerceptionFrame frame = match.PerceptionFrameAt(10);
    const IntVector3 position = Position();
    const int64_t goal = team.AttackSide();
    const auto freedom = [&](IntVector3 way, SFix seconds) {
        return AiEvaluator::OpponentPressureAt(match, frame, TeamIndex(), position + way * seconds, 5, seconds, true);
    };
    state.RangeState.PressureAhead = freedom({goal * GameDefines::kSprintVelocityL, 0, 0}, 0.5_fix);
    state.RangeState.PressureHere = freedom(Velocity(), 0.1_fix);

    // Seen from 6 m before the goal line. From afar it matters less how far aside he is.
    const int64_t half = GameDefines::pitchHalfWL;
    const SFix farness = FixMath::InverseLerpToSFix(std::abs(goal * half - position.x), 160000, 320000);
    const IntVector3 place{position.x, SFix::ToLong(position.y / (1 + farness)), position.z};
    const SFix distance = IntVector3::Distance({goal * (half - 60000), 0, 0}, place);
    state.RangeState.GoalCloseness = SFix::Pow(1 - SFix::Clamp(distance / (2 * half), 0, 1), 1.5_fix);
}

void MatchPlayer::TickAbilities()
{
    for (PlayerSkill& skill : skills)
        skill.Tick();
    for (PlayerTechnique& technique : techniques)
        technique.Tick();
    if (--state.EffectsTickCountdown > 0) return;
    state.EffectsTickCountdown = 3;
    effects.Tick();
}

/// Runs to meet a cross end with the attack, roles in defence with the ball.
void MatchPlayer::EndSpecialRoles()
{
    const auto end = [now = match.SimTime()](uint64_t& until) { until = std::min(until, now); };
    if (team.IsAttacking()) {
        end(state.TargetRoleUntil);
    } else {
        end(state.CrossRunUntil);
        end(state.HeaderRunUntil);
    }
}

SFix MatchPlayer::StaminaDrainFactor() const
{
    return SFix::Clamp(1.2_fix - data.GetStat(PlayerStat::PhyStamina, false), 0, 1) + 0.5_fix;
}

SFix MatchPlayer::StaminaChange(int64_t distance) const
{
    SFix bias = GameDefines::FatigueTimeBias;
    if (CurrentGait() == Gait::Sprint) bias *= GameDefines::FatigueSprintBias;
    if (state.HasBallInReach) bias *= GameDefines::FatigueHasPossessionBias;
    const SFix fixed = distance * GameDefines::FatigueFV[0], ofMaximum = distance * GameDefines::FatigueFP[0];
    SFix drain = (fixed + ofMaximum * MaxStamina()) / bias * StaminaDrainFactor() / 10000;

    SFix recovery = MaxStamina() * GameDefines::FatigueRecovery / 10000;
    const SFix share = Stamina() / MaxStamina();
    const bool isWeary = share < 0.3_fix && share > GameDefines::FatigueBias[2].stamina;
    if (isWeary) recovery *= 1.6_fix;

    drain *= data.GetStat(PlayerStat::SpecialRageExpend, false);
    return recovery - (drain + data.GetStat(PlayerStat::SpecialRageChange, false));
}

void MatchPlayer::ExpireRights()
{
    const uint64_t now = match.SimTime();
    if (state.TouchLevel >= 1 && now > state.TouchLevelUntil) state.TouchLevel = 0;
    if (now > state.PierceUntil) state.PierceUntil = 0;
    if (state.ModelPower > 0 && now > state.ModelPowerUntil) ClearModelPower();
}

} // namespace drevan
