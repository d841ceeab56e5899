/*
 * Checks a team's data, built either from the demo squads in scripts or directly in C++. Script
 * input passes through TeamData.New, which cuts lists that are too long and logs what it can't
 * use; most tests therefore watch the log as well as the values. The other tests cover shirts and
 * crests, time-outs, the choice of the best player, the spreading of positions and a coach's
 * routines. Players keep their own snapshots, so a rollback has to restore the team and the player
 * concerned.
 */
#include "data/TeamData.h"
#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"

#include "data/ConfigTable.h"
#include "data/ScriptedTest.h"

using namespace drevan;

namespace {

class TeamDataTest : public ScriptedTest {
protected:
    // Builds the team by running a line of script. The name is pasted in as a function of
    // logic.Squads, so it must be one that exists there, such as Home or Away.
    std::shared_ptr<TeamData> Squad(const std::string& name)
    {
        return Make<TeamData>("return TeamData.New(require('logic.Squads')." + name + "())");
    }
};

} // namespace

TEST_F(TeamDataTest, ComesFromTheScriptsOfTheSquads)
{
    engine::LogCapture log;
    for (const char* name : {"Home", "Away"}) {
        const auto team = Squad(name);
        ASSERT_TRUE(team);
        ASSERT_EQ(team->GetPlayerNum(), 11);
        EXPECT_EQ(team->GetRoleDefineIds(PlayerRoleDefine::GK), std::vector{0});
        EXPECT_EQ(team->GetTactics().Params.GetFix("DefenseMidfieldFocusStrength"), SFix::kHalf);
        EXPECT_FALSE(team->Shirt.empty());
        // The lookup by database ID gives null if the squad lacks the player; this makes sure that
        // those who take set pieces are in the team.
        for (const int32_t taker : {team->LeaderDatabaseID, team->PenaltyPlayerDatabaseID,
                                    team->FreeKickPlayerDatabaseID, team->LeftCornerPlayerDatabaseID})
            EXPECT_TRUE(team->GetPlayerDataByDatabaseID(taker, false)) << taker;

        const auto tables = ConfigMgr::Instance().Table();
        // The role is held by the player and by the formation slot of the same index, and the
        // broader roleDefine must agree with the configured role. An ID of 0 for a skill or
        // technique means that the player has none, so it isn't looked up.
        for (int32_t i = 0; i < 11; ++i) {
            const PlayerData& player = *team->GetPlayerData(i);
            const auto slot = team->GetFormationEntry(i);
            EXPECT_EQ(player.Currole, static_cast<int>(slot->role));
            EXPECT_EQ(static_cast<int>(slot->roleDefine), tables->GetPlayerRoleByID(player.Currole)->RoleDefine);
            EXPECT_TRUE(player.SkillID == 0 || tables->GetPlayerSkillListByID(player.SkillID)) << player.LastName;
            EXPECT_TRUE(player.InitTechID == 0 || tables->GetPlayerTechListByID(player.InitTechID)) << player.LastName;
            EXPECT_EQ(player.GetGreenStat(StatKind::Capacity, false), SFix(1));
            EXPECT_EQ(player.GetStat(PlayerStat::Silent, false), SFix(0));
            EXPECT_GE(player.GetStat(PlayerStat::PhyAgility, false), SFix::FromRatio(80, 100));
        }
    }
    const auto home = Squad("Home");
    EXPECT_TRUE(home->GetPlayerDataByDatabaseID(1000, false)) << "the hero of the stories";
    EXPECT_TRUE(home->CoachTacticRoutine.at(1)->IsPerfectActived);
    // Creating both squads and looking up their data mustn't log anything, so even a warning fails
    // the test.
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(TeamDataTest, ChecksWhatScriptsHandOver)
{
    engine::LogCapture log;
    const auto team = Make<TeamData>(R"(
        local slots = {}
        for i = 1, 13 do slots[i] = FormationEntry.New() end
        return TeamData.New {DatabaseID = 7, Formation = slots, perks = {1, 2, 3, 4, 5, 6, 7}, TacticsType = {99},
                             ShirtIDPool = {1, 2}, CoachData = {{DatabaseID = 3, SPTactic = 4}}})");
    ASSERT_TRUE(team);
    EXPECT_EQ(team->perks, (std::array<int16_t, 6>{1, 2, 3, 4, 5, 6}));
    // A pool needs three shirts to be used; with two the ID keeps its 0.
    // ShowsItsColoursCrestAndTitles has a full pool, whose first shirt is chosen.
    EXPECT_EQ(team->ShirtID, 0) << "two shirts aren't enough";
    EXPECT_EQ(team->GetCoachData(3)->SPTactic, 4);
    EXPECT_TRUE(log.Contains("Team 7 has 13 entries in Formation, but only the first 11 are used"));
    EXPECT_TRUE(log.Contains("Team 7 has 7 entries in perks"));
    EXPECT_TRUE(log.Contains("TeamTactic 99 doesn't exist"));

    // Drops the messages from creating the team, since the lines are counted below.
    log.Clear();
    EXPECT_FALSE(team->GetFormationEntry(11));
    EXPECT_FALSE(team->GetFormationEntry(-1));
    // The script passed no players, so even index 0 is empty.
    EXPECT_FALSE(team->GetPlayerData(0));
    team->SetFormationEntry(11, {});
    team->SetTeamShirtData(77);
    team->SetTeamIconId("crest");
    team->SwitchPlayers(0, 1, 1, 1);
    EXPECT_EQ(log.Lines().size(), 8u) << "one for each, two for the players";
}

TEST_F(TeamDataTest, ShowsItsColoursCrestAndTitles)
{
    TeamData team;
    team.SetTeamShirtPool({2, 5, 6});
    EXPECT_EQ(team.ShirtID, 2);
    EXPECT_EQ(team.Shirt, "kit_blue");
    // The configured colour has channels from 0 to 255, the team's colour from 0 to 1.
    EXPECT_EQ(team.ShirtColor.blue, 190 / 255.0f);
    team.SetTeamIconId("5");
    EXPECT_EQ(team.GetTeamLogo(), "ui://CrestAtlasAl/crest_5");
    // No crest has this number, so the logo falls back to that of a club.
    team.Icon = 99;
    EXPECT_EQ(team.GetTeamLogo(), "ui://CrestAtlasAl/club_2113");
    EXPECT_EQ(team.GetClubTitleEffect(), "");
    team.ActivateClubTitle = {402, 1, 401};
    EXPECT_EQ(team.GetClubTitleEffect(), "Fx_title_gold");
}

TEST_F(TeamDataTest, RestoresASnapshot)
{
    // Puts the key in angle brackets instead of translating it, so the expected name shows which
    // text was asked for.
    MatchSetting::Instance().links.getText = [](const std::string& key) { return "<" + key + ">"; };
    TeamData team;
    PlayerData taker(5);
    team.AddGoal(9, "Vennic", 1000, 12, false);
    team.AddGoal(4, "Hald", 2000, 45, true);
    team.AddFreeKickOrCorner(taker, 0, 1);
    team.SetPauseApplyCount(1);
    team.TakeSnap();
    // The corners are counted in the player, so the team's snapshot alone wouldn't bring them
    // back.
    taker.TakeSnap();
    team.SetPauseApplyData(2500, 1); // arrives after the snapshot, but isn't rolled back
    // Runs once after the snapshot and again after the rollback. The checks inside must hold both
    // times, so the time-out request and its due time of 2500 must be there again, although the
    // first run has used them up.
    const auto play = [&] {
        team.AddGoal(9, "Vennic", 3000, 60, false);
        team.AddFreeKickOrCorner(taker, 0, 2);
        team.AddFreeKickOrCorner(taker, 0, 2);
        team.AddCards();
        EXPECT_EQ(team.GetPauseApplyCount(), 1);
        EXPECT_TRUE(team.TakeDueTimeout(3000));
        EXPECT_FALSE(team.TakeDueTimeout(3010)) << "once for each time-out";
    };
    play();
    EXPECT_EQ(taker.Corners, 2) << "each corner counts once";
    // Keeps the TeamDataLists part of the team for comparison with the second run.
    const TeamDataLists after = team;

    team.RestoreSnap(false);
    taker.RestoreSnap(false);
    // The goal at 3000 is gone, and the two from before the snapshot remain. An own goal is marked
    // behind the name.
    EXPECT_EQ(team.GoalPlayName, (std::vector<std::string>{"Vennic", "Hald(<OwnGoal>)"}));
    EXPECT_EQ(team.GoalTime.back(), "45\"");
    EXPECT_EQ(team.LastGoalTime, 2000u);
    play();
    EXPECT_EQ(taker.Corners, 2);
    EXPECT_EQ(static_cast<const TeamDataLists&>(team), after);
}

TEST_F(TeamDataTest, GrantsThreeTimeouts)
{
    TeamData team;
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(team.GetPauseApplyType(false), 1); // allowed
        team.SetPauseApplyCount(2);
        EXPECT_EQ(team.GetPauseApplyType(false), 2); // already requested
        // Reading the request uses it up: the first call gives 1, the next one 0. Without these
        // reads the type would stay at 2 in the next round.
        EXPECT_EQ(team.GetPauseApplyCount(), 1);
        EXPECT_EQ(team.GetPauseApplyCount(), 0);
    }
    // After three time-outs a request is refused with 0, unless the argument is true.
    EXPECT_EQ(team.GetPauseApplyType(false), 0);
    EXPECT_EQ(team.GetPauseApplyType(true), 1);
}

