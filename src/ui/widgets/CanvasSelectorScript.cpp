/*
 * Makes the selectors available to scripts. The members are registered for the base class only.
 * Index, SetIndex and Count are virtual, so a script that uses them on a derived selector still
 * reaches that selector's own version.
 */
#include "script/Class.h"
#include "ui/widgets/CanvasSelector.h"

namespace drevan {

void RegisterCanvasSelector(script::State& state)
{
    script::Class<CanvasSelector>(state, "CanvasSelector")
        .Base<engine::Component>()
        .Function("NextValue", &CanvasSelector::NextValue)
        .Function("Toggle", &CanvasSelector::Toggle)
        .Property("index", &CanvasSelector::Index, &CanvasSelector::SetIndex)
        .Property("Count", &CanvasSelector::Count);
    script::Class<CanvasChildSelector>(state, "CanvasChildSelector").Base<CanvasSelector>();
    script::Class<CanvasSelectorGroup>(state, "CanvasSelectorGroup").Base<CanvasSelector>();
}

} // namespace drevan
