#pragma once

#include <array>
#include <cstdint>

namespace drevan {

/// The lengths of a match in seconds, and where it ends before its time.
struct MatchTimes {
    int32_t total = 300;
    int32_t normal = 225; ///< without extra time
    std::array<int32_t, 2> delayingTrigger = {15, 30};
    int32_t endMinute = 0; ///< as shown; 0 when the match is played to its end
};

} // namespace drevan
