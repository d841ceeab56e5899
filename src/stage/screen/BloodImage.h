#pragma once

#include "stage/screen/Image.h"

namespace drevan::stage {

/// The fill of a progress bar, whose picture is cropped at the bar's value instead of being squeezed. Has to be two
/// levels below its Slider.
class BloodImage : public Image {
public:
    void Draw(DrawList& list) override;
};

} // namespace drevan::stage
