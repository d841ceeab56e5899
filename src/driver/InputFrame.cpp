#include "driver/InputFrame.h"

#include "data/GameplayUtil.h"
#include "data/StoryMatchDefine.h"
#include "match/Match.h"

namespace drevan {

namespace {

// The bits of the flags in match messages; the lowest ones are the buttons.
constexpr uint32_t kButtons = (1u << e_ButtonFunction_Size) - 1;
constexpr uint32_t kHasDirection = 1u << 23;
constexpr int kDirectionShift = 24;
constexpr uint32_t kSwipeUp = 1u << 29;
constexpr uint32_t kSwipeDown = 1u << 30;

void UpdateButtons(InputState& state, uint32_t buttons)
{
    constexpr int32_t kStepMs = InputFrame::kMs;
    state.previousButtons = std::exchange(state.buttons, buttons);
    state.previousHoldMs = state.holdMs;
    state.doubleTaps = 0;
    for (int32_t i = 0; i < e_ButtonFunction_Size; ++i) {
        const auto button = static_cast<ButtonFunction>(i);
        if (!state.Pressed(button)) {
            state.holdMs[i] = 0;
            continue;
        }
        state.holdMs[i] = state.WasPressed(button) ? state.holdMs[i] + kStepMs : kStepMs;
        // For a held button the last press is one step ago, which is too short for a double tap.
        const uint64_t since = state.deviceClock - state.lastPressClock[i];
        if (state.lastPressClock[i] != 0 && since > 40 && since <= 250) state.doubleTaps |= 1u << i;
        state.lastPressClock[i] = state.deviceClock;
    }
    state.deviceClock += kStepMs;
}

/// Decides whether the user or the computer plays: the user, as long as they press buttons or have asked to play.
void CheckIdle(InputState& state, const Match& match, bool autoMode)
{
    const auto setManual = [&] {
        state.idleTimer = InputState::kIdleSteps;
        state.manualControl = state.manualRequest = true;
    };
    constexpr uint32_t kActions = kButtons & ~0xFu; // all buttons but the four directions
    // In a tutorial the user gets the side back as soon as they move the stick.
    const bool isTutorial = match.inputs.recorderLeads && match.inputs.recorder == RecorderState::None;
    const bool hasMovedStick = isTutorial && state.direction != IntVector3();
    if (state.manualRequest != state.manualControl) {
        if (state.manualRequest) return setManual();
        state.idleTimer = 0;
    } else if (hasMovedStick || (state.manualControl && state.buttons & kActions)) {
        return setManual();
    }

    if (MustUserPlay(match)) return setManual();
    if ((!match.IsBallInPlay() || match.inputs.waitsForUser) && state.manualControl) {
        state.idleTimer = InputState::kIdleSteps;
        return;
    }
    if (state.idleTimer > 0 && (!state.manualControl || --state.idleTimer > 0)) return;
    if (autoMode || match.inputs.coachMode) state.manualControl = state.manualRequest = false;
}

bool SteersTaker(const Match& match, int32_t device)
{
    const MatchPlayer* taker = match.PlayerByIndex(match.referee.State().taker);
    if (!match.IsSetPieceRunning() || !taker || !taker->UserSlotControlled()) return false;
    const auto& slots = taker->GetTeam().UserSlots();
    return std::ranges::any_of(slots, [&](const UserControlSlot& slot) {
        return slot.ControlledPlayer() == taker && slot.Device() == device;
    });
}

} // namespace

bool MustUserPlay(const Match& match)
{
    if (match.inputs.recorderLeads && !match.inputs.coachMode) return true;
    if (!match.constants.story) return false;
    const std::vector<int32_t>& minutes = match.constants.story->CoachOff;
    const int32_t now = match.ShownMinute();
    return minutes.size() == 2 && minutes[1] > 0 && minutes[0] <= now && now <= minutes[1];
}

bool InputFrame::HasSameButtons(const InputFrame& other) const
{
    InputFrame turned = *this;
    turned.direction = other.direction;
    return turned == other;
}

uint32_t InputFrame::ToFlags() const
{
    uint32_t flags = buttons & kButtons;
    if (direction != IntVector3())
        flags |= kHasDirection | GameplayUtil::QuantizeDirectionIndex(direction) << kDirectionShift;
    if (swipe == SwipeDirection::Up) flags |= kSwipeUp;
    if (swipe == SwipeDirection::Down) flags |= kSwipeDown;
    return flags;
}

InputFrame InputFrame::FromFlags(uint32_t flags)
{
    InputFrame frame = {.buttons = flags & kButtons};
    if (flags & kHasDirection)
        frame.direction = GameplayUtil::QuantizedDirection(flags >> kDirectionShift & 0xF).Flat();
    if (flags & kSwipeDown) frame.swipe = SwipeDirection::Down;
    if (flags & kSwipeUp) frame.swipe = SwipeDirection::Up;
    return frame;
}

void StepDevice(Match& match, int32_t side, int32_t device, const InputFrame& frame, bool autoMode)
{
    using Request = InputFrame::Request;
    InputState& state = match.inputs.devices[device];
    state.direction = frame.direction;
    state.swipe = frame.swipe;
    if (frame.request == Request::Timeout)
        match.TeamAt(side).GrantTimeout();
    else if (frame.request != Request::None)
        state.manualRequest = frame.request == Request::UserPlays;
    // A user whose player takes a set piece may leave it to the computer.
    if (frame.request == Request::ComputerPlays && SteersTaker(match, device)) match.SetAllowChangeControl(true);
    UpdateButtons(state, frame.buttons);
    CheckIdle(state, match, autoMode);
    // If the user doesn't take a set piece in time, the computer plays the side until it has been taken.
    if (match.referee.IsOverdue(side) && !MustUserPlay(match)) {
        state.manualControl = false;
        match.SetAllowChangeControl(true);
    }

    if (!match.AllowChangeControl() || state.manualControl == state.appliedManualControl) return;
    state.appliedManualControl = state.manualControl;
    if (state.manualControl)
        match.AttachInputDevice(side, device);
    else
        match.TeamAt(side).ReleaseUserControl(false);
}

} // namespace drevan
