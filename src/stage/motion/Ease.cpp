/*
 * Computes easing curves, one formula for each, and turns numbers from outside into curves after
 * checking their range.
 */
#include "stage/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace drevan::stage {

Ease ToEase(int number)
{
    return number >= 0 && number < int(NamesOf(Ease{}).size()) ? static_cast<Ease>(number) : Ease::Linear;
}

float Eased(Ease ease, float t)
{
    constexpr float kBack = 1.7f; // overshoots by about a tenth
    switch (ease) {
    case Ease::Linear: return t;
    case Ease::InQuad: return t * t;
    case Ease::OutQuad: return t * (2 - t);
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    case Ease::InOutSine: return (1 - std::cos(t * std::numbers::pi_v<float>)) / 2;
    case Ease::InBack: return t * t * ((kBack + 1) * t - kBack);
    // InBack turned round: at 0.5, InBack gives 0.25 * (1.35 - 1.7) = -0.0875, so OutBack gives
    // 1.0875.
    case Ease::OutBack: return 1 - Eased(Ease::InBack, 1 - t);
    }
    return t;
}

} // namespace drevan::stage
