#include "driver/UserInput.h"

#include "data/MatchSetting.h"
#include "match/Match.h"

namespace drevan {

void UserInput::Begin(bool watched)
{
    isWatched = watched;
    pendingSwitch = isWatched ? std::optional(false) : std::nullopt;
    layout = {};
    tactic = e_ButtonFunction_Size;
    stick = {};
    lastDirection = keptDirection = {};
    lastRead = {};
    stillSteps = 0;
}

void UserInput::Poll(const engine::Input& input)
{
    const bool hasTouchScreen = input.IsHeld("Touch screen");
    const bool hasController = !input.controllers.empty() && MatchSetting::Instance().CheckGameController;
    if (std::exchange(isFirstPoll, false)) { // the user begins with the device that they have used in the menus
        gamepad.WasUsed(input);              // stores where its stick rests
        if (hasTouchScreen && !input.IsHeld("Keys in use")) device = &touch;
        if (input.IsHeld("Pad in use")) device = &gamepad;
    }
    for (InputDevice* candidate : std::initializer_list<InputDevice*>{&keyboard, &gamepad, &touch})
        if (candidate->WasUsed(input) && (candidate != &gamepad || hasController)) device = candidate;
    if (device == &gamepad && !hasController) device = hasTouchScreen ? static_cast<InputDevice*>(&touch) : &keyboard;
    device->Poll(input);
    coach.Poll(input);
}

void UserInput::ForgetAllBut(uint32_t buttons)
{
    device->ForgetAllBut(buttons);
    coach.ForgetAllBut(buttons);
}

InputFrame UserInput::ReadDevices(const engine::Input& input)
{
    InputFrame frame = device->Step(input, layout.IsAttack());
    frame.buttons |= coach.Step(input, layout.IsAttack()).buttons;
    if (isInMenu || isIgnored) {
        frame = {};
        Forget();
    }
    if (tactic != e_ButtonFunction_Size) frame.Press(tactic);
    return frame;
}

void UserInput::SkipStep(const engine::Input& input, const Match& match)
{
    layout.Update(match); // shown on the screen even while a tutorial record is played
    ReadDevices(input);
}

InputFrame UserInput::NextStep(const engine::Input& input, const Match& match)
{
    layout.Update(match);
    InputFrame frame;
    if (!isWatched) frame = ReadDevices(input);
    const bool hasBegun = match.PlayingTime() > 0; // before that, the user may have been waiting for the rival
    stillSteps = hasBegun && frame == lastRead ? stillSteps + 1 : 0;
    lastRead = frame;
    frame.direction = stick.Map(frame.direction, view, match);
    if (frame.direction == IntVector3())
        frame.direction = keptDirection;
    else if (!match.inputs.waitsForUser) // during a wait the stick may still be held from before
        keptDirection = {};
    lastDirection = frame.direction;
    // The computer takes over only once the ball is in play; until then nobody controls the side.
    if (pendingSwitch && (*pendingSwitch || match.IsBallInPlay()))
        frame.request = *std::exchange(pendingSwitch, std::nullopt) ? InputFrame::Request::UserPlays
                                                                    : InputFrame::Request::ComputerPlays;
    return frame;
}

} // namespace drevan
