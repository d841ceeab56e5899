#pragma once

#include "driver/ControlLayout.h"
#include "driver/InputDevice.h"
#include "driver/StickMapping.h"

#include <optional>

namespace drevan {

/// The hands of a match's user: the device that they hold, and what it says in each input step.
class UserHands {
public:
    UserHands() = default;
    UserHands(const UserHands&) = delete;
    UserHands& operator=(const UserHands&) = delete;

    /// For another match. Who only watches leaves his side to the computer.
    void Begin(bool isWatched);
    /// To be called in each frame. The device that was touched last is the one they hold.
    void Watch(const engine::Input& input);
    /// What is pressed now was meant for somebody else, but for those buttons. It counts again once it has been let go.
    void Forget(uint32_t but = 0);
    /// What was pressed since the last step counts for nothing.
    void SkipStep(const engine::Input& input) { ReadDevices(input); }
    InputFrame NextStep(const engine::Input& input, const Match& match);
    /// While the match waits for a button, the keys mean what belongs to it.
    void AskFor(ButtonFunction button) { layout.asked = button; }
    /// They haven't done anything for long.
    bool AreIdle() const { return stillSteps * InputFrame::kMs >= 20000; }
    /// Who runs now runs on until he moves the stick, whatever he does in between.
    void RunOn() { runsOn = lastDirection; }

    /// From now on he plays himself, or the computer does it for him.
    void ModeSwitched(bool isManual) { pendingSwitch = isManual; }
    /// The other way round than now, or than they have asked for since.
    void SwitchMode(bool isManual) { pendingSwitch = !pendingSwitch.value_or(isManual); }
    /// Whether they moved the stick in the last step. At a free kick its direction is an aim, which is always there.
    bool IsStickMoved() const { return lastRead.direction != IntVector3(); }
    /// What the match asks of him.
    const ControlLayout& Layout() const { return layout; }
    bool UseJoystick() const { return device == &gamepad; }
    /// They steer by stick and buttons on the screen.
    bool UseTouch() const { return device == &touch; }
    /// It knows what its keys are called.
    const InputDevice& Device() const { return *device; }
    /// Whether a button was pressed in this frame that kicks the ball; it also ends what is shown between play.
    bool IsKickPressed(const engine::Input& input) const { return !isInMenu && device->IsKickPressed(input); }

    /// The tactic of a coach: a button that stays pressed. None for who plays himself.
    ButtonFunction tactic = e_ButtonFunction_Size;
    bool isInMenu = false;  ///< while play goes on: what they press and where they steer is meant for that
    bool isIgnored = false; ///< what they press counts for nothing
    StickMapping stick;
    PitchView view; ///< from where he sees the pitch

private:
    InputFrame ReadDevices(const engine::Input& input);

    KeyboardInputDevice keyboard;
    GamepadInputDevice gamepad;
    TouchInputDevice touch;
    InputDevice* device = &keyboard;
    CoachInputDevice coach; ///< beside that
    ControlLayout layout;
    InputFrame lastRead;
    int32_t stillSteps = 0; ///< since they did something else
    IntVector3 lastDirection, runsOn;
    bool isWatched = false;
    bool isNew = true; ///< nobody has touched anything yet
    std::optional<bool> pendingSwitch;
};

} // namespace drevan
