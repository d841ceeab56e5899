/*
 * Checks that a line which repeats is printed only at its 1st, 10th and 100th time.
 */
#include "engine/Log.h"

#include <gtest/gtest.h>

using drevan::engine::Log;
using drevan::engine::LogLevel;

TEST(Log, CountsALineThatRepeats)
{
    testing::internal::CaptureStderr();
    Log::Error("flood");
    // The numbers differ but count as one line: number 9 is the 10th, number 99 the 100th, and the
    // last 50 stay silent.
    for (int i = 0; i < 150; ++i)
        Log::Write(LogLevel::Error, "drop", std::to_string(i) + " ");
    Log::Error("flood");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "error: flood\nerror: 0 drop\nerror: 9 drop (10 times)\nerror: 99 drop (100 times)\nerror: flood\n");
}
