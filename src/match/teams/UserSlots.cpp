// How users control a team: each user has a slot, which moves from player to player with the ball.

#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

// Slots

void MatchTeam::AddUserControl(int32_t device, UserSlotColor color)
{
    // A slot without a player is used again before a new one is added, so positions in userSlots
    // stay valid for the queue.
    const auto isIdle = [](const UserControlSlot& slot) { return slot.ControlledPlayerIndex() == kNobody; };
    auto slot = std::ranges::find_if(userSlots, isIdle);
    if (slot == userSlots.end()) {
        userSlots.emplace_back(*this, device, color);
        slot = std::prev(userSlots.end());
    }
    // Two slots must not share a player, and a goalkeeper who has to save stays with the computer.
    // In both cases the user gets another player near the ball.
    const bool isActiveTaken = IsUserControlled(state.activePlayer) || &ActivePlayer() == SavingKeeper();
    slot->SwitchTo(isActiveTaken ? IndexOf(FreePlayerAtBall()) : state.activePlayer);
    // The queue stores positions in userSlots. Its front is the slot that SetActivePlayer moves
    // next.
    state.userSlotQueue.push_back(static_cast<int32_t>(slot - userSlots.begin()));
    state.hasUserControl = true;
    ClearFocus(); // the user gave these orders as a coach
}

void MatchTeam::ReleaseUserControl(bool removeSlots)
{
    state.hasUserControl = false;
    for (UserControlSlot& slot : userSlots)
        slot.Unbind();
    if (removeSlots) userSlots.clear();
    // The queue must not outlive the slots, because its entries are used as indices without a
    // check.
    state.userSlotQueue.clear();
}

bool MatchTeam::IsUserControlled(PlayerIndex player) const
{
    return std::ranges::find(userSlots, player, &UserControlSlot::ControlledPlayerIndex) != userSlots.end();
}

UserSlotColor MatchTeam::UserSlotOf(PlayerIndex player) const
{
    const auto slot = std::ranges::find(userSlots, player, &UserControlSlot::ControlledPlayerIndex);
    return slot == userSlots.end() ? UserSlotColor::Default : slot->SlotIndex();
}

MatchPlayer* MatchTeam::CurrentUserPlayer() const
{
    return userSlots.empty() ? nullptr : userSlots.front().ControlledPlayer();
}

MatchPlayer* MatchTeam::SwitchCandidate() const { return PlayerByIndex(state.switchCandidate); }

MatchPlayer* MatchTeam::FreePlayerAtBall() const
{
    return AiEvaluator::NearestTeammate(*this, match.ball.CurrentPos().Flat(), true, SavingKeeper());
}

/// Returns the goalkeeper, or null while he has the ball. Without the ball he makes saves, for which users have no
/// button.
const MatchPlayer* MatchTeam::SavingKeeper() const
{
    const MatchPlayer* keeper = Goalkeeper();
    if (!keeper) return nullptr;
    // In open play, BallOwner() is already the player who will get to the ball first.
    const bool hasBall = match.IsOpenPlay() ? keeper->HasBallInReach() : match.BallOwner() == keeper;
    return hasBall ? nullptr : keeper;
}

// Who gets which player

void MatchTeam::SetActivePlayer(MatchPlayer& player)
{
    SetShortPassTarget(nullptr);
    // If no user has the player yet, the slot at the front moves to him and then goes to the back,
    // so users take turns: with the queue 0, 1, slot 0 moves and the queue becomes 1, 0.
    if (!IsUserControlled(player.GetPlayerIndex()) && !state.userSlotQueue.empty()) {
        userSlots[state.userSlotQueue.front()].SwitchTo(player.GetPlayerIndex());
        RotateSlotQueue();
    }
    state.activePlayer = player.GetPlayerIndex();
}

void MatchTeam::RotateSlotQueue()
{
    // Needs a queue that is not empty, since begin() + 1 would otherwise lie past the end. Both
    // callers check this first.
    std::rotate(state.userSlotQueue.begin(), state.userSlotQueue.begin() + 1, state.userSlotQueue.end());
}

