#pragma once

namespace drevan {

/// A watchdog that notices when the machine can't keep up with a match, and advises what to lower.
class FrameRateWatchdog {
public:
    enum class Advice { None, LowerFrameRate, LowerQuality };

    /// Sets what may still be lowered. If that is nothing, only the frame rate is measured.
    void Arm(bool frameRate, bool quality);
    /// To be called in each frame, with the time since the last one. Each piece of advice is given once.
    Advice Watch(double seconds, int targetFrameRate, bool isSlowMotion);

    /// The average frame rate of the last full second.
    double CurrentFPS() const { return currentFPS; }

private:
    static constexpr double kWindow = 1, kMaxSlowTime = 5; ///< seconds

    void Count(double seconds);

    bool mayLowerFrameRate = false, mayLowerQuality = false;
    double slowTimeLeft = kMaxSlowTime; ///< how much longer the frame rate may be too low
    double currentFPS = 0;
    double windowLeft = kWindow;
    double rates = 0; ///< sum of the frame rates in this window
    int frames = 0;
};

} // namespace drevan
