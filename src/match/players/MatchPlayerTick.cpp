// What a footballer does in a tick.

#include "data/MatchData.h"
#include "data/PitchAreaMgr.h"
#include "match/ai/Space.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

// Advances one active player by a tick, and does nothing for an inactive one. Timers and the
// computer's input device are settled before the controller decides, and the body moves only after
// that. Stamina is then charged for the distance really covered, and a player who is sent off or
// must be replaced is dealt with after his move. Rights such as the touch level expire last, so
// they still hold during the tick's decisions.
void MatchPlayer::Tick()
{
    if (!state.isActive) return;
    const uint64_t now = match.SimTime();
    // Pays out only in the tick whose time equals the queued one, so the stored time needn't be
    // cleared afterwards.
    if (state.staminaRecoveryTime != 0 && state.staminaRecoveryTime == now) RecoverQueuedStamina();
    CountDownReactions();
    if (!UserSlotControlled()) ai.SetDevice(DeviceForAi());
    Controller().Tick();
    if (match.IsBallInPlay()) {
        if (now % 1000 == 0) ExtendTrail();
        UpdatePossessionTime();
        // The index spreads this work over different ticks: player 3 is updated when the time ends
        // in 70, player 4 when it ends in 60.
        if ((now + index * 10) % 100 == 0) UpdateRangeState();
    }
    if (match.IsOpenPlay()) TickAbilities();
    EndSpecialRoles();

    const IntVector3 before = Position();
    body.Process();
    state.pitchArea = PitchAreaMgr::GetAreaId(Position());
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
    const SFix before = Stamina() / MaxStamina();
    ChangeStamina(SFix::FromRatio(SFix::ToInt(state.staminaRecoveryAmount), 100));
    match.outbox.Send(StrategyEvent{StrategyEventKind::ResumeFatigue, index, before, Stamina() / MaxStamina()});
}

// Amounts queued within 30 ms are paid out together: 10 at 1000 ms and 5 at 1020 ms give 15 at
// 1030 ms. The first call after that time starts again from 0.
void MatchPlayer::QueueStaminaRecovery(SFix amount)
{
    if (state.staminaRecoveryTime < match.SimTime()) {
        state.staminaRecoveryAmount = 0;
        state.staminaRecoveryTime = match.SimTime() + 30;
    }
    state.staminaRecoveryAmount += amount;
}

void MatchPlayer::CountDownReactions()
{
    state.reachLock = std::max(state.reachLock - GameDefines::kLogicFrameTime, 0);
    state.reactionDelay -= GameDefines::kLogicFrameTime;
    // The team's ball partner loses his perception error at once, without waiting for the delay to
    // run out.
    if (state.reactionDelay < 1 || team.BallPartner(nullptr) == this) {
        state.reactionDelay = 0;
        state.ballPerceptionOffset = {};
    }
}

/// Returns the device whose user gives orders to this player while the computer plays him, or -1 if there is none.
int32_t MatchPlayer::DeviceForAi() const
{
    constexpr int32_t kNone = -1, kLocal = 0, kRecorder = 1;
    if (&team.ActivePlayer() != this || IsGoalkeeper()) return kNone;
    // In lockstep each team has its own device, 1 for team 0 and 2 for team 1.
    if (match.IsLockstep()) return team.HasUserControl() ? kNone : team.TeamIndex() + 1;
    if (team.UserSlots().empty()) return kNone;
    // A recording keeps playing while slow motion waits for the user.
    const RecorderState recorder = match.inputs.recorder;
    return recorder == RecorderState::Playing || recorder == RecorderState::Paused ? kRecorder : kLocal;
}

void MatchPlayer::ExtendTrail()
{
    if (state.trail.IsFull()) state.trail.erase(state.trail.begin());
    state.trail.push_back(Position());
}

// Time without the ball in reach adds nothing, but a gap of up to 500 ms doesn't reset the sum
// either.
void MatchPlayer::UpdatePossessionTime()
{
    constexpr uint64_t kGraceMs = 500;
    if (state.hasBallInReach) {
        state.possessionTime += GameDefines::kLogicFrameTime;
        state.lastInReachTime = match.SimTime();
    } else if (state.lastInReachTime + kGraceMs < match.SimTime()) {
        state.possessionTime = 0;
    }
}

