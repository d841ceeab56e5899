/*
 * Runs several timers through ten frames of 0.1 s and compares when they fire. Each callback adds
 * a letter and each frame a space, so a single string shows what ran in which frame.
 */
#include "engine/Engine.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace drevan::engine;

TEST(Timers, FireWhenDueUntilRemoved)
{
    Engine engine;
    std::string fired;
    Timer once = engine.timers.After(0.3, [&] { fired += "o"; });
    Timer thrice = engine.timers.Every(
        0.1, [&] { fired += "t"; }, 3);
    Timer untilThird;
    int left = 3;
    untilThird = engine.timers.Every(0.2, [&] {
        fired += "u";
        if (--left == 0) untilThird.Stop();
    });
    Timer replaced = engine.timers.After(0.1, [&] { fired += "never"; });
    // Replaces a pending timer, then from its own callback the timer that is just firing.
    replaced = engine.timers.After(0.7, [&] {
        fired += "r";
        replaced = engine.timers.After(0.1, [&] { fired += "s"; });
    });

    const Timer broken = engine.timers.After(0.1, [] { throw std::runtime_error("out of order"); });
    LogCapture log;

    engine.clock.timeScale = 0; // timers keep running while the game is paused
    for (int frame = 0; frame < 10; ++frame) {
        engine.Frame(0.1);
        fired += " ";
    }
    EXPECT_TRUE(log.Contains("out of order"));
    // For example, "ot" is the third frame: 0.3 s are over for both.
    EXPECT_EQ(fired, "t tu ot u  u r s   ");
    EXPECT_FALSE(once.IsRunning() || thrice.IsRunning() || untilThird.IsRunning());
}