TEST_F(TeamDataTest, FindsItsBestPlayers)
{
    const auto team = Squad("Home");
    ASSERT_TRUE(team);
    // Returns a reference, so the test can change a player's power in place.
    const auto power = [&](int32_t i) -> int32_t& { return team->GetPlayerData(i)->Power; };
    // The first function leaves out role 12 (CF). The second one ignores its role and leaves out player 1010.
    EXPECT_EQ(team->GetMaxPowerPlayer(12)->LastName, "Juno Takri") << "the striker is stronger";
    // This overload returns a database ID, while the one above returns the player.
    EXPECT_EQ(team->GetMaxPowerPlayer(PlayerRole::GK, 1010), 1008);

    team->GetPlayerData(3)->AddGoalCount(1);
    team->GetPlayerData(8)->AddGoalCount(1);
    // With one goal each and equal power, the clean sheet is what sets the two players apart.
    power(3) = power(8);
    team->GameOver(0, 1000); // won
    EXPECT_EQ(team->MvpIndex, 3) << "player 3 kept a clean sheet, too";
    EXPECT_EQ(team->GetPlayerData(3)->Socre, team->MvpScore);
    EXPECT_GT(team->MvpScore, team->GetPlayerData(8)->Socre);
    // The goal is charged to the keeper as a failed save and ends the clean sheet, so players 3
    // and 8 are now level.
    team->AddLoseGoal();
    EXPECT_EQ(team->GetPlayerData(0)->SaveFails, 1);
    team->GameOver(0, 1000);
    EXPECT_EQ(team->MvpIndex, 3) << "the first of two equal players";
    // One more point of power is enough to decide between them. GameOver works out the choice anew
    // at each call.
    power(8) += 1;
    team->GameOver(0, 1000);
    EXPECT_EQ(team->MvpIndex, 8);
    team->GiveMvp();
    EXPECT_TRUE(team->GetPlayerData(8)->MVP);

    // With the whole team sent off there is no candidate left; one overload then falls back to the
    // first player, the other to ID 0.
    for (const auto& player : team->GetPlayers())
        player->SendOffPlayer();
    EXPECT_EQ(team->GetMaxPowerPlayer(12), team->GetPlayerData(0));
    EXPECT_EQ(team->GetMaxPowerPlayer(PlayerRole::GK, 1010), 0);
}

