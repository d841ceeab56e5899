#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>

namespace drevan::engine {

/// The application's only source of time. It advances with the frames, so a test sets its own pace. Once Engine::Run
/// plays in real time, RealTime and Now follow the machine's clocks.
class Clock {
public:
    using WallTime = std::chrono::system_clock::time_point;

    static constexpr double kFixedStep = 0.02;
    /// The tolerance for rounding errors: whatever would be due within this time is due now.
    static constexpr double kRounding = 1e-6;

    float timeScale = 1;
    int targetFrameRate = 30;

    /// The length of this frame in seconds of scaled time.
    float FrameTime() const { return frameTime; }
    float UnscaledFrameTime() const { return unscaledFrameTime; }
    /// Seconds of scaled time from the start to this frame.
    double Time() const { return time; }
    double UnscaledTime() const { return unscaledTime; }
    /// Frames since the start; the first is 1.
    int64_t FrameCount() const { return frameCount; }

    /// Seconds of unscaled time since the start. May be called on any thread.
    double RealTime() const;
    /// The date and time. May be called on any thread.
    WallTime Now() const;
    /// Sets the date and time. Has no effect once Engine::Run plays in real time.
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
