/*
 * Turns touches and the mouse into calls to TouchHandlers. At finds the object under a point,
 * first on the canvases from front to back, then among the boxes of the scene. `held` remembers
 * which object each finger has pressed, and that object gets the moves and the release wherever
 * the finger goes. OnInput follows all touches, then releases objects that can't be touched any
 * more, then updates `hovered`. Handlers may destroy objects or call Capture in between, so the
 * code works with handles and copies.
 */
#include "stage/screen/Pointer.h"

#include "engine/Engine.h"
#include "stage/Camera.h"
#include "stage/effects/Box.h"
#include "stage/Graphics.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/TouchShape.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

namespace drevan::stage {

using engine::SceneObject;
using engine::Touch;
using engine::Vector2;

namespace {

/// Returns the point where a ray hits the plane of an object, in the object's local coordinates.
std::optional<Vector2> Intersect(const SceneObject& object, const Ray& ray)
{
    // In local coordinates the plane is z = 0. From z = 10 with a direction of z = -2, the ray is
    // followed for 5 steps. A ray parallel to the plane has no such point.
    const engine::Matrix toLocal = object.transform.WorldMatrix().Inverse();
    const engine::Vector3 from = toLocal * ray.from, direction = toLocal.Direction(ray.direction);
    if (direction.z == 0) return {};
    const engine::Vector3 place = from - direction * (from.z / direction.z);
    return Vector2{place.x, place.y};
}

/// Returns the innermost object that a ray touches, or null. Later objects cover earlier ones.
SceneObject* FindTouched(SceneObject& object, const Ray& ray, bool isTouchable)
{
    // A canvas inside another one is skipped, since At goes through the canvases one by one.
    if (!object.IsActiveSelf() || object.GetComponent<Canvas>()) return nullptr;
    const auto* widget = object.GetComponent<Widget>();
    const Vector2 place = (widget ? Intersect(object, ray) : std::nullopt).value_or(Vector2{NAN, NAN});
    const bool isInside = widget && widget->Area().Contains(place);
    if (widget) {
        // A free widget ignores that those around it are closed, but has to be open itself.
        isTouchable = (isTouchable || widget->isFree) && widget->IsOpen();
        // Children that stick out of a clipping widget can't be touched there. Without clipping
        // they can, so the search goes on even if the point is outside.
        if (widget->clips && !isInside) return nullptr;
    }
    for (const auto& child : object.Children() | std::views::reverse)
        if (SceneObject* found = FindTouched(*child, ray, isTouchable)) return found;
    if (!isInside || !isTouchable) return nullptr;
    // A widget with neither a picture nor a handler lets touches through to what lies behind it.
    if (!object.GetComponent<Image>() && !object.GetComponent<TouchHandler>()) return nullptr;
    const auto* shape = object.GetComponent<TouchShape>();
    return !shape || shape->Contains(place) ? &object : nullptr;
}

/// True if an object is active and neither its own widget nor those around it prevent touches.
bool IsTouchable(const SceneObject& object)
{
    if (!object.IsActive()) return false;
    // Follows the same rules as FindTouched, but upwards. IsOpen is checked first, because a
    // closed widget can't be touched even if it is free; above an open free one, nothing matters
    // any more.
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        const auto* widget = at->GetComponent<Widget>();
        if (widget && !widget->IsOpen()) return false;
        if (widget && widget->isFree) return true;
    }
    return true;
}

/// Returns an object and all its parents, as handles, since callbacks may destroy any of them.
std::vector<engine::Handle<SceneObject>> ChainOf(SceneObject* object)
{
    std::vector<engine::Handle<SceneObject>> chain;
    for (; object; object = object->Parent())
        chain.emplace_back(object);
    return chain;
}

// Calls back for each enabled component that is also a TouchHandler.
template <class Callback>
void ForHandlers(const SceneObject& object, const Callback& callback)
{
    for (engine::Component* component : object.GetComponents<engine::Component>())
        if (auto* handler = dynamic_cast<TouchHandler*>(component); handler && component->IsEnabled())
            callback(*handler);
}

} // namespace

