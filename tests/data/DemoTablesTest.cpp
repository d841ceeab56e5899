/*
 * Checks the demonstration content itself: IDs and text keys in the tables must lead to existing
 * rows and texts, each variable must be present, and the pitch areas must cover the field. Values
 * gathers a column by table and field name through Config::Schema, with Collect picking out the
 * values of the wanted type. The tests compare these sets, so a new reference or text field only
 * needs another line in a list.
 */
#include "data/DemoTables.h"
#include "data/ConfigMgr.h"

#include "data/ConfigSchema.h"
#include "data/GameDefines.h"
#include "data/PitchAreaMgr.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "Folders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace drevan;

namespace {

/// Collects the values of a field, or the elements of a list. Ignores fields of other types.
template <class T>
struct Collect {
    // A reference, because each field of each row is visited by a new Collect and all of them add
    // to one set.
    std::set<T>& values;

    void operator()(const T& value) { values.insert(value); }
    void operator()(const std::vector<T>& list) { values.insert(list.begin(), list.end()); }
    // Visit needs a visitor that accepts any field type. The two overloads above match more
    // closely and win for T and lists of T.
    void operator()(const auto&) {}
};

// Returns an empty set if the table or field name is unknown or the type doesn't fit, so callers
// must check for that.
template <class T>
std::set<T> Values(const Config::Table& table, std::string_view tableName, std::string_view fieldName)
{
    std::set<T> values;
    for (const auto& schema : Config::Schema()) {
        for (const auto& field : schema.fields) {
            if (schema.name != tableName || field.name != fieldName) continue;
            for (size_t i = 0; const void* row = schema.rowAt(table, i); ++i)
                field.Visit(row, Collect<T>{values});
        }
    }
    return values;
}

} // namespace

TEST(DemoTables, ReferToExistingRows)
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
        const std::set<int32_t> ids = Values<int32_t>(*table, target, "ID");
        const std::set<int32_t> named = Values<int32_t>(*table, name, field);
        // Without this a misspelt name would pass unnoticed, as the loop below would have nothing
        // to check.
        EXPECT_FALSE(named.empty()) << name << '.' << field;
        // An ID of 0 stands for no reference and needs no row.
        for (const int32_t id : named)
            EXPECT_TRUE(id == 0 || ids.count(id)) << name << '.' << field << ' ' << id;
    }
    // These IDs refer to two tables: those from KGreenPropStartID on to PropertyListCombat, the
    // lower ones to PropertyList.
    for (const int32_t id : Values<int32_t>(*table, "PlayerBuff", "BuffPropID")) {
        const bool isGreen = id >= GameDefines::KGreenPropStartID;
        EXPECT_TRUE(isGreen ? !!table->GetPropertyListCombatByID(id) : !!table->GetPropertyListByID(id)) << id;
    }
}

TEST(DemoTables, ReferToExistingTexts)
{
    const auto table = DemoTables();
    // std::less<> allows lookups by string_view without making a string each time.
    std::set<std::string, std::less<>> keys;
    const std::string texts = engine::ReadFile(DREVAN_SOURCE_DIR "/content/texts/chinese.csv").value_or("");
    engine::TextFields lines(engine::Trimmed(texts), '\n');
    for (std::string_view line; lines.Next(line);) {
        // Three commas mean four columns. The key is simply cut off at the first comma, so quoted
        // commas have no place in this file.
        EXPECT_EQ(std::ranges::count(line, ','), 3) << line;
        // emplace reports false for a key that is already there, which catches duplicates.
        EXPECT_TRUE(keys.emplace(line.substr(0, line.find(','))).second) << line;
    }

    const std::pair<const char*, std::vector<const char*>> keyFields[] = {
        {"ClubHonour", {"HonourName", "Desc", "FXDesc"}},
        {"CoachTacticRoutine", {"RoutineDesc", "PerfectDesc", "Name1", "Name2"}},
        {"FirstMatchGuide", {"Name", "Text"}},
        {"MatchDefine", {"Name"}},
        {"PlayerBuff", {"BuffName"}},
        {"PlayerRole", {"Role", "TypeName"}},
        {"PlayerSkillList", {"Name"}},
        {"PlayerTalentList", {"Name"}},
        {"PlayerTechList", {"Name"}},
        {"PropertyList", {"PropertyName"}},
        {"PropertyListCombat", {"PropertyName"}},
        {"RPMatchTask", {"Name", "Text"}},
        {"TeamBuff", {"Name", "Desc"}},
        {"TeamTactic", {"FormationName", "Desc"}},
        {"TeamTacticRoutine", {"name"}},
        {"TeamTacticRoutineBuff", {"BuffName"}},
        {"TeamTacticRoutineGroup", {"GroupName", "GroupDesc", "Name", "Desc"}},
        {"TutorialGuide", {"TextTitle", "TextDetail"}},
    };
    for (const auto& [name, fields] : keyFields) {
        for (const char* field : fields) {
            const std::set<std::string> named = Values<std::string>(*table, name, field);
            EXPECT_FALSE(named.empty()) << name << '.' << field;
            for (const std::string& text : named) {
                // A hint may have several titles, each followed by "|" and an instruction.
                engine::TextFields titles(text, ';');
                // For "A|x;B" this looks up A and then B. Without a "|" find returns npos, and
                // substr takes the whole title.
                for (std::string_view title; titles.Next(title);)
                    EXPECT_TRUE(title.empty() || keys.contains(title.substr(0, title.find('|')))) << title;
            }
        }
    }
}

TEST(DemoTables, ContainEveryVariable)
{
    // The capture starts before the tables are read, so messages from reading them fail the test
    // too.
    engine::LogCapture log;
    Config::ReadVariables(*DemoTables());
    EXPECT_TRUE(log.Lines().empty());
}

TEST(DemoTables, CoverThePitchSymmetrically)
{
    PitchAreaMgr::Init(*DemoTables());
    ASSERT_EQ(PitchAreaMgr::AreaCount(), 52);
    // Probes 110 by 70 points, 10000 apart. They lie symmetrically around the centre, from -545000
    // to 545000 and from -345000 to 345000.
    for (int64_t x = -545000; x < 550000; x += 10000) {
        for (int64_t y = -345000; y < 350000; y += 10000) {
            // An area of 0 means that no area contains the point.
            const int32_t area = PitchAreaMgr::GetAreaId({x, y, 0});
            EXPECT_NE(area, 0) << x << ' ' << y;
            // Turning the pitch by half a turn must swap area 1 with 52, 2 with 51 and so on, each
            // pair adding up to 53.
            EXPECT_EQ(PitchAreaMgr::GetAreaId({-x, -y, 0}), 53 - area) << x << ' ' << y;
        }
    }
}