void MatchPlayer::UpdateRangeState()
{
    const PerceptionFrame frame = match.PerceptionFrameAt(10);
    const IntVector3 position = Position();
    const int64_t goal = team.AttackSide();
    const auto space = [&](IntVector3 velocity, SFix seconds) {
        return AiEvaluator::OpponentPressureAt(match, frame, TeamIndex(), position + velocity * seconds, 5, seconds,
                                               true);
    };
    state.rangeState.spaceAhead = space({goal * GameDefines::kSprintVelocityL, 0, 0}, 0.5_fix);
    state.rangeState.spaceHere = space(Velocity(), 0.1_fix);

    // Measured from 6 m in front of the goal line. From far away, the distance to the side counts less.
    const int64_t half = GameDefines::pitchHalfWL;
    // At 16 m from the goal line the sideways offset counts in full; at 32 m farness is 1 and
    // halves it.
    const SFix farness = FixMath::InverseLerpToSFix(std::abs(goal * half - position.x), 160000, 320000);
    const IntVector3 place{position.x, SFix::ToLong(position.y / (1 + farness)), position.z};
    const SFix distance = IntVector3::Distance({goal * (half - 60000), 0, 0}, place);
    // Ranges from 1 at the reference point to 0 at a full pitch length. Three quarters of that
    // length give 0.25 to the power of 1.5, which is 0.125.
    state.rangeState.goalCloseness = SFix::Pow(1 - SFix::Clamp(distance / (2 * half), 0, 1), 1.5_fix);
}

void MatchPlayer::TickAbilities()
{
    for (PlayerSkill& skill : skills)
        skill.Tick();
    for (PlayerTechnique& technique : techniques)
        technique.Tick();
    // Skills and techniques tick in each call, effects only in every third.
    if (--state.effectsTickCountdown > 0) return;
    state.effectsTickCountdown = 3;
    effects.Tick();
}

/// Ends attacking runs once the team no longer attacks, and orders to win the ball once it does.
void MatchPlayer::EndSpecialRoles()
{
    // Taking the minimum cuts a running order short, but never extends one that has already ended.
    const auto end = [now = match.SimTime()](uint64_t& until) { until = std::min(until, now); };
    if (team.IsAttacking()) {
        end(state.targetRoleUntil);
    } else {
        end(state.crossRunUntil);
        end(state.headerRunUntil);
    }
}

// Lies between 0.5 and 1.5, and falls as the stamina attribute rises: 0.7 gives 0.5 + 0.5 = 1.
SFix MatchPlayer::StaminaDrainFactor() const
{
    return SFix::Clamp(1.2_fix - data.GetStat(PlayerStat::PhyStamina, false), 0, 1) + 0.5_fix;
}

// Returns recovery minus drain, so a negative result tires the player. The biases divide the
// drain, so a larger one makes running cheaper.
SFix MatchPlayer::StaminaChange(int64_t distance) const
{
    SFix bias = GameDefines::FatigueTimeBias;
    if (CurrentGait() == Gait::Sprint) bias *= GameDefines::FatigueSprintBias;
    if (state.hasBallInReach) bias *= GameDefines::FatigueHasPossessionBias;
    const SFix fixed = distance * GameDefines::FatigueFV[0], ofMaximum = distance * GameDefines::FatigueFP[0];
    SFix drain = (fixed + ofMaximum * MaxStamina()) / bias * StaminaDrainFactor() / 10000;

    SFix recovery = MaxStamina() * GameDefines::FatigueRecovery / 10000;
    const SFix share = Stamina() / MaxStamina();
    // The faster recovery applies only between the two limits; at or below the lower one it is
    // back to normal.
    const bool isWeary = share < 0.3_fix && share > GameDefines::FatigueBias[2].stamina;
    if (isWeary) recovery *= 1.6_fix;

    drain *= data.GetStat(PlayerStat::SpecialRageExpend, false);
    // This attribute is added after the scaling, so SpecialRageExpend doesn't multiply it, and it
    // applies even when the player stands still.
    return recovery - (drain + data.GetStat(PlayerStat::SpecialRageChange, false));
}

void MatchPlayer::ExpireRights()
{
    const uint64_t now = match.SimTime();
    // The comparison is strict, so a right is still valid at its exact end time.
    if (state.touchLevel >= 1 && now > state.touchLevelUntil) state.touchLevel = 0;
    if (now > state.pierceUntil) state.pierceUntil = 0;
    if (state.modelPower > 0 && now > state.modelPowerUntil) ClearModelPower();
}

} // namespace drevan
