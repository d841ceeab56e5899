#pragma once

#include "engine/Engine.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Slider.h"

namespace drevan {

/// A slider that knows whether it has the focus, which it gets when the user presses it.
class CustomSlider : public stage::Slider {
public:
    bool Selected = false;

protected:
    void OnPress(stage::TouchEvent& event) override
    {
        GetEngine().Get<stage::Pointer>().Select(&Object());
        Slider::OnPress(event);
    }
    void OnSelect() override { Selected = true; }
    void OnDeselect() override { Selected = false; }
};

} // namespace drevan
