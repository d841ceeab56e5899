#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>

namespace drevan::engine {

/// The one source of time. It moves with the frames, so a test sets its own pace; in a program that runs in real time
/// the functions that any thread may call follow the machine's clocks.
class Clock {
public:
    using WallTime = std::chrono::system_clock::time_point;

    static constexpr double kFixedStep = 0.02;
    /// Frame times are rounded; what lacks less than this to be due is due.
    static constexpr double kRounding = 1e-6;

    float timeScale = 1;
    int targetFrameRate = 30;

    /// Seconds of this frame, stretched by the time scale.
    float FrameTime() const { return frameTime; }
    float UnscaledFrameTime() const { return unscaledFrameTime; }
    /// Seconds from the start to this frame, stretched by the time scale.
    double Time() const { return time; }
    double UnscaledTime() const { return unscaledTime; }
    /// Frames since the start; the first is 1.
    int64_t FrameCount() const { return frameCount; }

    /// Seconds since the start. Any thread may ask.
    double RealTime() const;
    /// The date and time. Any thread may ask.
    WallTime Now() const;
    /// Sets the date and time as long as the clock moves with the frames.
    void SetNow(WallTime now);

private:
    friend class Engine;
    void Advance(double seconds);
    void FollowMachine();

    float frameTime = 0;
    float unscaledFrameTime = 0;
    double time = 0;
    std::atomic<double> unscaledTime = 0;
    int64_t frameCount = 0;

    std::atomic<bool> followsMachine = false;
    std::chrono::steady_clock::time_point machineStart;
    std::atomic<WallTime> wallStart = std::chrono::system_clock::now();
};

} // namespace drevan::engine
