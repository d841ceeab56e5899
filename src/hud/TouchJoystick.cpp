/*
 * Turns the finger that holds the stick into two input axes and a callback. A touch is taken by
 * Hold, either directly through OnPress or through TryHold; Drag then computes the knob's offset,
 * and PushKnob stores, publishes and draws it. Release undoes this and is reached from the touch's
 * end, from disabling and from OnFrame. While nobody holds the stick, OnFrame keeps it at its home
 * place.
 */
#include "hud/TouchJoystick.h"

#include "data/MatchSetting.h"
#include "driver/InputDevice.h"
#include "engine/Engine.h"
#include "stage/Graphics.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace drevan {

using engine::Vector2;
using stage::TouchEvent;

namespace {

float LengthOf(Vector2 vector) { return std::hypot(vector.x, vector.y); }
Vector2 Floor(Vector2 place) { return {std::floor(place.x), std::floor(place.y)}; }

} // namespace

void TouchJoystick::OnCreate()
{
    UpdateSetting();
    ShowHeld(false);
}

void TouchJoystick::UpdateSetting()
{
    const MatchSetting& setting = MatchSetting::Instance();
    inputRadius = MatchSetting::JoyStickInputRadius[setting.JoystickRadiusType];
    dragRadius = MatchSetting::JoyStickDragRadius[setting.JoystickRadiusType];
    SetJoystickType(setting.JoystickType == 0 ? JoystickType::Dynamic : JoystickType::Static);
}

float TouchJoystick::GetRadius() const
{
    constexpr float kMoreWhenStatic = 0.02f;
    const float share = inputRadius + (type == JoystickType::Static ? kMoreWhenStatic : 0);
    // With a width of 200 and an input radius of 0.4 this gives 80 for a dynamic stick and 84 for
    // a static one. It is at least 1 because other methods divide by it.
    return std::max(Object().GetComponent<stage::Widget>()->size.x * share, 1.0f);
}

float TouchJoystick::GetStickState() const { return std::min(LengthOf(thumbPosition) / GetRadius(), 1.0f); }

Vector2 TouchJoystick::Place() const
{
    const engine::Vector3 place = Object().transform.LocalPosition();
    return {place.x, place.y};
}

void TouchJoystick::TryHold(TouchEvent& event)
{
    const auto place = GetEngine().Get<stage::Pointer>().Locate(event.position, Object());
    // The stick counts as a circle here, with half its width as the radius.
    const bool isOnIt = place && LengthOf(*place) <= Object().GetComponent<stage::Widget>()->size.x / 2;
    if (touch == kNone && (type == JoystickType::Dynamic || isOnIt)) Hold(event);
}

void TouchJoystick::OnPress(TouchEvent& event)
{
    if (event.handler || touch != kNone) return;
    Hold(event);
}

void TouchJoystick::Hold(TouchEvent& event)
{
    auto& pointer = GetEngine().Get<stage::Pointer>();
    const auto finger = pointer.Locate(event.position, *Object().Parent());
    // Without a place nothing has been changed yet, so the stick remains free for another finger.
    if (!finger) return;
    event.handler = &Object();
    pointer.Capture(event.touch, Object());
    touch = event.touch;
    touchPos = *finger;
    // The centre jumps under the finger, so the push starts at zero. A static stick gets the same
    // effect by measuring from touchPos.
    if (type == JoystickType::Dynamic) Object().transform.SetLocalPosition({finger->x, finger->y, 0});
    ShowHeld(true);
    stage::CallIfSet(onTouchStart);
}

void TouchJoystick::OnMove(TouchEvent& event)
{
    if (event.touch != touch) return;
    event.handler = &Object();
    if (const auto finger = GetEngine().Get<stage::Pointer>().Locate(event.position, *Object().Parent())) Drag(*finger);
}

void TouchJoystick::OnRelease(TouchEvent& event)
{
    if (event.touch == touch) Release();
}