void MatchTeam::UpdateUserControl()
{
    const auto& queue = state.userSlotQueue;
    if (!match.IsBallInPlay() || queue.empty()) return;

    // A user who already controls the player on the ball goes to the end of the queue.
    const MatchPlayer* owner = match.BallOwner();
    const PlayerIndex first = userSlots[queue.front()].ControlledPlayerIndex();
    // Without this, the next change of active player would take the ball owner away from his user
    // while another user waits.
    if (queue.size() > 1 && owner && owner->GetPlayerIndex() == first) RotateSlotQueue();

    MatchPlayer& active = ActivePlayer();
    if (IsUserControlled(state.activePlayer)) return;
    // At a set piece the active player gets a user before the ball is in his reach. A goalkeeper
    // has to have it in reach first.
    const bool takesRestart = match.IsSetPieceRunning() && &active != Goalkeeper();
    if (active.HasBallInReach() || takesRestart) SetActivePlayer(active);
}

void MatchTeam::AssignIdleUserSlots()
{
    if (!match.IsBallInPlay()) return;
    for (UserControlSlot& slot : userSlots) {
        if (slot.ControlledPlayerIndex() != kNobody || !match.inputs.devices[slot.Device()].manualControl) continue;
        if (const MatchPlayer* player = FreePlayerAtBall()) slot.SwitchTo(player->GetPlayerIndex());
    }
}

void MatchTeam::PassUserControlAway(MatchPlayer& player)
{
    for (UserControlSlot& slot : userSlots) {
        if (slot.ControlledPlayerIndex() == player.GetPlayerIndex())
            slot.SwitchTo(IndexOf(AiEvaluator::NearestTeammate(*this, player.Position(), true, &player)));
    }
}

// The active player

void MatchTeam::UpdateActivePlayer()
{
    // Cleared on each update, so a candidate from an earlier one can't linger. SwitchUser fills it
    // in again for devices under manual control.
    state.switchCandidate = kNobody;
    for (UserControlSlot& slot : userSlots) {
        if (slot.ControlledPlayerIndex() == kNobody) continue;
        if (match.IsBallInPlay())
            SwitchUser(slot);
        else
            slot.SwitchTo(kNobody);
    }
    MatchPlayer& chaser = BallChaser();
    MatchPlayer& active = ActivePlayer();
    // The exchange has to come first: after a true passReceiver test, || would skip it and leave
    // the flag set for a later update.
    const bool isPassUnderWay = std::exchange(state.highBallFlag, false) || state.passReceiver != kNobody;
    if (&chaser == &active) return;
    if (!isPassUnderWay && !IsBetterPlaced(chaser, active)) return;
    chaser.GetAiController().OnActiveChanged();
    active.GetAiController().OnActiveChanged();
    // Users get control of their goalkeeper for a back pass. Saves are left to the computer.
    const bool isToSave = &chaser == Goalkeeper() && state.passReceiver == kNobody;
    // SetActivePlayer also brings a user along, whereas the other branch changes only the index.
    if (isPassUnderWay && !isToSave)
        SetActivePlayer(chaser);
    else
        state.activePlayer = chaser.GetPlayerIndex(); // users keep their players
}

void MatchTeam::SwitchUser(UserControlSlot& slot)
{
    constexpr int32_t kCooldown = 1000;
    InputState& device = match.inputs.devices[slot.Device()];
    const bool isPressed = device.IsNewlyPressed(e_ButtonFunction_Switch);
    // Relies on the caller having skipped slots without a player.
    const MatchPlayer& player = *slot.ControlledPlayer();

    // A press restarts the cooldown. HasOpponentPlayedLong waits until it is 0, so an automatic
    // switch can't closely follow another switch.
    state.switchCooldownMs = isPressed ? kCooldown : std::max(0, state.switchCooldownMs - GameDefines::kLogicFrameTime);
    if (device.manualControl) {
        state.switchCandidate = IndexOf(PickSwitchCandidate());
        // The request is kept in the state, because the early return below may put it off to a
        // later update.
        if (HasOpponentPlayedLong(player)) state.longPassSwitch = true;
    }

    // An opponent has intercepted the pass for which the user got control of the goalkeeper.
    const bool hasToSave =
        &player == SavingKeeper() && state.passReceiver == kNobody && match.LastTouchTeamIndex() == 1 - index;
    // This switch needs neither a press nor an expired cooldown.
    if (hasToSave && state.switchCandidate != kNobody) return slot.SwitchTo(state.switchCandidate);

    const bool isChaser = player.GetPlayerIndex() == BallChaser().GetPlayerIndex();
    const bool isPlacedWell =
        isChaser && player.GetPlayerIndex() == state.activePlayer && state.ballReachRatio >= SFix::kOne;
    if (!(state.longPassSwitch || isPressed) || isPlacedWell || player.HasSoleBallReach()) return;
    device.UseUp(e_ButtonFunction_Switch);
    // After a long pass, a user whose player is already the chaser keeps him. The request and the
    // press are used up even if nobody changes.
    if (state.switchCandidate != kNobody && !(state.longPassSwitch && isChaser)) slot.SwitchTo(state.switchCandidate);
    state.longPassSwitch = false;
    state.switchCooldownMs = kCooldown;
}

