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
        const auto* look = child->GetComponent<OnPages>();
        if (look && (look->of.empty() ? isNearest : look->of == name))
            child->SetActive(std::ranges::count(look->pages, selected) > 0);
        Show(*child, isNearest && !child->GetComponent<Pages>());
    }
}

} // namespace drevan::stage
