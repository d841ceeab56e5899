/*
 * Turns the pushes of the TouchJoystick on the same object into button flags that other code can
 * poll. OnStart hooks up the callbacks; a release arrives as a move to the centre followed by the
 * touch end, which clears the flags and hides both children.
 */
#include "hud/SprintJoyMgr.h"

#include "engine/SceneObject.h"
#include "hud/TouchJoystick.h"

#include <cmath>
#include <utility>

namespace drevan {

void SprintJoyMgr::OnStart()
{
    instance = this;
    setControStatus(false);
    ShowPressed(false);
    if (auto* stick = Object().GetComponent<TouchJoystick>()) {
        stick->onTouchStart = [this] { OnTouchStart(); };
        stick->onMove = [this](engine::Vector2 to) { OnMove(to); };
        stick->onTouchEnd = [this] { OnTouchEnd(); };
    }
}

void SprintJoyMgr::setControStatus(bool on)
{
    if (engine::SceneObject* controller = Object().Find("Controller")) controller->SetActive(on);
}

void SprintJoyMgr::ShowPressed(bool on)
{
    if (engine::SceneObject* image = Object().Find("Image")) image->SetActive(on);
}

void SprintJoyMgr::OnTouchStart()
{
    OnTouch = true;
    setControStatus(true);
    ShowPressed(true);
}

void SprintJoyMgr::OnTouchEnd()
{
    OnTouch = false;
    ClearButtons();
    setControStatus(false);
    ShowPressed(false);
}

void SprintJoyMgr::OnMove(engine::Vector2 stick)
{
    constexpr float kBack = 0.4f, kPushed = 0.6f;
    const float now = std::hypot(stick.x, stick.y), before = std::exchange(magnitude, now);
    if (now < before && now <= kBack) ClearButtons();
    // Between 0.4 and 0.6 the flags keep their values, so a thumb near the threshold doesn't make
    // them flicker. A push of (0.3, 0.8) has the length 0.85 and sets Through; an exact diagonal
    // sets none.
    if (now < kPushed) return;
    Through = stick.y > std::abs(stick.x);
    Pass = -stick.y > std::abs(stick.x);
    LongPass = stick.x > std::abs(stick.y);
    Shot = -stick.x > std::abs(stick.y);
}

} // namespace drevan
