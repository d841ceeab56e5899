#include "data/DemoTables.h"

#include "data/ConfigSchema.h"
#include "data/GameDefines.h"
#include "data/PitchAreaMgr.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <set>

using namespace drevan;

namespace {

/// Collects the numbers of an int or list field; other fields have none.
struct Collect {
    std::set<int32_t>& numbers;

    void operator()(int32_t value) { numbers.insert(value); }
    void operator()(const std::vector<int32_t>& list) { numbers.insert(list.begin(), list.end()); }
    void operator()(const auto&) {}
};

std::set<int32_t> Numbers(const Config::Table& table, std::string_view tableName, std::string_view fieldName)
{
    std::set<int32_t> numbers;
    for (const auto& schema : Config::Schema()) {
        for (const auto& field : schema.fields) {
            if (schema.name != tableName || field.name != fieldName) continue;
            for (size_t i = 0; const void* row = schema.rowAt(table, i); ++i)
                field.Visit(row, Collect{numbers});
        }
    }
    return numbers;
}

} // namespace

TEST(DemoTables, NameOnlyRowsThatExist)
{
    const auto table = DemoTables();
    ASSERT_TRUE(table);
    const struct {
        const char* table;
        const char* field;
        const char* target;
    } references[] = {
        {"PlayerSkillList", "BuffID", "PlayerBuff"},
        {"PlayerTechList", "BuffID", "PlayerBuff"},
        {"TeamStrategySkill", "BuffID", "PlayerBuff"},
        {"TeamTactic", "BuffID", "PlayerBuff"},
        {"PlayerBuff", "BuffPropID", "PropertyList"},
        {"PlayerRole", "Property_Atk", "PropertyList"},
        {"PlayerRole", "Property_Def", "PropertyList"},
        {"PlayerRole", "RoleAdapt", "PlayerRole"},
        {"TeamTactic", "TeamTacticRoutineGroupSlot1", "TeamTacticRoutineGroup"},
        {"TeamTactic", "TeamTacticRoutineGroupSlot2", "TeamTacticRoutineGroup"},
        {"TeamTactic", "TeamTacticRoutineGroupSlot3", "TeamTacticRoutineGroup"},
        {"TeamTacticRoleValue", "TacticID", "TeamTactic"},
        {"TeamTacticRoleValue", "RoleID", "PlayerRole"},
        {"TeamTacticRoutineGroup", "RoutineID", "TeamTacticRoutine"},
        {"TeamTacticRoutineGroup", "PreStep", "PropertyList"},
        {"TeamTacticRoutine", "PreStep", "PropertyList"},
        {"TeamTacticRoutine", "StrategyID", "TeamStrategySkill"},
        {"TeamBuff", "TeamTacticRoutineGroupID", "TeamTacticRoutineGroup"},
        {"TeamBuff", "ChangeTeamTacticRoutineGroupID", "TeamTacticRoutineGroup"},
        {"CoachTacticRoutine", "CoachTacticRoutine", "TeamTacticRoutineGroup"},
        {"CoachTacticRoutine", "PerfectBuff", "TeamBuff"},
        {"PlayfieldAreaDefine", "Area", "PlayfieldArea"},
    };
    for (const auto& [name, field, target] : references) {
        const std::set<int32_t> ids = Numbers(*table, target, "ID");
        const std::set<int32_t> named = Numbers(*table, name, field);
        EXPECT_FALSE(named.empty()) << name << '.' << field;
        for (const int32_t id : named)
            EXPECT_TRUE(id == 0 || ids.count(id)) << name << '.' << field << ' ' << id;
    }
}

TEST(DemoTables, HoldEveryVariable)
{
    engine::LogCapture log;
    Config::ReadVariables(*DemoTables());
    EXPECT_TRUE(log.Lines().empty());
}

TEST(DemoTables, CoverThePitchAlikeForBothSides)
{
    PitchAreaMgr::Init(*DemoTables());
    ASSERT_EQ(PitchAreaMgr::AreaCount(), 52);
    for (int64_t x = -545000; x < 550000; x += 10000) {
        for (int64_t y = -345000; y < 350000; y += 10000) {
            const int32_t area = PitchAreaMgr::GetAreaId({x, y, 0});
            EXPECT_NE(area, 0) << x << ' ' << y;
            EXPECT_EQ(PitchAreaMgr::GetAreaId({-x, -y, 0}), 53 - area) << x << ' ' << y;
        }
    }
}