Pointer::Pointer(engine::Engine& engine) : engine(engine)
{
    engine.Get<Graphics>(); // created first, so that its OnInput has read the window's input
}

SceneObject* Pointer::At(Vector2 place) const
{
    const auto& graphics = engine.Get<Graphics>();
    for (const Canvas* canvas : graphics.Canvases() | std::views::reverse) {
        // What a camera draws into a texture isn't at this place in the window.
        const bool isInTexture = canvas->camera && canvas->camera->target;
        if (!canvas->IsShown() || isInTexture) continue;
        const Ray ray = canvas->GetView(graphics.ScreenWidth(), graphics.ScreenHeight()).Through(place);
        // Starts with the children, because FindTouched rejects any object that has a Canvas.
        for (const auto& child : canvas->Object().Children() | std::views::reverse)
            if (SceneObject* found = FindTouched(*child, ray, true)) return found;
    }
    const Camera* camera = graphics.FirstCamera();
    const auto hit =
        camera ? engine.Get<Boxes>().Cast(camera->Through(place), camera->far, camera->layers) : std::nullopt;
    return hit ? &hit->box->Object() : nullptr;
}

std::optional<Vector2> Pointer::Locate(Vector2 place, const SceneObject& object) const
{
    const auto& graphics = engine.Get<Graphics>();
    const Canvas* canvas = Canvas::Of(object);
    if (!canvas) return {};
    return Intersect(object, canvas->GetView(graphics.ScreenWidth(), graphics.ScreenHeight()).Through(place));
}

Pointer::Held* Pointer::Find(int touch)
{
    // The result points into `held`, so it is valid only until a finger is added or removed.
    const auto finger = std::ranges::find(held, touch, &Held::touch);
    return finger == held.end() ? nullptr : &*finger;
}

bool Pointer::IsFree(int touch) const
{
    // True only for a known finger without a target: it pressed nothing, or its object is gone or
    // was released early. An unknown touch isn't free.
    return std::ranges::any_of(held, [&](const Held& finger) { return finger.touch == touch && !finger.target; });
}

void Pointer::OnInput()
{
    const std::vector<Touch> touches = engine.input.touches; // touch handlers may change the list
    for (const Touch& touch : touches)
        Follow(touch);
    ReleaseUntouchable();
    Hover();
}

void Pointer::Follow(const Touch& touch)
{
    // All steps can happen in one call: a touch that is new, has moved and has already ended
    // causes a press, a move and a release.
    if (!Find(touch.id)) Press(touch);
    if (Held* finger = Find(touch.id); finger && touch.position != finger->last) {
        // The copy keeps the previous position, from which Notify works out the movement.
        const Held before = *finger;
        finger->last = touch.position;
        Notify(before.target.Get(), &TouchHandler::OnMove, before, touch.position);
    }
    if (touch.phase == Touch::Phase::Ended) Release(touch);
}

void Pointer::Press(const Touch& touch)
{
    SceneObject* target = At(touch.start);
    // Pressing anything but the selected object clears the selection; selecting something new is
    // left to others.
    if (Selected() != target) Select(nullptr);
    // The finger is entered before OnPress, so that a handler can already capture it.
    const Held& finger = held.emplace_back(Held{touch.id, target, touch.start, touch.start});
    Notify(target, &TouchHandler::OnPress, Held(finger), touch.start);
}

void Pointer::Release(const Touch& touch)
{
    const Held* finger = Find(touch.id);
    if (!finger) return;
    const Held before = *finger;
    // Removed before the callbacks, so for them the finger is no longer held.
    std::erase_if(held, [&](const Held& other) { return other.touch == touch.id; });
    Notify(before.target.Get(), &TouchHandler::OnRelease, before, touch.position);
    // The handle is checked again, as OnRelease may have destroyed the object. A captured finger
    // never clicks.
    if (!before.target || !before.canClick) return;
    // The click goes to the innermost object that was both pressed and released.
    const auto released = ChainOf(At(touch.position));
    // For example, a press on the icon of a button and a release on its label click the button.
    for (SceneObject* object = before.target.Get(); object; object = object->Parent())
        if (std::ranges::any_of(released, [&](const Object& other) { return other.Get() == object; }))
            return Notify(object, &TouchHandler::OnClick, before, touch.position);
}

