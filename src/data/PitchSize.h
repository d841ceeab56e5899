#pragma once

#include <cstdint>

namespace drevan {

/// The dimensions of a pitch in 0.1 mm. The widths of the pitch and its penalty areas are measured along the pitch,
/// their heights across it.
struct PitchSize {
    int64_t width = 1100000, height = 700000;
    int64_t penaltyAreaWidth = 160000, penaltyAreaHeight = 400000;
    int64_t penaltyPoint = 110000; ///< distance from the goal line
    int64_t goalWidth = 73200, goalHeight = 24400, goalDepth = 22400;
    /// Distance from the halfway line beyond which an attack counts as near the goal. No period ends during such an
    /// attack.
    int64_t criticalWidth = 250000;
};

} // namespace drevan
