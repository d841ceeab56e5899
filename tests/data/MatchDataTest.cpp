#include "data/MatchData.h"
#include "data/ScriptedTest.h"

using namespace drevan;

namespace {

class MatchDataTest : public ScriptedTest {
protected:
    std::shared_ptr<TeamData> Squad(const std::string& name)
    {
        return Make<TeamData>("return TeamData.New(require('logic.Squads')." + name + "())");
    }
    MatchData data{Squad("Home"), Squad("Away")};
};

TEST_F(MatchDataTest, TracksPossession)
{
    const auto hold = [this](int32_t side, int32_t ticks) {
        for (int32_t i = 0; i < ticks; ++i)
            data.AddPossessionTime_10ms(side, true);
    };
    hold(0, 199);
    hold(1, 1);
    EXPECT_EQ(data.GetAttackRounds(0), 0);
    hold(0, 200);
    hold(1, 1);
    EXPECT_EQ(data.GetAttackRounds(0), 1) << "an attack takes at least two seconds";

    data.Reset(false);
    // The momentum falls by 1 per second while side 0 has the ball.
    hold(0, 6000);
    EXPECT_EQ(data.State().momentum.rawValue, -3930000); // a little above -60, as 0.01 is rounded down
    hold(0, 4);
    EXPECT_EQ(data.State().momentum, SFix(-60));
    EXPECT_EQ(data.GetPossessionFactor_60seconds(), 0);
}

/// The previous match may have ended while a client was still predicting it.
TEST_F(MatchDataTest, DropsSnapshotsOfThePreviousMatch)
{
    data.AddGoalCount(0);
    data.TakeSnap();
    data.Reset(true);
    data.TakeSnap();
    data.RestoreSnap(true);
    EXPECT_EQ(data.GetGoalCount(0), 0);
}

TEST_F(MatchDataTest, DeterminesAndReportsTheWinner)
{
    state.Run("MatchSetting.Instance:SetCallback(function(...) result = table.concat({...}, ' ') end)", "test");
    const struct {
        MatchEndType type;
        int32_t goals, winner; // 2 is a draw
    } cases[] = {
        {MatchEndType::MatchEnd, 2, 0},          {MatchEndType::MatchEnd, 1, 2},
        {MatchEndType::MatchEnd, 0, 1},          {MatchEndType::MatchForceEnd, 2, 1},
        {MatchEndType::MatchOppoForceEnd, 0, 0}, {MatchEndType::MatchLoseEnd, 2, 1},
    };
    for (const auto& [type, goals, winner] : cases) {
        data.Reset(false);
        data.SaveTeams();
        data.AddGoalCount(1);
        data.SetGoalCount(0, goals);
        data.GetTeamData(0)->GetPlayerDataByDatabaseID(1000, false)->AddGoalCount(0);
        data.TasksDone = {true, false, true};
        data.GameOver(0, type, 225000);
        EXPECT_EQ(data.WinTeamID, winner);
        // The score, the rating and goals of the hero (player 1000), and whether each of three tasks is done
        const std::string result = state.Globals().Get<std::string>("result");
        EXPECT_TRUE(result.starts_with(std::to_string(goals) + " 1 ")) << result;
        EXPECT_TRUE(result.ends_with(" 1 1 0 1")) << result;
    }
    state.Run("result = nil", "test");
    data.SendResultToLua = false;
    data.GameOver(0, MatchEndType::MatchEnd, 225000);
    EXPECT_EQ(state.Globals().Get<std::string>("result"), "");
}

TEST_F(MatchDataTest, RestoresBothTeams)
{
    data.SaveTeams();
    TeamData& team = *data.GetTeamData(0);
    team.GetPlayerData(3)->GiveRedCard();
    team.GetPlayerData(3)->SendOffPlayer();
    team.SwapPlayers(1001, 1004);
    team.perks = {}; // the groups of tactic routines
    data.Reset(false);
    const TeamData& restored = *data.GetTeamData(0);
    EXPECT_EQ(restored.GetPlayerData(0)->DatabaseID, 1001);
    EXPECT_EQ(restored.GetPlayerData(3)->RedCards, 0);
    EXPECT_FALSE(restored.GetPlayerData(3)->SendOff);
    EXPECT_EQ(restored.perks[0], 1);

    data.GetTeamData(0)->AddGoal(1001, "Jay", 5000, 2, false); // scripts may simulate a match that nobody plays
    data.Reset(false);
    EXPECT_TRUE(restored.GoalTime.empty());
}

} // namespace
