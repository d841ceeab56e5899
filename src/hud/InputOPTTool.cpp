/*
 * Applies numbers typed into text fields to the stick and the swipe areas while the game runs.
 * OnStart attaches a handler to each field it finds, and the handlers test `stick` on every
 * change, so edits made before Init have no effect.
 */
#include "hud/InputOPTTool.h"

#include "engine/SceneObject.h"
#include "hud/TouchJoystick.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/SwipeArea.h"
#include "stage/screen/TextField.h"

#include <cmath>
#include <cstdlib>
#include <functional>

namespace drevan {

void InputOPTTool::OnStart()
{
    const auto listen = [this](const char* name, std::function<void(float)> apply) {
        engine::SceneObject* object = Object().FindBelow(name);
        auto* field = object ? object->GetComponent<stage::TextField>() : nullptr;
        if (!field) return;
        object->SetActive(true);
        field->onChange = [this, field, apply = std::move(apply)] {
            // Reads the leading number only: "12x" gives 12, and an empty field gives 0. Infinity
            // and NaN become 0 below.
            const float value = std::strtof(field->text.c_str(), nullptr);
            if (stick) apply(std::isfinite(value) ? value : 0);
        };
    };
    listen("JoyStickInput", [this](float value) { stick->SetInputRadius(value); });
    listen("JoyStickDrag", [this](float value) { stick->SetDragRadius(value); });
    listen("SwipeInput", [this](float value) { SetLeastSwipe(value); });
}

void InputOPTTool::SetLeastSwipe(float least) const
{
    const stage::Canvas* canvas = stage::Canvas::Of(stick->Object());
    if (!canvas) return;
    // Reaches every swipe area below the stick's canvas, not just the stick's own.
    for (stage::SwipeArea* area : canvas->Object().GetComponentsBelow<stage::SwipeArea>())
        area->least = least;
}

} // namespace drevan
