/*
 * Implements what all persons on the pitch share: deciding, starting afresh in a new situation,
 * speed, stamina and the recency of touches. The subclass supplies the body and the controller.
 * Both top speeds go through the virtual SpeedFactor(), which in turn reads the virtual GetStat(),
 * so overriding either one changes them together.
 */
#include "match/players/MatchPlayerBase.h"

#include "animation/AnimationDatabase.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

MatchPlayerBase::MatchPlayerBase(Match& match, PlayerIndex index, PlayerData& data)
    : match(match), index(index), data(data)
{
}

void MatchPlayerBase::Think(ActionCandidateList& list)
{
    const auto& drill = match.inputs.drill;
    // A drill goes first if there is one; the controller only thinks when the drill returns false.
    if (!drill || !drill(*this, list)) Controller().Think(list);
}

void MatchPlayerBase::ResetSituation(IntVector3 pointToFace)
{
    state.trail.clear();
    state.lastTouchTime = state.lastControlTime = 0;
    state.lastTouchIntent = TouchIntent::None;
    state.teamAiTarget = {};
    state.crossRunUntil = state.headerRunUntil = state.targetRoleUntil = 0;
    state.userPassLockUntil = 0;
    if (state.isActive) Body().FaceTowards(pointToFace);
    Controller().Reset();
}

SFix MatchPlayerBase::GaitSpeed() const { return AnimationDatabase::GaitVelocity(CurrentGait()); }
int64_t MatchPlayerBase::GaitBucketSpeed() const { return AnimationDatabase::GaitSpeedKey(CurrentGait()); }

SFix MatchPlayerBase::SpeedFactor() const
{
    // A velocity of 0.4 or less gives 0.8, 0.9 gives 1.05, and 1.4 or more gives 1.3.
    return 0.8_fix + SFix::Clamp(GetStat(PlayerStat::PhyVelocity) - 0.4_fix, 0, 1) * 0.5_fix;
}

SFix MatchPlayerBase::TopSpeed() const { return SpeedFactor() * GameDefines::kSprintVelocity; }
int64_t MatchPlayerBase::TopSpeedInt() const { return SFix::ToLong(SpeedFactor() * GameDefines::kSprintVelocityL); }

SFix MatchPlayerBase::GetStat(PlayerStat stat, SFix, bool) const { return data.GetStat(stat, false); }

SFix MatchPlayerBase::ChangeStamina(SFix delta)
{
    const SFix before = Stamina();
    // Stamina never drops to 0 here. The limits are why the real change is returned: 0.05 with a
    // delta of -0.1 ends at 0.01 and returns -0.04.
    data.FatigueFactorInv = SFix::Clamp(before + delta, 0.01_fix, MaxStamina());
    return Stamina() - before;
}

SFix MatchPlayerBase::TouchRecency(int32_t windowMs, bool useControlTime, uint64_t at) const
{
    if (windowMs < 1) return 0;
    if (at == 0) at = match.SimTime();
    // The time must not lie before the touch, as the unsigned difference would wrap. A touch 500
    // ms ago gives 0.75 in a window of 2000 ms.
    const uint64_t since = at - (useControlTime ? state.lastControlTime : state.lastTouchTime);
    return 1 - SFix::Clamp(SFix(since) / windowMs, 0, 1);
}

int64_t MatchPlayerBase::TouchRecencyInt(int32_t windowMs, uint64_t at) const
{
    if (windowMs < 1) return 0;
    // The same fall in integers, from 10000 to 0: 500 ms of 2000 give 7500. Here a time of 0
    // doesn't stand for now.
    return 10000 - FixMath::ClampULong((at - state.lastTouchTime) * 10000 / windowMs, 0, 10000);
}

bool MatchPlayerBase::IsCrossRunning() const { return match.SimTime() < state.crossRunUntil; }

} // namespace drevan
