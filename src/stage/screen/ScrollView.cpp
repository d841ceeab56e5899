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

namespace {
Widget* ChildOf(const engine::SceneObject& object, const char* name)
{
    const engine::SceneObject* child = object.Find(name);
    return child ? child->GetComponent<Widget>() : nullptr;
}
} // namespace

float ScrollView::Range() const
{
    const Widget *content = ChildOf(Object(), "content"), *own = Object().GetComponent<Widget>();
    return content && own ? std::max(0.0f, Along(content->size) - Along(own->Area().Size())) : 0;
}

void ScrollView::OnLateFrame()
{
    Move();
    Arrange();
    const bool isAtEnd = Range() > 0 && IsAtEnd();
    if (isAtEnd && !wasAtEnd) Tell(onEnd);
    wasAtEnd = isAtEnd;
}

void ScrollView::Move()
{
    constexpr float kWheelStep = 64, kSlowdown = 4; // units; a second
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
    Widget *content = ChildOf(Object(), "content"), *thumb = ChildOf(Object(), "thumb");
    const Widget* track = ChildOf(Object(), "track");
    const Widget* own = Object().GetComponent<Widget>();
    if (!content || !own) return;
    const bool isDownward = own->IsDownward();
    content->anchor = content->pivot = Vector2{0, isDownward ? 0.0f : 1.0f}; // the top left
    const Vector3 moved = isAcross ? Vector3{-position, 0, 0} : Vector3{0, isDownward ? -position : position, 0};
    if (content->Object().transform.LocalPosition() != moved) content->Object().transform.SetLocalPosition(moved);
    if (track) track->Object().SetActive(Range() > 0);
    if (!thumb) return;
    // As long as the part of the content that is seen, but still to be seen itself.
    const float seen = std::max(Along(own->Area().Size()), 1.0f), range = Range();
    const float length = std::max(seen / (seen + range), 0.1f);
    float from = range > 0 ? position / range * (1 - length) : 0, to = from + length;
    if (!isAcross && !isDownward) from = 1 - std::exchange(to, 1 - from);
    const float bottom = isDownward ? 1 : 0;
    thumb->anchor = isAcross ? Vector2{from, bottom} : Vector2{1, from};
    thumb->anchorTo = isAcross ? Vector2{to, bottom} : Vector2{1, to};
    thumb->Object().SetActive(range > 0);
}

void ScrollView::OnMove(Touching& touching)
{
    constexpr float kSlack = 10; // until then it may become a click
    if (touching.handler || (!isHeld && std::abs(Along(touching.travelled)) < kSlack)) return;
    touching.handler = &Object();
    GetEngine().Get<Pointer>().Capture(touching.touch, Object());
    isHeld = true; // also when it has just captured the finger from something in it
    const float way = isAcross ? -touching.moved.x : touching.moved.y;
    position += way;
    speed = way / std::max(float(GetEngine().clock.UnscaledFrameTime()), 0.001f);
}

} // namespace drevan::stage
