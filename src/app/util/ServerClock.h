#pragma once

#include "engine/Clock.h"

#include <chrono>
#include <cstdint>

namespace drevan {

/// Continues the server's time from the last Sync, and knows when the daily reset is due: at midnight in the server's
/// time zone. Times are in seconds since 1970.
class ServerClock {
public:
    explicit ServerClock(const engine::Clock& clock) : clock(clock) {}

    void Sync(int64_t serverSeconds);
    int64_t Now() const { return serverTime + static_cast<int64_t>(clock.RealTime() - realTimeAtSync); }
    int64_t SecondsSinceSync() const { return Now() - serverTime; }
    int64_t NextReset() const { return nextReset; }
    /// Seconds by which this machine's clock is ahead of the server's.
    int64_t Offset() const { return offset; }

    static std::chrono::sys_seconds ToDate(int64_t seconds)
    {
        return std::chrono::sys_seconds(std::chrono::seconds(seconds));
    }
    /// The local time in the server's time zone.
    std::chrono::local_seconds ServerLocalNow() const;

    int zoneHours = 0; ///< the server's offset from UTC; a change affects NextReset from the next Sync on

private:
    const engine::Clock& clock;
    int64_t serverTime = 0, offset = 0, nextReset = 0;
    double realTimeAtSync = 0;
};

} // namespace drevan
