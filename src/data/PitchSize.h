#pragma once

#include <cstdint>

namespace drevan {

/// The sizes of a pitch in 0.1 mm: width along it, height across it.
struct PitchSize {
    int64_t width = 1100000, height = 700000;
    int64_t penaltyAreaWidth = 160000, penaltyAreaHeight = 400000;
    int64_t penaltyPoint = 110000; ///< from the goal line
    int64_t goalWidth = 73200, goalHeight = 24400, goalDepth = 22400;
    int64_t criticalWidth = 250000;
};

} // namespace drevan