TEST_F(TeamDataTest, MovesPlayersApart)
{
    const auto team = Squad("Away");
    ASSERT_TRUE(team);
    const auto at = [&](int32_t slot) -> SVector3& { return team->GetFormationEntry(slot)->position; };
    // Three players share one corner of the range from -1 to 1. They can only be moved inwards,
    // and the last loop checks that nobody leaves the range.
    at(0) = at(1) = at(2) = {-1, 1, 0};
    team->ChangePos();
    EXPECT_EQ(at(0), SVector3(-1, 1, 0)) << "the keeper stays";
    EXPECT_GT(at(1).GetDistance(at(2)), SFix::FromRatio(40, 100));
    for (int32_t slot = 0; slot < 11; ++slot)
        EXPECT_TRUE(SFix::Abs(at(slot).x) <= 1 && SFix::Abs(at(slot).y) <= 1) << slot;
}

TEST_F(TeamDataTest, KnowsItsCoachsRoutines)
{
    const auto info = Make<CoachTacticRoutineInfo>(R"(
        local info = CoachTacticRoutineInfo.New()
        local half = SFix.FromRatio(3, 2)
        info.AddPerkValue = {half, half}
        info.SkillAddPerkPower = {1, 2, 3, 4}
        info.AddGreenPropValue = nil -- as a server's table may have it
        assert(#info:InitPlayerIDsArray(3) == 3 and #info.PlayerIDs == 3)
        return TeamData.New({TacticsType = {1}, CoachTacticRoutine = {[5] = info}}).CoachTacticRoutine[5])");
    ASSERT_TRUE(info);
    EXPECT_EQ(info->GetAddPerkValue(1), 1); // 1.5, rounded down
    EXPECT_EQ(info->GetAddPerkValue(3), 0);
    EXPECT_EQ(info->GetAddPerkValue(4), 0);
    // Each value is rounded down before adding: 1 + 1 = 2, whereas the plain sum of 1.5 and 1.5
    // would be 3.
    EXPECT_EQ(info->GetTotalAddPerkValue(), 2);
    EXPECT_EQ(info->GetTotalSkillAddPerkValue(), 10);
    // The list is nil in the script and counts as empty.
    EXPECT_EQ(info->GetTotalAddGreenPropValue(), 0);
    engine::LogCapture log;
    // A negative size is refused with one log line, and the three entries from the script stay.
    EXPECT_EQ(info->InitPlayerIDsArray(-1).size(), 3u);
    EXPECT_EQ(log.Lines().size(), 1u);
}
