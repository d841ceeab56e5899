#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "script/Value.h"

#include <memory>

namespace drevan {

/// Lets scripts carry cards, one at a time. What one is dropped on hears of it by its TouchArea.
class CardDragDropManager {
public:
    /// The one that all share.
    static const std::shared_ptr<CardDragDropManager>& inst();

    /// The card that is carried, or null.
    engine::SceneObject* dragAgent() const;
    /// The card itself, such as a copy that the script has made. It stays where it is let go.
    void StartDrag(engine::SceneObject* source, script::Value sourceData, int touchId);
    void Cancel();

private:
    engine::Handle<engine::SceneObject> agent;
};

} // namespace drevan
