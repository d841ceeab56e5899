/*
 * Switches objects on or off according to their OnPages, on creation and when Select picks another
 * page.
 */
#include "stage/screen/Pages.h"

#include "engine/SceneObject.h"
#include "stage/screen/TouchEvent.h"

#include <algorithm>

namespace drevan::stage {

void Pages::Select(int page)
{
    if (page == selected) return;
    selected = page;
    Show(Object(), true);
    CallIfSet(onChange, page);
}

void Pages::Show(const engine::SceneObject& object, bool isNearest)
{
    for (const auto& child : object.Children()) {
        const auto* onPages = child->GetComponent<OnPages>();
        if (onPages && (onPages->of.empty() ? isNearest : onPages->of == name))
            child->SetActive(std::ranges::count(onPages->pages, selected) > 0);
        // Below another Pages, only objects that give this one's name still match. The object
        // holding the other one was still tested as ours.
        Show(*child, isNearest && !child->GetComponent<Pages>());
    }
}

} // namespace drevan::stage
