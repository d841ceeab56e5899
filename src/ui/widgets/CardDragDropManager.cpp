/*
 * Passes drags on to stage::DragDrop and remembers the dragged object in `agent`. The handle isn't
 * cleared when a drag ends. Instead, dragAgent asks DragDrop whether the object is still being
 * dragged, and StartDrag and Cancel rely on its answer.
 */
#include "ui/widgets/CardDragDropManager.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "stage/screen/DragDrop.h"

namespace drevan {

namespace {

stage::DragDrop& GetDragDrop() { return engine::Engine::Current().Get<stage::DragDrop>(); }

} // namespace

const std::shared_ptr<CardDragDropManager>& CardDragDropManager::inst()
{
    static const auto shared = std::make_shared<CardDragDropManager>();
    return shared;
}

engine::SceneObject* CardDragDropManager::dragAgent() const
{
    return agent && GetDragDrop().IsDragged(*agent) ? agent.Get() : nullptr;
}

void CardDragDropManager::StartDrag(engine::SceneObject* source, script::Value sourceData, int touchId)
{
    if (!source) return engine::Log::Error("脱拽复制的对象为空");
    // A new drag is ignored while another one is going on.
    if (dragAgent()) return;
    agent = source;
    GetDragDrop().StartDrag(*source, std::move(sourceData), touchId);
}

void CardDragDropManager::Cancel()
{
    if (engine::SceneObject* card = dragAgent()) GetDragDrop().StopDrag(*card);
}

} // namespace drevan
