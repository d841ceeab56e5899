#include "hud/PartColumn.h"

#include "engine/SceneObject.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <utility>

namespace drevan {

void PartColumn::Arrange(float seconds)
{
    constexpr float kGap = 8, kPace = 15; // kPace: share of the remaining distance per second
    float place = top;
    for (auto& [widget, wasVisible] : parts) {
        engine::SceneObject& object = widget->Object();
        const bool isVisible = object.IsActive();
        const float share = std::exchange(wasVisible, isVisible) ? std::min(kPace * seconds, 1.0f) : 1;
        if (!isVisible) continue;
        engine::Vector3 now = object.transform.LocalPosition();
        now.y += (-place - now.y) * share;
        object.transform.SetLocalPosition(now);
        place += widget->size.y + kGap;
    }
}

} // namespace drevan
