/*
 * Finds or adds an object's listener, and turns selection into a callback per frame: OnSelect sets
 * a flag that OnFrame reads until OnDeselect clears it.
 */
#include "ui/EventTriggerListener.h"

#include "engine/SceneObject.h"

namespace drevan {

EventTriggerListener& EventTriggerListener::Get(engine::SceneObject& object)
{
    auto* listener = object.GetComponent<EventTriggerListener>();
    return listener ? *listener : object.AddComponent<EventTriggerListener>();
}

void EventTriggerListener::OnSelect()
{
    isSelected = true;
    stage::CallIfSet(onSelect, Object());
}

void EventTriggerListener::OnFrame()
{
    if (isSelected) stage::CallIfSet(onUpdateSelect, Object());
}

} // namespace drevan
