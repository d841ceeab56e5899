#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "script/Value.h"

#include <memory>

namespace drevan {

/// Lets scripts drag cards, one at a time. The TouchArea on which a card is dropped is notified.
class CardDragDropManager {
public:
    /// The shared instance.
    static const std::shared_ptr<CardDragDropManager>& inst();

    /// The card that is being dragged, or null.
    engine::SceneObject* dragAgent() const;
    /// Starts dragging the card itself, not a copy of it. It stays where it is dropped.
    void StartDrag(engine::SceneObject* source, script::Value sourceData, int touchId);
    void Cancel();

private:
    engine::Handle<engine::SceneObject> agent;
};

} // namespace drevan
