/*
 * Blends an image's alpha linearly, from a start value taken in OnStart.
 */
#include "tutorial/clips/FadeControlAsset.h"

#include "stage/screen/Image.h"
#include "tutorial/clips/FindOptional.h"

#include <cmath>

namespace drevan {

void FadeControlAsset::OnStart(const Moment& now)
{
    const auto* image = now.director.Find<stage::Image>(mask);
    from = image && fadeType == FadeType::FadeOut ? image->colour.alpha : 0;
}

void FadeControlAsset::OnFrame(const Moment& now)
{
    auto* image = now.director.Find<stage::Image>(mask);
    // A clip without length shows the target at once; for 255 that is an alpha of 1.
    if (image)
        image->colour.alpha = std::lerp(from, float(targetAlpha) / 255, length > 0 ? float(now.time / length) : 1);
}

} // namespace drevan
