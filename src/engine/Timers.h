#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace drevan::engine {

class Clock;

/// Holds a running timer: destroying it, stopping it or putting another in its place removes the timer.
class [[nodiscard]] Timer {
public:
    Timer() = default;
    Timer(Timer&&) = default;
    Timer& operator=(Timer&& other)
    {
        Stop();
        state = std::move(other.state);
        return *this;
    }
    ~Timer() { Stop(); }

    void Stop();
    bool IsRunning() const;

private:
    friend class Timers;
    struct State;
    std::shared_ptr<State> state;
};

/// Calls back after a time or again and again, on the main thread. Timers run on unscaled time, so they go on while the
/// game stands still. A callback may stop or replace any timer, its own too.
class Timers {
public:
    explicit Timers(const Clock& clock) : clock(clock) {}

    Timer After(double seconds, std::function<void()> callback) { return Every(seconds, std::move(callback), 1); }
    /// At most once a frame; for ever when times is 0.
    Timer Every(double seconds, std::function<void()> callback, int times = 0);

private:
    friend class Engine;
    void Frame();

    const Clock& clock;
    std::vector<std::shared_ptr<Timer::State>> timers;
};

} // namespace drevan::engine
