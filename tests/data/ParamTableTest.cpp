/*
 * Checks that ParamTable falls back to defaults, keeps the order of insertion and reads whole
 * numbers from texts.
 */
#include "data/ParamTable.h"
#include "data/AssistSettings.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(ParamTable, LooksUpWithDefaultsAndKeepsItsOrder)
{
    ParamTable table;
    EXPECT_EQ(table.GetFix("z"), 0);
    EXPECT_EQ(table.GetFix("z", SFix::kHalf), SFix::kHalf);
    table.SetFix("z", 1);
    table.SetFix("a", 2);
    table.SetFix("z", 3);
    EXPECT_EQ(table.GetFix("z", SFix::kHalf), 3);

    // The old entry must be gone after the assignment, and z stays first although it was set again
    // last.
    ParamTable copy;
    copy.SetFix("only here", 1);
    copy = table;
    std::string names;
    for (const auto& [name, value] : copy.FixValues())
        names += name;
    EXPECT_EQ(names, "za");
}

TEST(ParamTable, ReadsWholeNumbersFromTexts)
{
    ParamTable& table = AssistSettings::Instance().Params;
    EXPECT_EQ(table.GetInt("count", 16), 16);
    table.stringValues.Set("count", "-8");
    EXPECT_EQ(table.GetInt("count", 16), -8);
    table.stringValues.Set("count", "8 or so");
    engine::LogCapture log;
    EXPECT_EQ(table.GetInt("count", 16), 16);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    // The table belongs to a shared singleton, so count must not stay for later tests.
    table.ClearStrings();
}
