/*
 * Runs one Lua script against the objects that the program offers to scripts, and fails if the
 * script stops with an error or anything is logged. It goes through formation entries, players,
 * coaches, teams, tactic routine infos and the match settings, one after the other. Three small
 * Lua helpers call, read or write back the members in a list of names, and a few asserts check
 * results that depend on the calls before them. The Lua state comes from ScriptedTest, and the
 * captured log is looked at after the script has ended.
 */
#include "data/ScriptedTest.h"

using namespace drevan;

namespace {
using MatchDataScriptTest = ScriptedTest;
}

/// What scripts rely on: each name is there, takes these arguments and can be read or written.
TEST_F(MatchDataScriptTest, FindsEachMember)
{
    // The capture has to exist before the script runs, since the loop at the end reads it. The
    // order inside the script matters as well, because the lists are worked off from left to right
    // on the same objects. TakeSnap comes before RestoreSnap and DiscardSnap, Reset comes after
    // the asserts on the counts, and MatchModule and Game are replaced before the calls on the
    // settings. Their metatable answers each unknown name with a function that returns true, which
    // is why IsOnline is true at the end.
    engine::LogCapture log;
    // The helpers split a text at blanks, so a list continued in a second string needs a blank
    // before the quote, or two names become one. The names in one call share its arguments. write
    // assigns a member its own value, which takes a getter and a setter. Keys such as Passs and
    // Socre must stay as bound. Shirt pool {3, 2, 1} gives shirt 3, and one player plus eleven of
    // the team make 12, where all[2] is player 0 because Lua counts from 1. A closing bracket
    // before a double quote would end the raw string.
    EXPECT_TRUE(state.Run(R"(
        local function call(object, names, ...)
            for name in names:gmatch("%S+") do object[name](object, ...) end
        end
        local function read(object, names)
            for name in names:gmatch("%S+") do local _ = object[name] end
        end
        local function write(object, names)
            for name in names:gmatch("%S+") do object[name] = object[name] end
        end

        local entry = FormationEntry.New(FormationEntry.New())
        call(entry, "InitProp InitFxName InitTechID")
        call(entry, "Clone", entry)
        write(entry, "role databasePosition position roleId roleDefine skillID addPropID addPropValue addFxName " ..
            "addTechIDs")

        local half = SFix.FromRatio(1, 2)
        PlayerData.New(1, 2, {}, {})
        PlayerData.New(5)
        local player = PlayerData.New {ClubID = 1}
        call(player, "SetStat SetGreenStat", 1, half, false)
        call(player, "GetStat GetGreenStat", 1, false)
        call(player, "GetWhiteAddStat GetGreenAddStat GetFormationAddWhiteStat GetFormationAddGreenStat", 1)
        call(player, "SetSpecialStat", 50, half)
        call(player, "CompareTo", player)
        call(player, "ActiveAddFormationValue", entry)
        call(player, "AddGoalCount AddGoalCountEx AddPass AddPassSuccess AddDribble AddDribbleSuccess AddShot " ..
            "AddShotForGoal AddFoul AddOffSide AddCorners AddFreekicks AddSaves SetScore SetInjuryState " ..
            "SetSwitchState SetFormationRole SetSkillID SetActiveMatchTimeStamp CalculatePlayerMinutes SetMinutes " ..
            "ActiveAddSupportClubValue", 1)
        call(player, "GiveYellowCard GiveRedCard SendOffPlayer AddOwnGoalCount AddAssists AddSteals AddPassFails " ..
            "AddSaveFails AddLoseGoal AddLoseGoalGK SetMvp ResetMVP GetFatigues GetMaxStamina GetLeagueID " ..
            "GetHeadIcon CalculateFatigue CleanTeamBuff ClearAddStat TakeSnap TakeSnap")
        call(player, "RestoreSnap DiscardSnap", true)
        read(player, "DatabaseID LastName ClubID PlayerGroup Height CardBG BaseStat Headnum HeadMesh BodyType " ..
            "Skincolor FormationOrder HeadIcon HeadIconAtlas SkillID SubSkillID InitTechID RestrainTechID " ..
            "CurroleName Level PlayerState PreYellowCards YellowCards RedCards InjuryState PlayerDSP PlayerStyle " ..
            "RPPlayerID AdaptValue Power BasicPower Currole TechSlotInfos SwitchState FormationRole SendOff " ..
            "ExcitedAddValue GoalCount LastGoalTime OwnGoalCount Passs PassSuccess Dribble DribbleSuccess Shots " ..
            "ShotsForGoal Fouls Offsides Corners Freekicks Assists PassFails Steals Saves SaveFails LoseGoalCount " ..
            "LoseGoalCountGK Socre MVP ActiveMatchTimeStamp Minutes")
        write(player, "RoleList FatigueFactorInv FatigueFactorInvMax FatigueFactorInvHalfMaxEx " ..
            "FatigueFactorInvOneFourthMaxEx FatigueFactorInvMaxEx Number IsDirty")
        assert(player.Passs == 1 and player.Fouls == 2 and player.OwnGoalCount == 1)
        call(player, "ResetSnap Reset")

        local coach = CoachData.New {DatabaseID = 3}
        assert(coach.DatabaseID == 3 and coach.SPTactic == 0 and coach:CompareTo(coach) == 0)

        TeamData.New()
        local team = TeamData.New(require("logic.Squads").Home())
        call(team, "AddGoal", 1000, "Verrault", 5, 12, false)
        call(team, "SetFormationEntry", 0, entry)
        call(team, "SwitchPlayers GetSwitchTimes", 0, 1, 1, 1)
        call(team, "GetPlayerDataByDatabaseID", 1000, true)
        call(team, "GetMaxPowerPlayer GameOver SetPauseApplyData", 1, 1001)
        call(team, "GetMaxPowerPlayer ChangeTactic SetTeamShirtData GetFormationEntry GetPlayerData GetCoachData " ..
            "GetRoleDefineIds CheckClubTitleActive SetPauseApplyCount GetSwtichPlayerMessage", 1)
        call(team, "GetPauseApplyType", true)
        call(team, "SetTeamName SetTeamIconId", "7")
        call(team, "SetTeamShirtPool", {3, 2, 1})
        call(team, "SetTeamShirtPool")
        call(team, "AddFreeKickOrCorner", player, 1, 1)
        call(team, "AddLoseGoal GetTactics GetClubTitleEffect GetPauseApplyCount GiveMvp ReSetMvp AddCards " ..
            "GetPlayerNum GetTeamLogo AddUseSkillTimes TakeSnap TakeSnap")
        call(team, "RestoreSnap DiscardSnap", true)
        read(team, "Name DatabaseID Icon Shirt ShirtNoColor ShortNoColor KeeperShirt KeeperShirtNoColor " ..
            "KeeperShortNoColor TacticsType PlayerData LeaderDatabaseID PenaltyPlayerDatabaseID " ..
            "FreeKickPlayerDatabaseID LeftCornerPlayerDatabaseID RightCornerPlayerDatabaseID Wings " ..
            "ActivateClubTitle CoachTacticRoutine Cards MvpScore MvpPower MvpType MvpIndex GoalPlayerID " ..
            "GoalPlayName GoalTime LastGoalTime UseSkillTimes")
        write(team, "IsDirty ShirtIDPool ShirtID ShirtColor perks onlineCoach PauseApplyEffectTimems " ..
            "PauseApplyType TeamPower")
        local all = {player}
        team:GetAllLineUpPlayerData(all, true)
        assert(#all == 12 and all[2] == team:GetPlayerData(0) and team:GetCoachData(1).DatabaseID == 1)
        assert(team.Name == "7" and team.ShirtID == 3 and team.GoalTime[1] == '12"')
        call(team, "ResetSnap Reset")

        local info = CoachTacticRoutineInfo.New()
        call(info, "InitPlayerIDsArray GetAddPerkValue GetAddGreenPropValue", 1)
        call(info, "GetTotalAddPerkValue GetTotalAddGreenPropValue GetTotalSkillAddPerkValue " ..
            "GetTotalSkillAddGreenPropValue ReInit")
        write(info, "PlayerIDs isActived IsPerfectActived AddPropID SkillAddPropID SkillActived AddPerkValue " ..
            "SkillAddPerkPower AddGreenPropValue SkillAddGreenPropPower")

        local setting = MatchSetting.Instance
        local answerAll = {__index = function() return function() return true end end}
        MatchModule, Game = setmetatable({}, answerAll), setmetatable({}, answerAll)
        call(setting, "SetCameraMoveType SetJoystickType SetJoystickRadiusType SetMatchDifficulty " ..
            "SetQualitySettings SetTechUIShowType SetFrameRate SetMatchDefine SetMatchRule SetMatchTag " ..
            "SetMatchEndType GetTeamShirtID", 1)
        call(setting, "SetAutoMode SetAutoModeFlag SetAutoModeFlagPVP SetCursorMode SetRadarMode SetBgMusic " ..
            "SetMusic SetDamageNumShow SetTacticLineShow SetCheckGameController SetReplaySkip SetOnlineSync " ..
            "SetCursorModeEx SetUseShirtCombine SetGuidPlayerSetting SetAgreenmentState", true)
        call(setting, "SetDefaultServerID SetLoginUID SetAttackPosition SetDefencePosition GetMatchTypeFromLua", "1")
        call(setting, "GetMatchTag GetAgreementCount AddAgreementCount GetAgreenmentState GetDefaultServerID " ..
            "GetLoginUID GetAttackPosition GetDefencePosition GetTutorialCounts ChampionShipDayFinishShowed " ..
            "SetMatchSetting GetUnionScoreMatchSetting GetMatchPlayerNum CheckCameraPostProcess")
        call(setting, "SetTutorialCounts InitLSMModeData InitMatchBG", {1, 2, 3, 4})
        call(setting, "InitTeamBuffID", {1}, {2})
        call(setting, "InitTacticRoutineGroupAddParam", {1, 2, 3, 4})
        call(setting, "SetTeamShirtID", 1, 2)
        call(setting, "SetCallback", print)
        for name, argument in pairs {SetAntiAliasing = 4, SetShadows = 1, SetShadowProjection = 1} do
            MatchSetting[name](argument)
        end
        read(setting, "CameraMoveType AutoMode AutoModeFlag AutoModeFlagPVP JoystickType JoystickRadiusType " ..
            "CursorMode RadarMode BgMusicMode MusicMode MatchDifficulty DamageNumShowMode TacticLineShowMode " ..
            "CheckGameController ReplaySkipSetting QualitySettings TechUIShowType MatchDefineID MatchTypeName " ..
            "IsStrategyEnabled PenaltyPoint GroundType IsShowReferee PitchWidth PitchHeight GoalWidth GoalHeight " ..
            "GoalDepth PenaltyAreaWidth PenaltyAreaHeight CriticalWidth RecorderProcess RecorderEnable " ..
            "TutorialEnable CanSkipReplay QuickPause ShowCoachModeBtn MatchWeather GrassMaterial MatchPlayer1 " ..
            "MatchPlayer2 TimeType MatchTime MatchTimeNormal MatchShowTime DelayingTriggerSec ScoreUI EndUI " ..
            "ShowPlayerInfo SkillRule MatchTag IsMatchTagNormal IsPreGameing IsGameing IsStatistics MatchEndType " ..
            "IsOnlineSync CursorModeEx IsCursorMode SkipReplay UesShirtCombine GuidePlayerSetting TeamBuffID " ..
            "TacticRoutineGroupAddParam MatchBG Callback ScoreMatchSeting IsSkillEnabled CentrePoint " ..
            "JoyStickInputRadius JoyStickDragRadius IsTraining IsSkipShowFinish IsShowFinishOnRolePlayEnd " ..
            "IsRolePlay IsQualify IsOnline IsPractice IsGamble IsFriendMatch IsFirstMatch IsChampionShip " ..
            "IsChallenge IfSendGoalEventToServer IfHaveMatchTask IsLeagueScoreMatch")
        write(setting, "MatchRule IsTimeEclipse team0StartScore team1StartScore NamePos OppoNamePos TagPos BarPos " ..
            "OppoBarPos matchTypeValue CallLuaMethodName")
        assert(setting.MatchBG and setting.IsOnline and setting.MatchPlayer1[11] == 11)
        assert(MatchSetting.TutorialCountKey == "Scripts/Quorvel_TAVRIN_TutorialCount")
        call(setting, "ClearTeamBuff Init"))",
                          "test"));
    // A script can run to its end and still have caused messages, so each captured line counts as
    // a failure of its own, whatever its level. Run is checked with EXPECT_TRUE and not
    // ASSERT_TRUE, so this loop is reached even when the script stops early, and the lines logged
    // up to then are shown too. A Lua error ends the chunk at that point: if one name in a call
    // list is missing, the names after it are not tried. ADD_FAILURE does not end the test, so a
    // single run shows all captured lines.
    for (const auto& line : log.Lines())
        ADD_FAILURE() << line.text;
}
