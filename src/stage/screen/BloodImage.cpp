/*
 * Before drawing, sets to.x to the slider's value as a fraction of its range.
 */
#include "stage/screen/BloodImage.h"

#include "engine/SceneObject.h"
#include "stage/screen/Slider.h"

#include <algorithm>

namespace drevan::stage {

void BloodImage::Draw(DrawList& list)
{
    const engine::SceneObject* fill = Object().Parent();
    const engine::SceneObject* bar = fill ? fill->Parent() : nullptr;
    const auto* slider = bar ? bar->GetComponent<Slider>() : nullptr;
    // From 0 to 200, a value of 50 gives 0.25. Equal limits would divide by zero, so to.x is left
    // alone.
    if (slider && slider->most != slider->least)
        to.x = std::clamp((slider->value - slider->least) / (slider->most - slider->least), 0.0f, 1.0f);
    Image::Draw(list);
}

} // namespace drevan::stage
