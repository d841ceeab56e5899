#pragma once

#include <atomic>
#include <cstdint>

namespace drevan {

/// The match time: 10 ms per tick, independent of the wall clock. The simulation advances it, any thread may read it.
class LogicClock {
public:
    LogicClock() = default;
    ~LogicClock();

    /// Returns the current clock. If there is none, a substitute that is reset to 0 takes its place.
    static LogicClock& Instance();
    /// Removes the current clock, whichever it is.
    static void Release();

    /// Sets the time to 0 and makes this the current clock.
    void Reset();
    void Tick();
    uint64_t TimeMs() const { return timeMs.load(std::memory_order_relaxed); }

private:
    std::atomic<uint64_t> timeMs = 0;
};

} // namespace drevan
