#include "stage/screen/DragDrop.h"

#include "engine/Engine.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/TouchArea.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace drevan::stage {

using engine::SceneObject;

DragDrop::DragDrop(engine::Engine& engine) : engine(engine)
{
    engine.Get<Pointer>(); // tells first who was touched
}

void DragDrop::Start(const engine::Asset<Sprite>& picture, script::Value what, int touch)
{
    if (agent) return;
    SceneObject& screen = engine.scene.Create("DragDrop");
    screen.AddComponent<Canvas>().order = std::numeric_limits<int>::max();
    agent = &engine.scene.Create("Agent", &screen);
    agent->AddComponent<Widget>(picture ? picture->size : engine::Vector2()).touchable = false; // what lies below is
    agent->AddComponent<Image>(picture);
    carried = std::move(what);
    carrier = touch;
    OnInput();
}

void DragDrop::Cancel()
{
    if (agent) agent->Parent()->Destroy();
    agent = nullptr;
    carried = {};
}

void DragDrop::OnInput()
{
    if (!agent) return;
    const auto& touches = engine.input.touches;
    const auto touch = std::ranges::find(touches, carrier, &engine::Touch::id);
    if (touch == touches.end()) return Cancel();
    if (touch->phase == engine::Touch::Phase::Ended) return Drop(touch->place);
    if (const auto place = engine.Get<Pointer>().Locate(touch->place, *agent->Parent()))
        agent->transform.SetLocalPosition({place->x, place->y, 0});
}

void DragDrop::Drop(engine::Vector2 place)
{
    const script::Value what = carried;
    Cancel();
    for (SceneObject* object = engine.Get<Pointer>().At(place); object; object = object->Parent()) {
        const auto* area = object->GetComponent<TouchArea>();
        if (!area || !area->onDrop) continue;
        engine.Get<Pointer>().Select(object);
        return Tell(area->onDrop, what);
    }
}

} // namespace drevan::stage