bool MatchTeam::HasOpponentPlayedLong(const MatchPlayer& userPlayer) const
{
    // 15 m in units of 1/10000 m, measured from the user's player to the passer, not along the
    // pass.
    constexpr int64_t kFar = 150000;
    const MatchPlayer* passer = match.PreviousBallOwner();
    const MatchPlayer* owner = match.BallOwner();
    if (!match.IsOpenPlay() || state.switchCooldownMs != 0 || !passer || !owner || passer == owner) return false;
    return &passer->GetTeam() == &owner->GetTeam() && &owner->GetTeam() != this &&
           IntVector3::Distance(userPlayer.Position(), passer->Position()) > kFar;
}

MatchPlayer* MatchTeam::PickSwitchCandidate() const
{
    const auto isFree = [this](const MatchPlayer& player) { return !IsUserControlled(player.GetPlayerIndex()); };
    MatchPlayer* candidate = nullptr;
    if (match.PossessingSide() == index && isFree(ActivePlayer()))
        candidate = &ActivePlayer();
    else if (match.PossessingSide() == index && isFree(BallChaser()))
        candidate = &BallChaser();
    else
        candidate = AiEvaluator::SwitchTargetDefender(*this, true);
    // Applies to all three choices, so neither the goalkeeper nor a player with a user is ever
    // offered.
    return candidate && isFree(*candidate) && candidate != Goalkeeper() ? candidate : nullptr;
}

bool MatchTeam::IsBetterPlaced(const MatchPlayer& chaser, const MatchPlayer& active) const
{
    // Added to both times so that small differences count little and the divisor isn't 0 for an
    // immediate arrival. Times of 100 and 300 give 600 / 800 = 0.75, which is enough for a change;
    // 300 and 400 give 0.89, which is not.
    constexpr int32_t kReaction = 500;
    const auto arrival = [](const MatchPlayer& player) { return static_cast<int32_t>(player.ArrivalTime()); };
    const auto hasUser = [this](const MatchPlayer& player) { return IsUserControlled(player.GetPlayerIndex()); };
    const auto isControllingBall = [&] {
        return match.LastToucher() == &active && active.LastTouchAction() == PlayerAction::BallControl &&
               IntVector3::Distance(active.Position(), match.ball.CurrentPos()) < 20000;
    };

    SFix ratio = SFix(arrival(chaser) + kReaction) / SFix(arrival(active) + kReaction);
    // The first case that holds wins, so a chaser with the ball in reach gets the bonus even if
    // the active player has it in reach too.
    if (chaser.HasBallInReach())
        ratio /= 2;
    else if (active.HasBallInReach())
        ratio *= 2.4_fix;
    else if (isControllingBall())
        ratio *= 1.6_fix;
    // Users' players are favoured on either side: 0.89 falls to 0.71 if the chaser has a user, and
    // 0.75 rises to 0.94 if the active player has one.
    if (hasUser(chaser)) ratio *= 0.8_fix;
    if (hasUser(active)) ratio /= 0.8_fix;
    // An active player who beats the opponents by more than 100 is rarely replaced: the ratio must
    // then be below about 0.47 instead of 0.8, unless the ball was last touched by accident.
    if (arrival(active) < Opponent().state.bestArrivalTime - 100 && !hasUser(chaser))
        ratio = (ratio + 0.2_fix) * 1.2_fix;
    if (match.LastTouchTeam().State().lastTouchKind == TouchIntent::Accidental) ratio -= 0.1_fix;
    // The limit lies below 1 so that the role doesn't flip back and forth between two players who
    // are about equally close.
    return ratio < 0.8_fix;
}

} // namespace drevan
