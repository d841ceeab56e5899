#include "stage/screen/ScrollView.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::Vector2;
using engine::Vector3;

float ScrollView::Range() const
{
    const Widget *content = Object().FindComponent<Widget>("content"), *own = Object().GetComponent<Widget>();
    return content && own ? std::max(0.0f, Along(content->size) - Along(own->Area().Size())) : 0;
}

void ScrollView::Reveal(const engine::SceneObject& object)
{
    constexpr float kMore = 16; // canvas units of the next item that stay visible, so that keys find it
    const engine::SceneObject* around = object.Parent();
    while (around && !around->GetComponent<ScrollView>())
        around = around->Parent();
    const auto *widget = object.GetComponent<Widget>(), *window = around ? around->GetComponent<Widget>() : nullptr;
    if (!widget || !window) return;
    auto& view = *around->GetComponent<ScrollView>();
    const auto endsOf = [&](const engine::SceneObject& item, const Rect& area) {
        const auto place = [&](Vector2 corner) {
            const Vector3 at = around->transform.ToLocal(item.transform.ToWorld({corner.x, corner.y, 0}));
            return view.Along({at.x, window->IsDownward() ? at.y : -at.y});
        };
        return std::minmax({place(area.from), place(area.to)});
    };
    const auto [from, to] = endsOf(object, widget->Area());
    const auto [first, last] = endsOf(*around, window->Area());
    if (from - kMore < first) view.position += from - kMore - first;
    if (to + kMore > last) view.position += to + kMore - last;
    view.position = std::clamp(view.position, 0.0f, view.Range());
    view.Arrange(); // at once, so that the frame of a ButtonMenu finds the object in its new place
}

bool ScrollView::TakesFocus() const
{
    const auto takesFocus = [this](const engine::Component* component) {
        const auto* item = dynamic_cast<const MenuItem*>(component);
        return item && item != this && item->TakesFocus() && component->Object().IsActive();
    };
    return Range() > 0 && std::ranges::none_of(Object().GetComponentsBelow<engine::Component>(), takesFocus);
}

bool ScrollView::Scroll(int steps)
{
    constexpr float kPart = 0.8f; // share of the visible part that one step scrolls
    const auto* own = Object().GetComponent<Widget>();
    if (isAcross || !own || (steps > 0 ? IsAtEnd() : position <= 0)) return false;
    position = std::clamp(position + float(steps) * kPart * own->Area().Size().y, 0.0f, Range());
    speed = 0;
    return true;
}

void ScrollView::OnLateFrame()
{
    Move();
    Arrange();
    const bool isAtEnd = Range() > 0 && IsAtEnd();
    if (isAtEnd && !wasAtEnd) CallIfSet(onEnd);
    wasAtEnd = isAtEnd;
}

void ScrollView::Move()
{
    constexpr float kWheelStep = 64, kSlowdown = 4; // canvas units; per second
    const float seconds = float(GetEngine().clock.UnscaledFrameTime());
    if (isUnderMouse) position -= GetEngine().input.wheel * kWheelStep;
    if (!isHeld) {
        position += speed * seconds;
        speed *= std::exp(-kSlowdown * seconds);
    }
    position = std::clamp(position, 0.0f, Range());
}

void ScrollView::Arrange()
{
    Widget *content = Object().FindComponent<Widget>("content"), *thumb = Object().FindComponent<Widget>("thumb");
    const Widget* track = Object().FindComponent<Widget>("track");
    const Widget* own = Object().GetComponent<Widget>();
    if (!content || !own) return;
    const bool isDownward = own->IsDownward();
    content->anchor = content->pivot = Vector2{0, isDownward ? 0.0f : 1.0f}; // top left corner
    const Vector3 moved = isAcross ? Vector3{-position, 0, 0} : Vector3{0, isDownward ? -position : position, 0};
    if (content->Object().transform.LocalPosition() != moved) content->Object().transform.SetLocalPosition(moved);
    if (track) track->Object().SetActive(Range() > 0);
    if (!thumb) return;
    // The thumb shows which share of the content is visible, but never gets too short to be seen.
    const float seen = std::max(Along(own->Area().Size()), 1.0f), range = Range();
    const float length = std::max(seen / (seen + range), 0.1f);
    float from = range > 0 ? position / range * (1 - length) : 0, to = from + length;
    if (!isAcross && !isDownward) from = 1 - std::exchange(to, 1 - from);
    const float bottom = isDownward ? 1 : 0;
    thumb->anchor = isAcross ? Vector2{from, bottom} : Vector2{1, from};
    thumb->anchorTo = isAcross ? Vector2{to, bottom} : Vector2{1, to};
    thumb->Object().SetActive(range > 0);
}

void ScrollView::OnMove(TouchEvent& event)
{
    constexpr float kSlack = 10; // in canvas units; a shorter movement may still be a click
    if (event.handler || (!isHeld && std::abs(Along(event.travelled)) < kSlack)) return;
    event.handler = &Object();
    GetEngine().Get<Pointer>().Capture(event.touch, Object());
    isHeld = true; // after Capture, which may have called OnRelease
    const float scrolled = isAcross ? -event.moved.x : event.moved.y;
    position += scrolled;
    speed = scrolled / std::max(float(GetEngine().clock.UnscaledFrameTime()), 0.001f);
    movedAt = GetEngine().clock.UnscaledTime();
}

/// Lets the content roll on, unless the finger had already come to rest.
void ScrollView::OnRelease(TouchEvent&)
{
    constexpr double kRest = 0.1; // in seconds, not counting the frame in which the finger leaves
    const engine::Clock& clock = GetEngine().clock;
    isHeld = false;
    if (clock.UnscaledTime() - clock.UnscaledFrameTime() - movedAt > kRest) speed = 0;
}

} // namespace drevan::stage