void TouchJoystick::Drag(Vector2 finger)
{
    const float radius = GetRadius();
    if (type == JoystickType::Static) {
        const Vector2 offset = Floor(finger - touchPos);
        const float length = LengthOf(offset);
        return PushKnob(length > radius ? offset * (radius / length) : offset);
    }

    const Vector2 offset = finger - Place();
    // With a radius of 80 and a drag radius of 1.8, reach is 144 and leash 56 + 144 = 200. A
    // finger 250 to the right of the centre pulls the stick 50 along and leaves the knob at 144.
    const float length = LengthOf(offset), reach = radius * dragRadius, leash = 0.7f * radius + reach;
    if (length > leash) {
        const Vector2 place = finger - offset * (leash / length);
        Object().transform.SetLocalPosition({place.x, place.y, 0});
    }
    // The offset was measured before the stick moved, but the move keeps its direction, and since
    // the leash is longer than the reach, the knob ends at the reach anyway.
    PushKnob(length > reach ? Floor(offset * (reach / length)) : offset);
}

void TouchJoystick::PushKnob(Vector2 by)
{
    thumbPosition = by;
    Publish();
    if (engine::SceneObject* knob = Object().Find("Thumb")) knob->transform.SetLocalPosition({by.x, by.y, 0});
    engine::SceneObject* arrow = Object().Find("Rotate");
    if (!arrow) return;
    constexpr float kPushedOut = 0.9f;
    arrow->SetActive(GetStickState() >= kPushedOut);
    arrow->transform.SetLocalRotation(
        engine::Quaternion::FromEuler({0, 0, std::atan2(by.y, by.x) * 180 / std::numbers::pi_v<float>}));
}

void TouchJoystick::Publish()
{
    constexpr float kDeadZone = 0.2f; // share of the radius; a thumb is never quite at rest
    const float radius = GetRadius(), length = LengthOf(thumbPosition);
    // With a radius of 80, a push of 10 gives zero, 40 gives a length of 0.5, and 80 or more gives
    // 1. Values aren't stretched after the dead zone, so the output starts at 0.2.
    const Vector2 stick = length < kDeadZone * radius ? Vector2() : thumbPosition * (1 / std::max(radius, length));
    engine::Input& input = GetEngine().input;
    input.SetAxis(TouchInputDevice::kStickX, stick.x);
    input.SetAxis(TouchInputDevice::kStickY, stick.y);
    stage::CallIfSet(onMove, stick);
}

void TouchJoystick::Release()
{
    // Several paths may release the same hold; the exchange lets the first one through, so
    // onTouchEnd is called once for each hold.
    if (std::exchange(touch, kNone) == kNone) return;
    // Sends a zero push while the listeners still expect moves, before onTouchEnd.
    PushKnob({});
    ShowHeld(false);
    stage::CallIfSet(onTouchEnd);
}

void TouchJoystick::OnFrame()
{
    // Repeated in each idle frame, so the stick follows a change of the window's size.
    if (touch == kNone) return GoHome();
    // A dynamic stick is released once all fingers are in the right third of the screen, where the buttons are.
    const float end = static_cast<float>(GetEngine().Get<stage::Graphics>().ScreenWidth()) * 2 / 3;
    const auto isAmongButtons = [end](const engine::Touch& finger) { return finger.position.x >= end; };
    // This is also true for an empty list, so a hold whose finger has vanished without a release
    // event ends here. On a screen 1920 wide the buttons begin at 1280.
    if (type == JoystickType::Dynamic && std::ranges::all_of(GetEngine().input.touches, isAmongButtons)) Release();
}

/// Returns to the lower left corner, whatever size the window has now.
void TouchJoystick::GoHome()
{
    const stage::Canvas* canvas = stage::Canvas::Of(Object());
    if (!canvas) return;
    // The place is relative to the centre: about (-690, -278) on a canvas of 1920 by 1080.
    Object().transform.SetLocalPosition({canvas->Size().x * -0.35925f, canvas->Size().y * -0.2576f, 0});
    if (auto* image = Object().GetComponent<stage::Image>()) image->SetEnabled(!isAuto);
}

void TouchJoystick::ShowHeld(bool isHeld)
{
    if (engine::SceneObject* pressed = Object().Find("pressBg")) pressed->SetActive(isHeld);
    if (auto* image = Object().GetComponent<stage::Image>()) image->SetEnabled(!isHeld);
}

} // namespace drevan
