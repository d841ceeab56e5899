#pragma once

#include "stage/screen/Slider.h"

namespace drevan {

/// A slider that knows whether a person holds it.
class CustomSlider : public stage::Slider {
public:
    bool Selected = false;

protected:
    void OnSelect() override { Selected = true; }
    void OnDeselect() override { Selected = false; }
};

} // namespace drevan
