/*
 * Registers the drag manager for scripts. `dragging` is derived from dragAgent, so the two agree.
 * Scripts can use the shared `inst` or construct a manager of their own.
 */
#include "script/Class.h"
#include "ui/widgets/CardDragDropManager.h"

namespace drevan {

void RegisterCardDragDropManager(script::State& state)
{
    using Cards = CardDragDropManager;
    script::Class<Cards>(state, "CardDragDropManager")
        .Constructor<>()
        .StaticProperty("inst", &Cards::inst)
        .Property("dragAgent", &Cards::dragAgent)
        .Property("dragging", [](const Cards& cards) { return cards.dragAgent() != nullptr; })
        .Function("StartDrag", &Cards::StartDrag)
        .Function("Cancel", &Cards::Cancel);
}

} // namespace drevan
