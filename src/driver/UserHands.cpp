/*
 * Follows whether a match's user holds the keyboard or the gamepad, and makes one InputFrame per
 * step from the device that Watch has chosen.
 */
#include "driver/UserHands.h"

#include "data/MatchSetting.h"
#include "match/Match.h"

namespace drevan {

void UserHands::Begin(bool theIsWatched)
{
    isWatched = theIsWatched;
    // False asks for the computer, and NextStep passes it on once; nullopt means that no switch is
    // pending.
    pendingSwitch = isWatched ? std::optional(false) : std::nullopt;
    layout = {};
    stick = {};
}

void UserHands::Watch(const engine::Input& input)
{
    // If both are touched in the same frame, the gamepad wins, as it is checked last.
    for (InputDevice* other : {static_cast<InputDevice*>(&keyboard), static_cast<InputDevice*>(&gamepad)})
        if (other != device && other->IsTouched(input)) device = other;
    if (input.controllers.empty() || !MatchSetting::Instance().CheckGameController) device = &keyboard;
    device->Watch(input);
}

InputFrame UserHands::NextStep(const engine::Input& input, const Match& match)
{
    layout.Update(match);
    InputFrame frame;
    if (!isWatched) frame = device->Step(input, layout.IsAttack());
    frame.direction = stick.Map(frame.direction, view, match);
    // A side that is only watched goes to the computer in time for its kick-off.
    if (pendingSwitch && (!isWatched || match.IsBallInPlay()))
        frame.manual = *std::exchange(pendingSwitch, std::nullopt);
    return frame;
}

} // namespace drevan
