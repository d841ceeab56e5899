#pragma once

#include "stage/screen/Image.h"

namespace drevan::stage {

/// The filling of a bar that is cut off where the bar ends, not squeezed. It lies two levels below its Slider.
class BloodImage : public Image {
public:
    void Draw(DrawList& list) override;
};

} // namespace drevan::stage
