/*
 * Passes touches on the pitch to the input and to the stick. Touch handles a finger that has just
 * come down, and OnFrame picks up one that was there before; both end in TouchJoystick::TryHold,
 * which decides whether the finger gets the stick. OnHandOver determines whether steering is
 * possible at all.
 */
#include "hud/TouchControls.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "stage/screen/Pointer.h"

namespace drevan {

TouchControls::TouchControls(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Controls, "ui://Match/TouchControls"),
      stick(GetObject("New Joystick").AddComponent<TouchJoystick>())
{
    pitch.onPress = [this](stage::TouchEvent& event) { Touch(event); };
    pitch.onRelease = [this](stage::TouchEvent&) { GetEngine().input.Release(TouchInputDevice::kPitch); };
    // The settings object may outlive this region, so the callback holds a handle and checks it
    // instead of using a plain reference.
    MatchSetting::Instance().links.updateJoystick = [stick = engine::Handle(&stick)] {
        if (stick) stick->UpdateSetting();
    };
    On<StickFixed>([this](const StickFixed& fixed) {
        fixed.on ? stick.SetJoystickType(TouchJoystick::JoystickType::Static) : stick.UpdateSetting();
    });
    Watch();
}

void TouchControls::Touch(stage::TouchEvent& event)
{
    GetEngine().input.Press(TouchInputDevice::kPitch);
    const auto place = GetEngine().Get<stage::Pointer>().Locate(event.position, Object());
    // Places are relative to the centre of the region, so x >= 0 is the right half.
    if (!canSteer || !place || place->x >= 0) return;
    // The stick may still be hidden because keys were in use until this touch.
    stick.Object().SetActive(true);
    stick.TryHold(event);
}

/// Lets a thumb steer that was already on the screen when play resumed.
void TouchControls::OnFrame()
{
    if (!stick.Object().IsActive()) return;
    const auto& pointer = GetEngine().Get<stage::Pointer>();
    for (const engine::Touch& touch : GetEngine().input.touches) {
        const auto place = pointer.Locate(touch.position, Object());
        // Skips fingers that are leaving or that something else has captured.
        if (touch.phase == engine::Touch::Phase::Ended || !pointer.IsFree(touch.id) || !place || place->x >= 0)
            continue;
        stage::TouchEvent event{touch.id, touch.position, {}, {}, nullptr};
        stick.TryHold(event);
    }
}

void TouchControls::OnHandOver(Match& match)
{
    canSteer = view.IsSteered(match) && !view.isChatOpen;
    stick.Object().SetActive(canSteer && launch->userInput.UseTouch());
}

} // namespace drevan
