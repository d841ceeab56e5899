/*
 * Adds each frame's length to the scaled and unscaled totals. The date is a stored start plus
 * unscaled time until FollowMachine switches RealTime and Now to the machine's clocks.
 */
#include "engine/Clock.h"

namespace drevan::engine {

using MachineClock = std::chrono::steady_clock;

void Clock::Advance(double seconds)
{
    unscaledFrameTime = static_cast<float>(seconds);
    frameTime = unscaledFrameTime * timeScale;
    time += seconds * timeScale;
    unscaledTime = unscaledTime + seconds;
    ++frameCount;
}

void Clock::FollowMachine()
{
    // Backdated by the unscaled time so far, so that RealTime goes on without a jump: after 2 s of
    // frames it continues from 2. It must be set before the flag, which other threads test first.
    machineStart = MachineClock::now() -
                   std::chrono::duration_cast<MachineClock::duration>(std::chrono::duration<double>(unscaledTime));
    followsMachine = true;
}

double Clock::RealTime() const
{
    if (!followsMachine) return unscaledTime;
    return std::chrono::duration<double>(MachineClock::now() - machineStart).count();
}

Clock::WallTime Clock::Now() const
{
    if (followsMachine) return std::chrono::system_clock::now();
    return wallStart.load() +
           std::chrono::duration_cast<WallTime::duration>(std::chrono::duration<double>(unscaledTime));
}

void Clock::SetNow(WallTime now)
{
    wallStart = now - std::chrono::duration_cast<WallTime::duration>(std::chrono::duration<double>(unscaledTime));
}

} // namespace drevan::engine
