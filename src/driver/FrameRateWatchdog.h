#pragma once

namespace drevan {

/// Notices when a machine can't keep up with a match, and says what would help.
class FrameRateWatchdog {
public:
    enum class Advice { None, LowerFrameRate, LowerQuality };

    /// What may still be lowered; with neither it only counts.
    void Arm(bool frameRate, bool quality);
    /// To be called in each frame, with the time since the last one. Each advice comes once.
    Advice Watch(double seconds, int targetFrameRate, bool isSlowMotion);

    /// Frames a second, lately.
    double CurrentFPS() const { return currentFPS; }

private:
    static constexpr double kWindow = 1, kPatience = 5; ///< seconds

    void Count(double seconds);

    bool mayLowerFrameRate = false, mayLowerQuality = false;
    double patience = kPatience;
    double currentFPS = 0;
    double windowLeft = kWindow;
    double rates = 0; ///< their sum in this window
    int frames = 0;
};

} // namespace drevan
