#pragma once

#include "driver/InputFrame.h"
#include "engine/Input.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

namespace drevan {

/// A kind of device to play with. It turns key presses and stick movements into input steps.
class InputDevice {
public:
    virtual ~InputDevice() = default;

    /// Reads the device. To be called in each frame, because a press may begin and end between two input steps.
    void Poll(const engine::Input& input);
    /// Drops whatever was pressed since the last input step. Buttons that are held now are ignored until they have been
    /// released, except for those in `buttons` (one bit per ButtonFunction).
    void ForgetAllBut(uint32_t buttons);
    /// Returns the next input step. Its direction is the stick's, with length 10000 or 0. Kick buttons that are held
    /// when the side wins the ball are ignored until they have been released, so that nobody kicks it away by accident.
    InputFrame Step(const engine::Input& input, bool isAttack);
    /// Returns whether the device has been used since the last call. To be called in every frame.
    virtual bool WasUsed(const engine::Input& input) = 0;
    /// Returns whether a kick button was pressed in this frame.
    virtual bool IsKickPressed(const engine::Input& input) const = 0;

    // Names to show to the user; empty if the device has no button for it.
    virtual std::string NameOf(ButtonFunction button) const = 0;
    std::string NameOf(SwipeDirection swipe, bool isAttack) const;
    virtual std::string NameOfStick() const = 0;

protected:
    /// The keys that count as a swipe on a button that is pressed at the same time.
    struct SwipeKeys {
        std::string_view upInAttack, upInDefence, down;
    };
    explicit InputDevice(const SwipeKeys& swipes) : swipes(swipes) {}
    /// Reads everything but the swipes.
    virtual InputFrame Read(const engine::Input& input, bool isAttack) const = 0;

private:
    InputFrame ReadAll(const engine::Input& input, bool isAttack) const;

    const SwipeKeys swipes;
    // For defence (0) and attack (1), in which buttons have different meanings; only Step knows which of them applies
    std::array<uint32_t, 2> pressed = {};      ///< since the last step
    std::array<uint32_t, 2> held = {};         ///< in the last frame
    std::array<uint32_t, 2> ignored = {};      ///< held, but ignored until released
    std::array<SwipeDirection, 2> swiped = {}; ///< since the last step
    bool wasAttack = true;                     ///< in the last step
    uint32_t lastKicks = 0;                    ///< kick buttons held in the last step, in defence too
};

class KeyboardInputDevice : public InputDevice {
public:
    KeyboardInputDevice();
    bool WasUsed(const engine::Input& input) override;
    bool IsKickPressed(const engine::Input& input) const override;
    using InputDevice::NameOf;
    std::string NameOf(ButtonFunction button) const override;
    std::string NameOfStick() const override;

protected:
    InputFrame Read(const engine::Input& input, bool isAttack) const override;
};

/// The meaning of a button in attack and in defence; e_ButtonFunction_Size if it has none.
struct ButtonMeaning {
    std::string_view name;
    ButtonFunction attack, defence;
};

/// An input device whose buttons are listed in a table.
class ButtonInputDevice : public InputDevice {
public:
    bool WasUsed(const engine::Input& input) override;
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
    bool WasUsed(const engine::Input& input) override;

protected:
    InputFrame Read(const engine::Input& input, bool isAttack) const override;

private:
    IntVector3 stick; ///< its direction when it was last moved
};

/// The stick and buttons on the touch screen, which reach the engine's input by their names. A finger anywhere else
/// presses "Pitch".
class TouchInputDevice : public ButtonInputDevice {
public:
    static constexpr const char *kStickX = "Horizontal", *kStickY = "Vertical";   ///< positive to the right and upwards
    static constexpr const char *kSwipeUp = "SwipeUp", *kSwipeDown = "SwipeDown"; ///< on any button
    static constexpr const char* kPitch = "Pitch";

    TouchInputDevice();
    bool WasUsed(const engine::Input& input) override;

protected:
    InputFrame Read(const engine::Input& input, bool isAttack) const override;
};

/// The three buttons on the screen for a coach's orders. They work together with any other device.
class CoachInputDevice : public ButtonInputDevice {
public:
    CoachInputDevice();
};

} // namespace drevan
