#pragma once

#include <array>
#include <cstdint>

namespace drevan {

/// The durations of a match in seconds, and the minute at which it is cut short.
struct MatchTimes {
    int32_t total = 300;
    int32_t normal = 225; ///< without extra time
    /// How long a goalkeeper may hold the ball, and a team keep it in its own half; 0 for no limit.
    std::array<int32_t, 2> delayingTrigger = {15, 30};
    int32_t endMinute = 0; ///< on the match clock; 0 if the match isn't cut short
};

} // namespace drevan
