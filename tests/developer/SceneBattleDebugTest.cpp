/*
 * Checks a debug panel that ends a match with a score typed in by hand. The functions in Network
 * and Game that the panel reaches are replaced by script recorders, which append their name and
 * arguments to one string. End fills in the panel, clicks its button and returns that string, so
 * the tests compare both the calls and their order. MatchDataManager holds the teams and the goals
 * and lives as long as the fixture, so a score carries over from one End to the next.
 */
#include "developer/SceneBattleDebug.h"

#include "data/DemoScripts.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"
#include "hud/ScreenPackages.h"
#include "services/MatchDataManager.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/TextField.h"
#include "ui/Layout.h"

#include <gtest/gtest.h>

using namespace drevan;

class SceneBattleDebugTest : public testing::Test, public DemoScripts {
protected:
    SceneBattleDebugTest()
    {
        AddScreenPackages(engine);
        auto* packages = engine.facade->GetManager<TestPackages>("ResourceManager");
        engine.Get<stage::UiPackages>().Add(*packages->LoadAssetBundle("canvas_tools.morva3d"), "tools_ui.bytes");
        // The recorder joins its arguments with table.concat, which takes strings and numbers but
        // no booleans. OnCSGameResult therefore has its own function, which converts its flag with
        // tostring.
        state.Run(R"(
            calls = ""
            local function recorder(name)
                return function(...) calls = calls .. name .. "(" .. table.concat({...}, " ") .. ") " end
            end
            Network = {MatchGoalNotify = recorder("Goal"), MatchEventNotify = recorder("Event"),
                       OnCSGameResult = function(forced, reason) calls = calls .. "Result(" .. tostring(forced) .. ") " end}
            Game = {OpenPanel = recorder("Open")}
            function Team(which, side)
                local team = require("logic.Squads")[which]()
                team.SideID = side
                return team
            end)",
                  "test");
        teams.InitMatchTeamData(*state.Call<script::Table>("Team", "Home", 1),
                                *state.Call<script::Table>("Team", "Away", 0));
    }
    // The setting is a singleton and would otherwise carry over to later tests.
    ~SceneBattleDebugTest() override { MatchSetting::Instance().IsChampionShip = false; }

    /// Ends a match with the given score and returns the calls to scripts.
    std::string End(const char* home, const char* away)
    {
        Layout panel(engine.scene.Create("Screen"), "ui://Tools/SceneBattleDebug");
        panel.Object().AddComponent<SceneBattleDebug>();
        engine.Frame(0.01);
        panel.Get<stage::TextField>("Socre0").text = home;
        panel.Get<stage::TextField>("Socre1").text = away;
        // Forgets calls from earlier panels, so the result holds just those of this click.
        state.Run("calls = ''", "test");
        engine.Get<stage::Pointer>().Click(*panel.Object().Find("MatchFinish"));
        // Call needs a function, so the string is handed over through one.
        state.Run("function Calls() return calls end", "test");
        return state.Call<std::string>("Calls").value_or("");
    }

    // Members are initialised before the constructor's body, so the manager exists when the teams
    // are passed to it.
    MatchDataManager& teams = engine.facade->AddManager<MatchDataManager>("MatchDataManager");
};

TEST_F(SceneBattleDebugTest, ReportsAnInventedResult)
{
    EXPECT_EQ(End("0", "0"), "Result(false) Open(Finish) ");

    MatchSetting::Instance().IsChampionShip = true;
    // Goals are credited to the first player of a side. Their times are 10000 apart and start
    // again for the second side.
    const auto first = [&](int32_t side) { return teams.GetTeamData(side)->GetPlayers().front()->DatabaseID; };
    // For each goal the side, its scorer, the side again and the match time; then the end of the match (event 6).
    EXPECT_EQ(End("2", "1"), fmt::format("Goal(0 {0} 0 10000) Goal(0 {0} 0 20000) Goal(1 {1} 1 10000) "
                                         "Event(6 0 0 300000 0) ",
                                         first(0), first(1)));
    EXPECT_EQ(teams.MatchData()->GetGoalCount(0), 2);
    EXPECT_EQ(teams.MatchData()->GetGoalCount(1), 1);

    const engine::LogCapture log;
    // A score that isn't a number stops everything: no call is made, and the valid 2 for the other
    // side isn't applied either.
    EXPECT_EQ(End("2", "many"), "");
    EXPECT_EQ(teams.MatchData()->GetGoalCount(0), 2);
    EXPECT_EQ(log.Lines().back().text, "\"many\" isn't a whole number");
}
