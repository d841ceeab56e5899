/*
 * Averages the frame rate over windows of about a second and counts down while the average is too
 * low. When the time runs out, Watch advises a lower frame rate first and a lower quality the next
 * time, as far as Arm has allowed them.
 */
#include "driver/FrameRateWatchdog.h"

#include <utility>

namespace drevan {

void FrameRateWatchdog::Arm(bool frameRate, bool quality)
{
    mayLowerFrameRate = frameRate;
    mayLowerQuality = quality;
    slowTimeLeft = kMaxSlowTime;
}

FrameRateWatchdog::Advice FrameRateWatchdog::Watch(double seconds, int targetFrameRate, bool isSlowMotion)
{
    if (seconds <= 0) return Advice::None;
    Count(seconds);
    if (!(mayLowerFrameRate || mayLowerQuality) || isSlowMotion) return Advice::None;
    const double minFrameRate = targetFrameRate == 60 ? 55 : 28;
    // One good average restores the full time, so only an unbroken slow stretch leads to advice.
    // Until the first window is over, currentFPS is 0 and counts as slow.
    slowTimeLeft = currentFPS >= minFrameRate ? kMaxSlowTime : slowTimeLeft - seconds;
    if (slowTimeLeft > 0) return Advice::None;
    slowTimeLeft = kMaxSlowTime;
    if (std::exchange(mayLowerFrameRate, false)) return Advice::LowerFrameRate;
    mayLowerQuality = false;
    return Advice::LowerQuality;
}

void FrameRateWatchdog::Count(double seconds)
{
    rates += 1 / seconds;
    ++frames;
    windowLeft -= seconds;
    if (windowLeft >= 0) return;
    currentFPS = rates / frames;
    windowLeft = kWindow;
    rates = frames = 0;
}

} // namespace drevan
