/*
 * Keeps a list of running drags, each tied to one touch, and moves the dragged objects along with
 * their fingers. StartDrag puts an object on a canvas of its own. OnInput then calls Follow for
 * each drag; once that fails, End clears up, and Drop hands the value to whatever lies below.
 * StopDrag ends a drag without the last step. Pictures take the same path, with `agent` as a
 * temporary object.
 */
#include "stage/screen/DragDrop.h"

#include "engine/Engine.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/TouchArea.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace drevan::stage {

using engine::SceneObject;

namespace {

/// Moves an object to a position that counts from the centre of its parent.
void PutInMiddle(SceneObject& object, engine::Vector2 place)
{
    object.transform.SetLocalPosition({place.x, place.y, 0});
    auto* widget = object.GetComponent<Widget>();
    if (!widget) return;
    // Keeps the size that the object has now; it has to be read before the anchors below change.
    widget->size = widget->Area().Size();
    widget->anchor = widget->pivot = {0.5f, 0.5f};
    widget->anchorTo.reset();
    widget->touchable = false; // touches go to whatever is under it
}

} // namespace

DragDrop::DragDrop(engine::Engine& engine) : engine(engine)
{
    // Pointer also sees the end of a touch first, so a click is sent before the drop.
    engine.Get<Pointer>(); // created first, so that its OnInput runs first
}

void DragDrop::StartDrag(SceneObject& object, script::Value value, int touch)
{
    if (IsDragged(object) || !IsDown(touch)) return;
    SceneObject& screen = engine.scene.Create("DragDrop");
    screen.AddComponent<Canvas>().order = std::numeric_limits<int>::max();
    const bool isOnScreen = Canvas::Of(object);
    // The parent has to be read here, before SetParent replaces it.
    Drag drag{&object, &screen, isOnScreen ? object.Parent() : nullptr, std::move(value), touch, {}};
    object.SetActive(true);
    PutInMiddle(object, {});
    object.SetParent(&screen, false);
    Follow(drag);
    drags.push_back(std::move(drag));
}

bool DragDrop::IsDown(int touch) const
{
    // A touch can still be listed after it has ended, so finding it is not enough.
    const auto& touches = engine.input.touches;
    const auto finger = std::ranges::find(touches, touch, &engine::Touch::id);
    return finger != touches.end() && finger->phase != engine::Touch::Phase::Ended;
}

bool DragDrop::IsDragged(const SceneObject& object) const
{
    return std::ranges::any_of(drags, [&](const Drag& drag) { return drag.object.Get() == &object; });
}

void DragDrop::StopDrag(const SceneObject& object)
{
    const auto drag = std::ranges::find(drags, &object, [](const Drag& running) { return running.object.Get(); });
    if (drag == drags.end()) return;
    const Drag ended = std::move(*drag);
    drags.erase(drag);
    End(ended);
}

void DragDrop::DragPicture(const engine::Asset<Sprite>& picture, script::Value value, int touch)
{
    // The finger is checked here too: StartDrag would return without a drag, and the agent would
    // stay and block later pictures.
    if (agent || !IsDown(touch)) return;
    agent = &engine.scene.Create("Agent");
    agent->AddComponent<Widget>(picture ? picture->size : engine::Vector2());
    agent->AddComponent<Image>(picture);
    StartDrag(*agent, std::move(value), touch);
}

void DragDrop::Cancel()
{
    if (agent) StopDrag(*agent);
}

void DragDrop::OnInput()
{
    // Uses an index, because the callback of a drop may start another drag and so reallocate the
    // list.
    for (size_t i = 0; i < drags.size();) {
        if (Follow(drags[i])) {
            ++i;
            continue;
        }
        const Drag ended = std::move(drags[i]);
        drags.erase(drags.begin() + ptrdiff_t(i));
        End(ended);
        const auto& touches = engine.input.touches;
        // A finger that has ended is still listed and drops the value. If the touch has vanished
        // from the list, the drag ends without a drop.
        if (ended.object && std::ranges::find(touches, ended.touch, &engine::Touch::id) != touches.end()) Drop(ended);
    }
}

bool DragDrop::Follow(Drag& drag) const
{
    constexpr float kSlack = 10; // in canvas units; a shorter movement may still be a click
    const auto& touches = engine.input.touches;
    const auto touch = std::ranges::find(touches, drag.touch, &engine::Touch::id);
    if (!drag.object || touch == touches.end()) return false;
    drag.position = touch->position;
    auto& pointer = engine.Get<Pointer>();
    const auto start = pointer.Locate(touch->start, *drag.screen), place = pointer.Locate(drag.position, *drag.screen);
    if (start && place) {
        drag.object->transform.SetLocalPosition({place->x, place->y, 0});
        const engine::Vector2 moved = *place - *start;
        // A movement by 6, 8 has a length of exactly 10 and leaves the touch alone; 6, 9 captures
        // it, which rules out a click even if the finger comes back.
        if (std::hypot(moved.x, moved.y) > kSlack) pointer.Capture(drag.touch, *drag.screen);
    }
    return touch->phase != engine::Touch::Phase::Ended;
}

void DragDrop::End(const Drag& drag)
{
    // The object has to move out before its canvas is destroyed. If `home` is gone by now, it
    // stays there and ends with the canvas.
    if (drag.object && drag.home) {
        drag.object->SetParent(drag.home.Get(), false);
        const auto* around = drag.home->GetComponent<Widget>();
        // Locate counts from the origin of the parent, PutInMiddle from its centre. With the
        // centre at x = 200, a finger at 300 gives 100.
        const engine::Vector2 middle = around ? around->Area().At({0.5f, 0.5f}) : engine::Vector2();
        if (const auto place = engine.Get<Pointer>().Locate(drag.position, *drag.home))
            PutInMiddle(*drag.object, *place - middle);
    }
    if (drag.object.Get() == agent.Get()) agent = nullptr;
    if (drag.screen) drag.screen->Destroy();
}

void DragDrop::Drop(const Drag& drag)
{
    // At can also return an object from the scene behind the canvases, so these can accept drops
    // as well.
    for (SceneObject* object = engine.Get<Pointer>().At(drag.position); object; object = object->Parent()) {
        const auto* area = object->GetComponent<TouchArea>();
        if (!area || !area->onDrop) continue;
        engine.Get<Pointer>().Select(object);
        return CallIfSet(area->onDrop, drag.value);
    }
}

} // namespace drevan::stage
