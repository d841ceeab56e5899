/*
 * Keeps one process-wide pointer to the current clock, which Reset sets and which Instance falls
 * back from to a static clock.
 */
#include "math/LogicClock.h"

namespace drevan {

namespace {
constexpr uint64_t kTickMs = 10;
std::atomic<LogicClock*> current = nullptr;
LogicClock standIn;
} // namespace

LogicClock::~LogicClock()
{
    LogicClock* self = this;
    // Clears the pointer only if it still refers to this clock, so destroying an old clock leaves
    // its successor current.
    current.compare_exchange_strong(self, nullptr);
}

LogicClock& LogicClock::Instance()
{
    if (LogicClock* clock = current) return *clock;
    standIn.Reset();
    return standIn;
}

void LogicClock::Release() { current = nullptr; }

void LogicClock::Reset()
{
    timeMs = 0;
    current = this;
}

void LogicClock::Tick() { timeMs.store(TimeMs() + kTickMs, std::memory_order_relaxed); }

} // namespace drevan
