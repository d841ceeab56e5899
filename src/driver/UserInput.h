#pragma once

#include "driver/ControlLayout.h"
#include "driver/InputDevice.h"
#include "driver/StickMapping.h"

#include <optional>

namespace drevan {

/// The input of a match's user: chooses the device in use and reads an input step from it every 30 ms.
class UserInput {
public:
    UserInput() = default;
    UserInput(const UserInput&) = delete;
    UserInput& operator=(const UserInput&) = delete;

    /// Resets everything for a new match. If the user only watches, their side is played by the computer.
    void Begin(bool isWatched);
    /// Reads the devices. To be called in each frame. The device that was used last becomes the one in use.
    void Poll(const engine::Input& input);
    /// Drops whatever was pressed since the last input step. Buttons that are held now are ignored until they have been
    /// released, except for those in `buttons` (one bit per ButtonFunction).
    void ForgetAllBut(uint32_t buttons);
    void Forget() { ForgetAllBut(0); }
    /// Drops whatever was pressed since the last input step. Unlike after Forget, buttons that are held still count.
    void SkipStep(const engine::Input& input, const Match& match);
    InputFrame NextStep(const engine::Input& input, const Match& match);
    /// Sets the button that the match waits for; e_ButtonFunction_Size for none. During the wait, keys that differ
    /// between attack and defence have the meaning that goes with this button.
    void AwaitButton(ButtonFunction button) { layout.awaitedButton = button; }
    /// True if the user's input hasn't changed for 20 seconds.
    bool IsIdle() const { return stillSteps * InputFrame::kMs >= 20000; }
    /// Keeps the current direction until the user moves the stick again.
    void KeepDirection() { keptDirection = lastDirection; }

    /// Hands the side to the user, or to the computer.
    void ModeSwitched(bool isManual) { pendingSwitch = isManual; }
    /// Switches between user and computer. `isManual` tells who plays now; a switch that is still pending is reversed.
    void ToggleMode(bool isManual) { pendingSwitch = !pendingSwitch.value_or(isManual); }
    /// Returns whether the stick was moved in the last input step. The step's direction doesn't tell this: at a free
    /// kick it is the aim, which is always there.
    bool IsStickMoved() const { return lastRead.direction != IntVector3(); }
    /// The current meaning of the buttons.
    const ControlLayout& Layout() const { return layout; }
    /// True if the user plays with a controller.
    bool UseJoystick() const { return device == &gamepad; }
    /// True if the user plays with the stick and buttons on the touch screen.
    bool UseTouch() const { return device == &touch; }
    /// The device in use. It knows the names of its keys.
    const InputDevice& Device() const { return *device; }
    /// Returns whether a kick button was pressed in this frame. Such a button also ends replays and other scenes.
    bool IsKickPressed(const engine::Input& input) const { return !isInMenu && device->IsKickPressed(input); }

    /// The tactic that a coach has chosen, as a button that stays pressed; e_ButtonFunction_Size for none.
    ButtonFunction tactic = e_ButtonFunction_Size;
    bool isInMenu = false;  ///< a menu is open while play continues, and takes all input
    bool isIgnored = false; ///< all input is ignored
    StickMapping stick;
    PitchView view; ///< how the camera shows the pitch

private:
    InputFrame ReadDevices(const engine::Input& input);

    KeyboardInputDevice keyboard;
    GamepadInputDevice gamepad;
    TouchInputDevice touch;
    InputDevice* device = &keyboard;
    CoachInputDevice coach; ///< read in addition to `device`
    ControlLayout layout;
    InputFrame lastRead;
    int32_t stillSteps = 0; ///< input steps since the input last changed
    IntVector3 lastDirection;
    IntVector3 keptDirection; ///< see KeepDirection; 0 if the direction isn't kept
    bool isWatched = false;
    bool isFirstPoll = true; ///< no device has been chosen yet
    std::optional<bool> pendingSwitch;
};

} // namespace drevan
