/*
 * Carries one player through a match: setting him up, passing control between a user and the ai,
 * clearing his state and taking him off. Init attaches the ai and sets the slots that later calls
 * rely on. The controller is looked up from the user slot on each call, so changing that slot
 * switches who steers him. A sending-off runs through LeavePitch and, for a goalkeeper, goes on to
 * choose a successor.
 */
#include "match/players/MatchPlayer.h"

#include "match/Match.h"
#include "math/FixMath.h"

namespace drevan {

MatchPlayer::MatchPlayer(MatchTeam& team, PlayerIndex index, PlayerData& data)
    : MatchPlayerBase(team.GetMatch(), index, data), team(team), body(match, *this), ai(match), effects(*this)
{
}

void MatchPlayer::Init()
{
    state.isActive = true;
    // Set before the formation entry is read below, which goes by the home slot. The remainder
    // keeps the slot below kPlayerNum whatever the index.
    state.homeSlot = state.formationSlot = index % GameDefines::kPlayerNum;
    ai.Attach(*this);
    const FormationEntry& slot = GetFormationEntry();
    // A rough position around the centre spot, until the first restart places him
    const IntVector3 place = IntVector3::FromSVector3(slot.position).Flat() * 25 * team.AttackSide();
    body.PlaceAt(place, {});
    data.SetFormationRole(slot.roleId);
    data.ActiveAddFormationValue(slot);
    BuildAbilities();
    data.SetActiveMatchTimeStamp(match.ShownClock());
}

ControllerBase& MatchPlayer::Controller()
{
    if (state.userSlot >= 0) return team.UserSlots()[state.userSlot].Controller();
    return ai;
}

void MatchPlayer::SetUserController(int32_t slot)
{
    // Stored first, so that Controller() below already yields the new one. A negative slot gives
    // control back to the ai, which is still attached from Init.
    state.userSlot = slot;
    Controller().Reset();
    if (slot < 0) return;
    Controller().Attach(*this);
    // A user who takes over a defender is still pressing buttons to win the ball, not to pass it.
    if (!team.IsAttacking() && !(match.IsBallInPlay() && match.IsSetPieceRunning()))
        state.userPassLockUntil = match.SimTime() + 300;
}

int32_t MatchPlayer::TeamIndex() const { return team.TeamIndex(); }

const FormationEntry& MatchPlayer::GetFormationEntry() const { return team.FormationSlot(state.homeSlot); }

const FormationEntry& MatchPlayer::OwnFormationEntry() const { return team.FormationSlot(state.formationSlot); }

void MatchPlayer::ResetSituation(IntVector3 pointToFace)
{
    MatchPlayerBase::ResetSituation(pointToFace);
    if (UserSlotControlled()) ai.Reset();

    state.formationSlot = state.homeSlot;
    state.markTargetIndex = kNobody;
    state.pitchArea = 0;
    state.rangeState = {};
    state.lastContest = {};
    state.receiveFactorBase = -1;

    constexpr uint32_t kFarMs = 1000;
    SetReachTimes(kFarMs);
    state.previousBallReachTime = kFarMs;
    state.hasBallInReach = state.isFasterThanOpponents = state.hasSoleBallReach = false;
    state.possessionTime = state.reachLock = 0;
    state.ballContactFlag = state.isPassTarget = false;
    state.ballPerceptionOffset = {};
    state.reactionDelay = 0;

    state.staminaRecoveryTime = 0;
    state.staminaRecoveryAmount = 0;
    state.effectsTickCountdown = 3;
    state.skillEventRecords.clear();
    ClearModelPower();
    for (PlayerSkill& skill : skills)
        skill.ResetSituation();
    for (PlayerTechnique& technique : techniques)
        technique.ResetSituation();
    effects.ResetSituation();
}

void MatchPlayer::ResetForRecording()
{
    data.Reset();
    data.FatigueFactorInv = data.FatigueFactorInvMax;
    state.touchLevel = 0;
    state.touchLevelUntil = 0;
    ClearModelPower();
    for (PlayerSkill& skill : skills)
        skill.ResetForRecording();
    for (PlayerTechnique& technique : techniques)
        technique.ResetForRecording();
    effects.ResetForRecording();
}

// A red card alone isn't enough; he counts as sent off only once the send-off time is reached.
bool MatchPlayer::IsSentOff() const { return data.RedCards > 0 && match.SimTime() >= state.sendOffTime; }

/// Scripts can set injury state 2. In the match itself, even badly injured players stay in state 1 and play on.
bool MatchPlayer::MustBeReplaced() const { return data.InjuryState == 2 && match.SimTime() >= state.injuryLeaveTime; }

void MatchPlayer::SendOff()
{
    FixMath::RandomRangeInt(0, 3); // unused, but all later draws depend on it
    // Read before the steps below change his state. The goal is handed over after he has left, so
    // that he isn't chosen himself.
    const bool wasKeeper = IsGoalkeeper();
    LeavePitch();
    data.SendOffPlayer();
    if (wasKeeper) HandOverGoal();
}

/// Puts the strongest remaining player in goal, and swaps the two in the squad list.
void MatchPlayer::HandOverGoal()
{
    MatchPlayer* keeper = nullptr;
    // On equal power the first in the list is chosen, and without an active teammate nothing is
    // swapped.
    for (MatchPlayer* mate : team.Players())
        if (mate->IsActive() && (!keeper || mate->data.Power > keeper->data.Power)) keeper = mate;
    if (!keeper) return;
    std::swap(state.homeSlot, keeper->state.homeSlot);
    // The successor takes over the goalkeeper's slot at once, without waiting for ResetSituation
    // to copy it.
    keeper->state.formationSlot = keeper->state.homeSlot;

    const int32_t gone = data.DatabaseID, successor = keeper->data.DatabaseID;
    // In lockstep the swap is only requested by a script call; otherwise the squad list changes
    // right here.
    if (match.IsLockstep())
        match.outbox.Send(ScriptCall{"SwitchTeamPlayerRequest", {gone, successor}, 2});
    else
        team.GetTeamData().SwapPlayers(gone, successor);
}

void MatchPlayer::LeavePitch()
{
    MatchPlayerBase::LeavePitch();
    // Otherwise the match would keep a forced ball owner who is off the pitch.
    if (match.ForcedBallOwner() == this) match.SetForcedBallOwner(nullptr);
    team.OnPlayerLeft(*this);
    data.CalculatePlayerMinutes(match.ShownClock());
    state.skillEventRecords.clear();
}

} // namespace drevan
