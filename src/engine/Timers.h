#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace drevan::engine {

class Clock;

/// The owner of a running timer. The timer ends when this object is stopped, destroyed or replaced.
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

/// Calls functions on the main thread, once or repeatedly. Timers run on unscaled time, so they keep running while the
/// game is paused. A callback may stop or replace any timer, including its own.
class Timers {
public:
    explicit Timers(const Clock& clock) : clock(clock) {}

    Timer After(double seconds, std::function<void()> callback) { return Every(seconds, std::move(callback), 1); }
    /// Calls back `times` times, or until the timer is stopped if `times` is 0, and at most once a frame.
    Timer Every(double seconds, std::function<void()> callback, int times = 0);

private:
    friend class Engine;
    void Frame();

    const Clock& clock;
    std::vector<std::shared_ptr<Timer::State>> timers;
};

} // namespace drevan::engine
