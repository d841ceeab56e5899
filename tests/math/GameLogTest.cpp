/*
 * Checks that Error writes a stamped line where Log writes none, and that a LogicClock serves as
 * the shared instance until Release.
 */
#include "math/GameLog.h"
#include "engine/Log.h"
#include "math/LogicClock.h"

#include <gtest/gtest.h>

#include <regex>

using namespace drevan;

TEST(GameLog, WritesOnlyErrorsAndStampsThem)
{
    engine::LogCapture log;
    GameLog::Log("x={0}", 1);
    GameLog::Error("x={0}", 5);
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_EQ(log.Lines()[0].level, engine::LogLevel::Error);
    EXPECT_TRUE(
        std::regex_match(log.Lines()[0].text, std::regex(R"( \[ \d{1,2}-\d{1,2} \d\d:\d\d:\d\d\.\d{3} \]x=5)")));
}

TEST(LogicClock, CountsTicksAndReplacesTheInstance)
{
    // An instance left by an earlier test would spoil the 0 below.
    LogicClock::Release();
    EXPECT_EQ(LogicClock::Instance().TimeMs(), 0u);

    LogicClock clock;
    clock.Reset();
    // 540000 ticks of 10 ms make 5400000 ms. Only the local clock ticks, yet Instance() reads its
    // time.
    for (int i = 0; i < 540000; ++i)
        clock.Tick();
    EXPECT_EQ(LogicClock::Instance().TimeMs(), 5400000u);

    LogicClock::Release();
    EXPECT_EQ(LogicClock::Instance().TimeMs(), 0u);
}
