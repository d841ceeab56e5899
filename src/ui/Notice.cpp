/*
 * Animates a widget with two counters that OnFrame advances: the age drives the slide, the time
 * left drives the fade.
 */
#include "ui/Notice.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan {

void Notice::Show(double seconds)
{
    // Read only once, since a later Show may come in mid-slide, when the object is away from its
    // final place.
    if (!home) home = Object().transform.LocalPosition();
    age = 0;
    secondsLeft = seconds;
    Object().SetActive(true);
    Place();
}

void Notice::OnFrame()
{
    const double seconds = GetEngine().clock.UnscaledFrameTime();
    age += seconds;
    secondsLeft -= seconds;
    Place();
    if (secondsLeft < -kMove) Object().SetActive(false);
}

void Notice::Place()
{
    constexpr float kDistance = 240;
    // Falls from 1 to 0 while sliding in; its cube slows the arrival. At age 0.1 it is 0.5, so the
    // offset is 240 * 0.125 = 30.
    const auto remaining = static_cast<float>(1 - std::min(age / kMove, 1.0));
    Object().transform.SetLocalPosition(*home - engine::Vector3{kDistance * remaining * remaining * remaining, 0, 0});
    if (auto* widget = Object().GetComponent<stage::Widget>())
        widget->alpha = std::clamp(static_cast<float>(1 + secondsLeft / kMove), 0.0f, 1 - remaining);
}

} // namespace drevan
