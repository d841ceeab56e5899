#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"
#include "stage/screen/Touching.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <functional>

namespace drevan {

/// The stick on the screen, by which a thumb runs. A static one stays in its place. A dynamic one comes to the finger,
/// follows when that goes far, and waits at home. On its object lie the knob "Thumb", the picture "pressBg" of the held
/// stick and the arrow "Rotate", which shows where a knob points that is pushed out.
class TouchJoystick : public engine::Component, public stage::TouchHandler {
public:
    enum class JoystickType { Dynamic, Static };

    /// Takes over what the user has set.
    void UpdateSetting();
    void SetJoystickType(JoystickType newType) { type = newType; }
    /// How far the knob of a held stick steers more and more, in parts of its width.
    void SetInputRadius(float radius) { inputRadius = std::max(radius, 0.0f); }
    /// How far the knob of a dynamic one goes, in parts of that.
    void SetDragRadius(float radius) { dragRadius = std::max(radius, 0.0f); }

    /// Where it steers most, in units.
    float GetRadius() const;
    /// How far it is pushed out, up to 1.
    float GetStickState() const;
    /// In coach mode only the knob waits.
    void ChangeJoyToAuto() { isAuto = true; }
    void ChangeJoyToNormal() { isAuto = false; }

    /// Has a finger steer, unless another one does; a static one only if it lies there.
    void Call(stage::Touching& touching);

    std::function<void(engine::Vector2 stick)> onMove;
    std::function<void()> onTouchStart, onTouchEnd;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnEnable() override { GoHome(); } // or it would be seen for a moment where it was last
    void OnDisable() override { Release(); }
    void OnPress(stage::Touching& touching) override;
    void OnMove(stage::Touching& touching) override;
    void OnRelease(stage::Touching& touching) override;

private:
    void Hold(stage::Touching& touching);
    /// The finger lies there in the frame of what the stick lies in.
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
    int touch = kNone; ///< the finger that holds it
    engine::Vector2 touchPos;
    engine::Vector2 thumbPosition; ///< of the knob, in units from the centre

    static constexpr int kNone = -1;
};

} // namespace drevan
