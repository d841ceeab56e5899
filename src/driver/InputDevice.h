#pragma once

#include "driver/InputFrame.h"
#include "engine/Input.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

namespace drevan {

/// A kind of device by which a person plays. It turns what his hands do into input steps.
class InputDevice {
public:
    virtual ~InputDevice() = default;

    /// To be called in each frame: a press may begin and end between two steps.
    void Watch(const engine::Input& input);
    /// What is pressed now was meant for somebody else, but for those buttons. It counts again once it has been let go.
    void Forget(uint32_t but = 0);
    /// The next step. Its direction is that of the stick, of length 10000 or 0. Who wins the ball while he holds a key
    /// that kicks it in attack doesn't give it away: such a key counts again once it has been let go.
    InputFrame Step(const engine::Input& input, bool isAttack);
    /// Whether somebody has taken it into his hands since the last frame.
    virtual bool IsTouched(const engine::Input& input) const = 0;
    /// Whether a button was pressed that kicks the ball.
    virtual bool IsKickPressed(const engine::Input& input) const = 0;

    // What people are told to press; empty where there is nothing for it.
    virtual std::string NameOf(ButtonFunction button) const = 0;
    std::string NameOf(SwipeDirection swipe, bool isAttack) const;
    virtual std::string NameOfStick() const = 0;

protected:
    /// What makes a swipe of another button that is pressed with it.
    struct SwipeKeys {
        std::string_view upInAttack, upInDefence, down;
    };
    explicit InputDevice(const SwipeKeys& swipes) : swipes(swipes) {}
    /// All but the swipes.
    virtual InputFrame Read(const engine::Input& input, bool isAttack) const = 0;

private:
    InputFrame ReadAll(const engine::Input& input, bool isAttack) const;

    const SwipeKeys swipes;
    // Buttons as they count in defence and in attack: which holds is known at the step.
    std::array<uint32_t, 2> touched = {};      ///< since the last step
    std::array<uint32_t, 2> held = {};         ///< in the last frame
    std::array<uint32_t, 2> spent = {};        ///< held since something else was meant
    std::array<SwipeDirection, 2> swiped = {}; ///< since the last step
    bool wasAttack = true;                     ///< in the last step
    uint32_t lastKicks = 0;                    ///< kicks whose buttons were held then, whatever they meant
};

class KeyboardInputDevice : public InputDevice {
public:
    KeyboardInputDevice();
    bool IsTouched(const engine::Input& input) const override;
    bool IsKickPressed(const engine::Input& input) const override;
    using InputDevice::NameOf;
    std::string NameOf(ButtonFunction button) const override;
    std::string NameOfStick() const override;

protected:
    InputFrame Read(const engine::Input& input, bool isAttack) const override;
};

/// What a button means while its user's side attacks, and while it defends; e_ButtonFunction_Size for nothing.
struct ButtonMeaning {
    std::string_view name;
    ButtonFunction attack, defence;
};

/// One with a list of buttons.
class ButtonInputDevice : public InputDevice {
public:
    bool IsTouched(const engine::Input& input) const override;
    bool IsKickPressed(const engine::Input& input) const override;
    using InputDevice::NameOf;
    std::string NameOf(ButtonFunction button) const override;
    std::string NameOfStick() const override { return "Stick"; }

protected:
    ButtonInputDevice(std::span<const ButtonMeaning> buttons, const SwipeKeys& swipes)
        : InputDevice(swipes), buttons(buttons)
    {
    }
    InputFrame Read(const engine::Input& input, bool isAttack) const override;

private:
    const std::span<const ButtonMeaning> buttons;
};

class GamepadInputDevice : public ButtonInputDevice {
public:
    GamepadInputDevice();
    bool IsTouched(const engine::Input& input) const override;

protected:
    InputFrame Read(const engine::Input& input, bool isAttack) const override;
};

/// Stick and buttons on the screen, which press and move what has their names here. A finger beside them presses
/// "Pitch".
class TouchInputDevice : public ButtonInputDevice {
public:
    static constexpr const char *kStickX = "Horizontal", *kStickY = "Vertical";   ///< to the right and upward
    static constexpr const char *kSwipeUp = "SwipeUp", *kSwipeDown = "SwipeDown"; ///< on any button
    static constexpr const char* kPitch = "Pitch";

    TouchInputDevice();
    bool IsTouched(const engine::Input& input) const override;

protected:
    InputFrame Read(const engine::Input& input, bool isAttack) const override;
};

/// The three buttons on the screen by which a coach gives orders, whatever else he steers by.
class CoachInputDevice : public ButtonInputDevice {
public:
    CoachInputDevice();
};

} // namespace drevan
