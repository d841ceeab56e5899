/*
 * Reads positions back by time. GetValue looks at the time minus the delay, interpolates linearly
 * between the samples around it and takes the nearest sample outside their range, or zero if there
 * is none.
 */
#include "math/StampedHistory.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(PositionHistory, ShowsPositionsBetweenItsSamples)
{
    PositionHistory history;
    EXPECT_EQ(history.GetValue(100, 0), IntVector3::Zero);
    history.Add({1, 2, 3}, 50);
    EXPECT_EQ(history.GetValue(10, 0), IntVector3(1, 2, 3));

    history.Clear();
    history.Add({0, 0, 0}, 100);
    history.Add({10000, 0, 0}, 200);
    history.Add({55555, 0, 0}, 200); // ignored, since the stamp is the same
    // Time 210 with delay 60 reads 150, halfway between 0 and 10000. A delay longer than the time,
    // as in 10 and 60, gives the oldest sample.
    struct {
        uint64_t time, delay;
        int64_t x;
    } const cases[] = {{50, 0, 0},      {100, 0, 0},     {150, 0, 5000}, {200, 0, 10000},
                       {250, 0, 10000}, {210, 60, 5000}, {10, 60, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(history.GetValue(c.time, c.delay), IntVector3(c.x, 0, 0)) << c.time;

    // Only the last three samples are kept.
    history.Add({20000, 0, 0}, 300);
    history.Add({30000, 0, 0}, 400);
    EXPECT_EQ(history.GetValue(150, 0), IntVector3(10000, 0, 0));
    EXPECT_EQ(history.GetValue(350, 0), IntVector3(25000, 0, 0));
}
