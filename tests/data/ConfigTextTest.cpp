/*
 * Writes small CSV files into a folder and reads them with Config::ReadTextTables, checking the
 * resulting rows or the logged error. The fixture's Read does both steps, and the file name
 * decides which table is filled. Files stay in the folder between calls, so each call reads the
 * earlier ones again unless they are removed.
 */
#include "data/ConfigText.h"
#include "data/ConfigMgr.h"

#include "data/ConfigTable.h"
#include "engine/Log.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace drevan;

namespace {

class ConfigText : public testing::Test {
protected:
    std::shared_ptr<Config::Table> Read(const std::string& file, const std::string& text)
    {
        // The stream is a temporary, so it is flushed and closed at the end of this statement,
        // before the folder is read.
        std::ofstream(folder.path / file) << text;
        return Config::ReadTextTables(folder.path);
    }

    const TestFolder folder;
};

} // namespace

TEST_F(ConfigText, ReadsRowsAndColumns)
{
    const auto byRow = Read("TeamBuff.csv", "# a remark\n\nID, Name, RoleID, AddTech\r\n"
                                            "7, \"a, \"\"b\"\"\", 1|-2|3, x|y\n8,,,\n");
    ASSERT_TRUE(byRow);
    ASSERT_EQ(byRow->TeamBuff.size(), 2u);
    const auto* row = byRow->GetTeamBuffByID(7);
    ASSERT_TRUE(row);
    // Quotes protect the comma, and a doubled quote stands for a single one.
    EXPECT_EQ(row->Name, "a, \"b\"");
    EXPECT_EQ(row->RoleID, (std::vector{1, -2, 3}));
    EXPECT_EQ(row->AddTech, (std::vector<std::string>{"x", "y"}));
    EXPECT_TRUE(byRow->GetTeamBuffByID(8)->AddTech.empty());

    // Here the IDs run across the first line and each further line holds one field. The empty cell
    // for ID 2 leaves its GoalWidth at 0.
    const auto byColumn = Read("MatchDefine.csv", "ID, 1, 2\nGoalWidth, 7.32,\nOffside, yes, no\n");
    ASSERT_TRUE(byColumn);
    EXPECT_EQ(byColumn->GetMatchDefineByID(1)->GoalWidth, 7.32f);
    EXPECT_TRUE(byColumn->GetMatchDefineByID(1)->Offside);
    EXPECT_EQ(byColumn->GetMatchDefineByID(2)->GoalWidth, 0);
}

TEST_F(ConfigText, SaysWhatIsWrongAndWhere)
{
    // Blank lines count towards the line number, hence "Club.csv:3" for the text after one. The
    // shared ID is reported without a file or line.
    const struct {
        const char* file;
        const char* text;
        const char* error;
    } cases[] = {
        {"Clubs.csv", "ID\n", "Clubs.csv: there is no such table"},
        {"Club.csv", "", "Club.csv: the file is empty or can't be read"},
        {"Club.csv", "ID, Town\n1, x\n", "Club.csv:1: \"Town\" isn't a field of this table"},
        {"Club.csv", "ID, LeagueID\n\n1, x\n", "Club.csv:3: \"x\" isn't a valid value for LeagueID"},
        {"Club.csv", "ID, LeagueID\n1, 2, 3\n", "Club.csv:2: \"3\" is beyond the last column"},
        {"Club.csv", "ID, LeagueID\n1, 2\n1, 2\n", "Two rows share the Club ID 1"},
    };
    for (const auto& [file, text, error] : cases) {
        engine::LogCapture log;
        EXPECT_FALSE(Read(file, text)) << error;
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
        EXPECT_TRUE(log.Contains(error)) << error;
        // A bad file left here would be read again and spoil the next case.
        std::filesystem::remove(folder.path / file);
    }
}
