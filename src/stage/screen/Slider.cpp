/*
 * Keeps a value within a range and shows it through the anchors of its children. Touches and Turn
 * both go through Move, which reports a change, while Set changes the value silently. Arrange runs
 * in each late frame, so a value that was assigned directly shows up too.
 */
#include "stage/screen/Slider.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

// Counts steps from `least` and clamps last, so the ends can be reached even if they are off the
// steps: from 0 to 100 in steps of 30, 110 is rounded to 120 and becomes 100.
void Slider::Set(float newValue)
{
    if (step > 0) newValue = least + std::round((newValue - least) / step) * step;
    value = std::clamp(newValue, std::min(least, most), std::max(least, most));
}

void Slider::Arrange()
{
    const float part = most == least ? 0 : std::clamp((value - least) / (most - least), 0.0f, 1.0f);
    if (Widget* fill = Object().FindComponent<Widget>("fill")) {
        fill->anchor = {0, 0};
        fill->anchorTo = {part, 1};
        fill->pivot = {0, 0};
        fill->size = {0, 0};
        fill->Object().SetActive(part > 0);
    }
    if (Widget* knob = Object().FindComponent<Widget>("knob")) {
        knob->anchor = {part, 0.5f};
        knob->pivot = {0.5f, 0.5f};
    }
}

void Slider::Follow(TouchEvent& event)
{
    const auto* widget = Object().GetComponent<Widget>();
    if (!isUsable || !widget || event.handler) return;
    event.handler = &Object();
    isHeld = true;
    const std::optional<engine::Vector2> place = GetEngine().Get<Pointer>().Locate(event.position, Object());
    if (!place) return;
    const Rect area = widget->Area();
    Move(std::lerp(least, most, std::clamp((place->x - area.from.x) / area.Size().x, 0.0f, 1.0f)));
}

bool Slider::Turn(int steps)
{
    constexpr float kPart = 0.05f; // share of the range per step, unless `step` is larger
    Move(value + float(steps) * std::max(step, (most - least) * kPart));
    return true;
}

void Slider::Move(float newValue)
{
    const float before = value;
    Set(newValue);
    // Compares the values after rounding, so a finger that moves within the same step reports
    // nothing.
    if (value != before) CallIfSet(onChange, value);
}

} // namespace drevan::stage
