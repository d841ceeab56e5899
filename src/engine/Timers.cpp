/*
 * Keeps a list of shared timer states and calls those that are due once a frame. Every adds a
 * state and returns a Timer that shares it; stopping that Timer only clears `running`, and Frame
 * drops the state later.
 */
#include "engine/Timers.h"

#include "engine/Clock.h"
#include "engine/Log.h"

namespace drevan::engine {

struct Timer::State {
    std::function<void()> callback;
    double interval;
    double due;
    int timesLeft; ///< 0 if the timer never ends
    bool running = true;
};

void Timer::Stop()
{
    if (state) state->running = false;
    state.reset();
}

bool Timer::IsRunning() const { return state && state->running; }

Timer Timers::Every(double seconds, std::function<void()> callback, int times)
{
    Timer timer;
    const double due = clock.UnscaledTime() + seconds;
    timer.state = std::make_shared<Timer::State>(Timer::State{std::move(callback), seconds, due, times});
    timers.push_back(timer.state);
    return timer;
}

void Timers::Frame()
{
    const double now = clock.UnscaledTime();
    const size_t count = timers.size(); // timers that a callback adds begin with the next frame
    for (size_t i = 0; i < count; ++i) {
        // The copy keeps the state valid if the callback adds a timer and the vector reallocates.
        const std::shared_ptr<Timer::State> timer = timers[i];
        if (!timer->running || now + Clock::kRounding < timer->due) continue;
        timer->due += timer->interval;
        // With interval 0.1, due 1.0 and now 1.35, due becomes 1.1 and then 1.45, so missed calls
        // aren't made up for.
        if (timer->due < now) timer->due = now + timer->interval; // the frame was longer than the interval
        // Counted before the call, so a callback that throws still uses up its turn.
        if (timer->timesLeft > 0 && --timer->timesLeft == 0) timer->running = false;
        try {
            timer->callback();
        } catch (...) {
            Log::Exception("A timer");
        }
    }
    std::erase_if(timers, [](const auto& timer) { return !timer->running; });
}

} // namespace drevan::engine
