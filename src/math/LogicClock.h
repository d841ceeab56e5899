#pragma once

#include <atomic>
#include <cstdint>

namespace drevan {

/// The match's own time: 10 ms a tick, never tied to the wall clock. The simulation advances it, any thread reads it.
class LogicClock {
public:
    LogicClock() = default;
    ~LogicClock();

    /// The clock in force. There is always one: a fresh clock at 0 stands in when none was set.
    static LogicClock& Instance();
    /// Forgets the clock in force.
    static void Release();

    /// Starts at 0 and becomes the clock in force.
    void Reset();
    void Tick();
    uint64_t TimeMs() const { return timeMs.load(std::memory_order_relaxed); }

private:
    std::atomic<uint64_t> timeMs = 0;
};

} // namespace drevan
