#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"
#include "stage/screen/TouchEvent.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <functional>

namespace drevan {

/// The touch stick that makes the player run. A static stick stays in its place. A dynamic one moves to the finger,
/// follows it when it goes far, and returns home afterwards. Its object has the children "Thumb" (the knob), "pressBg"
/// (visible while the stick is held) and "Rotate" (an arrow that shows the direction of a knob pushed to the edge).
class TouchJoystick : public engine::Component, public stage::TouchHandler {
public:
    enum class JoystickType { Dynamic, Static };

    /// Applies the user's settings.
    void UpdateSetting();
    void SetJoystickType(JoystickType newType) { type = newType; }
    /// Sets the input radius: how far the knob moves until the stick is fully pushed, as a share of the stick's width.
    void SetInputRadius(float radius) { inputRadius = std::max(radius, 0.0f); }
    /// Sets how far the knob of a dynamic stick can go, as a multiple of the input radius.
    void SetDragRadius(float radius) { dragRadius = std::max(radius, 0.0f); }

    /// Returns the input radius in units.
    float GetRadius() const;
    /// Returns how far the stick is pushed, from 0 to 1.
    float GetStickState() const;
    /// In coach mode, a stick that nobody holds shows only its knob.
    void ChangeJoyToAuto() { isAuto = true; }
    void ChangeJoyToNormal() { isAuto = false; }

    /// Lets a finger take the stick unless another one holds it. A static stick has to be touched itself.
    void TryHold(stage::TouchEvent& event);

    std::function<void(engine::Vector2 stick)> onMove;
    std::function<void()> onTouchStart, onTouchEnd;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnEnable() override { GoHome(); } // otherwise it would appear at its last place for a moment
    void OnDisable() override { Release(); }
    void OnPress(stage::TouchEvent& event) override;
    void OnMove(stage::TouchEvent& event) override;
    void OnRelease(stage::TouchEvent& event) override;

private:
    void Hold(stage::TouchEvent& event);
    /// Moves the knob, and a dynamic stick, to a finger whose place is given in the coordinates of the stick's parent.
    void Drag(engine::Vector2 finger);
    void PushKnob(engine::Vector2 by);
    void Release();
    void GoHome();
    void ShowHeld(bool isHeld);
    void Publish();

    engine::Vector2 Place() const;

    JoystickType type = JoystickType::Static;
    float inputRadius = 0.4f, dragRadius = 1.8f;
    bool isAuto = false;
    int touch = kNone; ///< id of the finger that holds the stick, or kNone
    engine::Vector2 touchPos;
    engine::Vector2 thumbPosition; ///< the knob's place, in units from the centre

    static constexpr int kNone = -1;
};

} // namespace drevan
