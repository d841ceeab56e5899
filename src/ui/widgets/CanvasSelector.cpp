/*
 * Selects an option by its number, either by activating one child and deactivating the others, or
 * by passing the number on to the selectors on all children. A group stores no index of its own:
 * it reports that of the first child with a selector.
 */
#include "ui/widgets/CanvasSelector.h"

#include "engine/SceneObject.h"

namespace drevan {

void CanvasChildSelector::SetIndex(int i)
{
    index = i;
    int number = 0;
    // An index without a child, such as -1, hides them all.
    for (const auto& child : Object().Children())
        child->SetActive(number++ == index);
}

int CanvasChildSelector::Count() const { return int(Object().Children().size()); }

CanvasSelector* CanvasSelectorGroup::First() const
{
    for (const auto& child : Object().Children())
        if (auto* selector = child->GetComponent<CanvasSelector>()) return selector;
    return nullptr;
}

int CanvasSelectorGroup::Index() const { return First() ? First()->Index() : 0; }
int CanvasSelectorGroup::Count() const { return First() ? First()->Count() : 0; }

void CanvasSelectorGroup::SetIndex(int i)
{
    for (const auto& child : Object().Children())
        if (auto* selector = child->GetComponent<CanvasSelector>()) selector->SetIndex(i);
}

} // namespace drevan