void Pointer::ReleaseUntouchable()
{
    for (size_t i = 0; i < held.size(); ++i) {
        SceneObject* target = held[i].target.Get();
        if (!target || IsTouchable(*target)) continue;
        // The finger stays in the list without a target. If it were removed, Follow would take it
        // for a new one and press again.
        held[i].target = nullptr;
        Notify(target, &TouchHandler::OnRelease, Held(held[i]), held[i].last);
    }
}

/// Tells objects when a finger or the mouse moves onto them or leaves them.
void Pointer::Hover()
{
    const auto& touches = engine.input.touches;
    // Looks anew in each frame, so objects that move under a resting mouse are told too. The first
    // touch takes precedence over the mouse.
    const std::vector<Object> now = ChainOf(At(touches.empty() ? engine.input.mouse : touches.front().position));
    const std::vector<Object> before = std::exchange(hovered, now);
    const auto notify = [](const std::vector<Object>& chain, const std::vector<Object>& other,
                           void (TouchHandler::*hook)()) {
        for (const Object& object : chain) {
            const auto isSame = [&](const Object& candidate) { return candidate.Get() == object.Get(); };
            // Objects in both chains hear nothing: moving between two parts of a button neither
            // leaves nor enters the button.
            if (object && std::ranges::none_of(other, isSame))
                ForHandlers(*object, [&](TouchHandler& handler) { (handler.*hook)(); });
        }
    };
    notify(before, now, &TouchHandler::OnLeave);
    notify(now, before, &TouchHandler::OnEnter);
}

void Pointer::Notify(SceneObject* target, Hook hook, const Held& finger, Vector2 place) const
{
    if (!target) return;
    const Canvas* canvas = Canvas::Of(*target);
    // With a canvas 1080 units high on a screen of 2160 pixels, a movement of 30 pixels becomes 15
    // units. Without a canvas, movements stay in pixels.
    const float unit = canvas ? canvas->Size().y / float(engine.Get<Graphics>().ScreenHeight()) : 1; // per pixel
    // One event goes up the whole chain, so a handler further out sees what an inner one has
    // changed in it.
    TouchEvent event{finger.touch, place, (place - finger.last) * unit, (place - finger.start) * unit, target};
    for (const Object& object : ChainOf(target))
        if (object) ForHandlers(*object, [&](TouchHandler& handler) { (handler.*hook)(event); });
}

void Pointer::Capture(int touch, SceneObject& object)
{
    Held* finger = Find(touch);
    if (!finger) return;
    // The former target gets its release with the old data, while `held` already names the new
    // one. The new target gets no OnPress, only what follows.
    const Held before = *finger;
    finger->target = &object;
    finger->canClick = false;
    if (before.target.Get() != &object) Notify(before.target.Get(), &TouchHandler::OnRelease, before, before.last);
}

void Pointer::Click(SceneObject& object)
{
    // A click without a finger: the touch is -1 and the positions are 0. Parents are told as well.
    if (IsTouchable(object)) Notify(&object, &TouchHandler::OnClick, {-1, &object, {}, {}}, {});
}

void Pointer::Select(SceneObject* object)
{
    if (Selected() == object) return;
    // Changed before the callbacks, so both see the new selection. Unlike Notify, this tells only
    // the object itself and not its parents.
    const Object before = std::exchange(selected, object);
    if (before) ForHandlers(*before, [](TouchHandler& handler) { handler.OnDeselect(); });
    if (object) ForHandlers(*object, [](TouchHandler& handler) { handler.OnSelect(); });
}

} // namespace drevan::stage
