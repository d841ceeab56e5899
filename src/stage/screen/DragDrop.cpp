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
    widget->size = widget->Area().Size();
    widget->anchor = widget->pivot = {0.5f, 0.5f};
    widget->anchorTo.reset();
    widget->touchable = false; // touches go to whatever is under it
}

} // namespace

DragDrop::DragDrop(engine::Engine& engine) : engine(engine)
{
    engine.Get<Pointer>(); // created first, so that its OnInput runs first
}

void DragDrop::Carry(SceneObject& object, script::Value what, int touch)
{
    if (IsCarried(object)) return;
    SceneObject& screen = engine.scene.Create("DragDrop");
    screen.AddComponent<Canvas>().order = std::numeric_limits<int>::max();
    const bool isOnScreen = Canvas::Of(object);
    Load load{&object, &screen, isOnScreen ? object.Parent() : nullptr, std::move(what), touch, {}};
    object.SetActive(true);
    PutInMiddle(object, {});
    object.SetParent(&screen, false);
    if (!Follow(load)) return End(load);
    loads.push_back(std::move(load));
}

bool DragDrop::IsCarried(const SceneObject& object) const
{
    return std::ranges::any_of(loads, [&](const Load& load) { return load.object.Get() == &object; });
}

void DragDrop::LetGo(const SceneObject& object)
{
    const auto load = std::ranges::find(loads, &object, [](const Load& one) { return one.object.Get(); });
    if (load == loads.end()) return;
    const Load ended = std::move(*load);
    loads.erase(load);
    End(ended);
}

void DragDrop::DragPicture(const engine::Asset<Sprite>& picture, script::Value what, int touch)
{
    if (agent) return;
    agent = &engine.scene.Create("Agent");
    agent->AddComponent<Widget>(picture ? picture->size : engine::Vector2());
    agent->AddComponent<Image>(picture);
    Carry(*agent, std::move(what), touch);
}

void DragDrop::Cancel()
{
    if (agent) LetGo(*agent);
}

void DragDrop::OnInput()
{
    for (size_t i = 0; i < loads.size();) {
        if (Follow(loads[i])) {
            ++i;
            continue;
        }
        const Load ended = std::move(loads[i]);
        loads.erase(loads.begin() + ptrdiff_t(i));
        End(ended);
        const auto& touches = engine.input.touches;
        if (ended.object && std::ranges::find(touches, ended.touch, &engine::Touch::id) != touches.end()) Drop(ended);
    }
}

bool DragDrop::Follow(Load& load) const
{
    constexpr float kSlack = 10; // in canvas units; a shorter movement may still be a click
    const auto& touches = engine.input.touches;
    const auto touch = std::ranges::find(touches, load.touch, &engine::Touch::id);
    if (!load.object || touch == touches.end()) return false;
    load.place = touch->place;
    auto& pointer = engine.Get<Pointer>();
    const auto start = pointer.Locate(touch->start, *load.screen), place = pointer.Locate(load.place, *load.screen);
    if (start && place) {
        load.object->transform.SetLocalPosition({place->x, place->y, 0});
        const engine::Vector2 way = *place - *start;
        if (std::hypot(way.x, way.y) > kSlack) pointer.Capture(load.touch, *load.screen);
    }
    return touch->phase != engine::Touch::Phase::Ended;
}

void DragDrop::End(const Load& load)
{
    if (load.object && load.home) {
        load.object->SetParent(load.home.Get(), false);
        const auto* around = load.home->GetComponent<Widget>();
        const engine::Vector2 middle = around ? around->Area().At({0.5f, 0.5f}) : engine::Vector2();
        if (const auto place = engine.Get<Pointer>().Locate(load.place, *load.home))
            PutInMiddle(*load.object, *place - middle);
    }
    if (load.object.Get() == agent.Get()) agent = nullptr;
    if (load.screen) load.screen->Destroy();
}

void DragDrop::Drop(const Load& load)
{
    for (SceneObject* object = engine.Get<Pointer>().At(load.place); object; object = object->Parent()) {
        const auto* area = object->GetComponent<TouchArea>();
        if (!area || !area->onDrop) continue;
        engine.Get<Pointer>().Select(object);
        return CallIfSet(area->onDrop, load.what);
    }
}

} // namespace drevan::stage
