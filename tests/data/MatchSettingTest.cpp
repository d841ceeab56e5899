/*
 * Checks how MatchSetting stores the user's choices, takes over a match definition, asks the
 * scripts about the kind of match and reads the tables that scripts pass in. The fixture makes a
 * fresh singleton for each test through Start, after defining the Lua functions that it needs.
 * Stored values live in the engine's settings, so calling Start again inside a test shows what
 * survives a restart. Two tests also change other shared state, the configuration tables in one
 * and the static values of GameDefines in the other.
 */
#include "data/MatchSetting.h"
#include "data/ConfigMgr.h"
#include "engine/Log.h"

#include "data/ConfigTable.h"
#include "data/GameDefines.h"
#include "data/ScriptedTest.h"
#include "data/StoryMatchDefine.h"
#include "engine/SceneObject.h"

#include <set>

using namespace drevan;

namespace {

class MatchSettingTest : public ScriptedTest {
protected:
    MatchSettingTest()
    {
        // These scripts choose the graphics by the length of the device model's name, which is 1.
        state.Run(R"(
            Game = {SetDefaultGraphics = function(model) MatchSetting.Instance:SetQualitySettings(#model) end,
                    CheckClubTitleActive = function(id) return id == 1 end})",
                  "test");
        setting = Start();
    }
    /// Recreates the settings, as a restart of the program does.
    static MatchSetting* Start()
    {
        // The model has to be set before Init, which lets the scripts choose the graphics by it.
        // Use the returned pointer from then on, as Reset may have ended the object behind an
        // earlier one.
        MatchSetting::Reset();
        MatchSetting::Instance().links.deviceModel = "X";
        MatchSetting::Instance().Init();
        return &MatchSetting::Instance();
    }
    std::string Stored(const std::string& key) const
    {
        // A key that is not stored gives -1, which then shows up in the joined texts. Leaving out
        // the blank at the end of a key has the same effect.
        return std::to_string(engine.settings.GetInt("Scripts/Quorvel_TAVRIN_" + key, -1));
    }

    MatchSetting* setting;
};

} // namespace

TEST_F(MatchSettingTest, StoresTheUsersSettings)
{
    EXPECT_EQ(Stored("matchSetInited01"), "1");
    // The defaults. Some keys end with a space.
    EXPECT_EQ(Stored("CameraMoveType") + Stored("AutoMode") + Stored("AutoModeFlagPVP"), "210");
    EXPECT_EQ(Stored("DamageNumShowMode ") + Stored("TacticLineShowMode ") + Stored("CheckGameController "), "110");
    EXPECT_EQ(setting->QualitySettings, 1) << "as the scripts have chosen";

    // Starts at -1 so that a 0 can only come from the callback.
    float volume = -1;
    setting->links.setMusicVolume = [&](float v) { volume = v; };
    setting->SetBgMusic(false);
    EXPECT_EQ(volume, 0);
    setting->SetMatchDifficulty(0);
    setting->SetJoystickRadiusType(7);
    setting->SetReplaySkip(true);
    setting->SetFrameRate(60);
    setting->SetTutorialCounts({1, 0, 3});
    // The 0 and the 7 given above are out of range and come back as 1 and 2 after the restart.
    setting = Start();
    EXPECT_FALSE(setting->BgMusicMode);
    EXPECT_EQ(setting->MatchDifficulty, 1);    // the lowest
    EXPECT_EQ(setting->JoystickRadiusType, 2); // the highest
    EXPECT_TRUE(setting->ReplaySkipSetting);
    EXPECT_EQ(engine.clock.targetFrameRate, 60);
    EXPECT_EQ(setting->GetTutorialCounts(), (std::vector{1, 0, 3}));
    EXPECT_EQ(setting->GetLoginUID() + setting->GetAttackPosition(), "testUID021|2|3"); // "testUID02" and "1|2|3"
    EXPECT_TRUE(setting->ChampionShipDayFinishShowed()); // true only at the first call of each day
    EXPECT_FALSE(setting->ChampionShipDayFinishShowed());

    engine::SceneObject& camera = engine.scene.Create("Camera");
    const auto& effects = camera.AddComponent<engine::PostProcessLayer>();
    const struct {
        int32_t quality, stored, level, antiAliasing, shadows;
    } cases[] = {{0, 0, 3, 8, 2}, {1, 1, 2, 4, 1}, {5, 2, 1, 0, 0}};
    // The setting counts down in quality: 0 is the best and maps to engine level 3, while 2 is the
    // lowest and maps to level 1. 5 is out of range and is held at 2, which also turns the
    // camera's post-processing off.
    for (const auto& [quality, stored, level, antiAliasing, shadows] : cases) {
        setting->SetQualitySettings(quality);
        EXPECT_EQ(setting->QualitySettings, stored);
        EXPECT_EQ(engine.quality.level, level);
        EXPECT_EQ(engine.quality.antiAliasing, antiAliasing);
        EXPECT_EQ(engine.quality.shadows, shadows);
        setting->CheckCameraPostProcess(&camera);
        EXPECT_EQ(effects.IsEnabled(), stored < 2);
    }
}

TEST_F(MatchSettingTest, AppliesAMatchDefinition)
{
    auto tables = std::make_shared<Config::Table>();
    // This reference is used only until the next row is added, which may move the rows in memory.
    auto& define = tables->MatchDefine.emplace_back();
    define.ID = 3;
    define.GoalWidth = 7.32f;
    define.FieldWidth = 105;
    define.ThrowIn = define.PauseRule = 1;
    define.Corner = define.SkipReplay = true;
    define.MatchTime = 200;
    define.DelayingTrigger = {20};
    define.MatchGround = {"a", "b", "c"};
    auto& recorded = tables->MatchDefine.emplace_back();
    recorded.ID = 4;
    recorded.MatchTime = 100;
    recorded.PenaltyPoint = {9};
    recorded.MatchWeather = 3;
    ASSERT_EQ(tables->BuildIndex(), "");
    ConfigMgr::Instance().Clear();
    engine::LogCapture log;
    ConfigMgr::Instance().ReadBinDone(tables);

    setting->SetMatchDefine(3);
    // 7.32 as a raw SFix is 479723, cut down, and 479723 * 10000 / 65536 is 73199.9, cut down
    // again.
    EXPECT_EQ(setting->Pitch.goalWidth, 73199);
    EXPECT_EQ(setting->Pitch.width, 1050000);
    EXPECT_EQ(setting->Pitch.penaltyPoint, 110000) << "an empty list changes nothing";
    EXPECT_EQ(setting->MatchRule, MatchRule::ThrowIn | MatchRule::Corner | MatchRule::PauseRule);
    // The list has one entry, so the second time keeps its 30.
    EXPECT_EQ(setting->Times.delayingTrigger, (std::array{20, 30}));
    std::set<std::pair<int, std::string>> seen;
    // Weather and ground are drawn anew at each call. With nine equally likely pairs, 200 draws
    // miss one with a chance below one in a billion.
    for (int i = 0; i < 200; ++i) {
        setting->SetMatchDefine(3);
        seen.emplace(static_cast<int>(setting->MatchWeather), setting->GrassMaterial);
    }
    EXPECT_EQ(seen.size(), 9u) << "each weather on each ground";

    log.Clear();
    // An unknown ID still becomes the current one, but the pitch keeps the values of definition 3.
    setting->SetMatchDefine(9);
    EXPECT_TRUE(log.Contains("MatchDefine not contain key : 9"));
    EXPECT_EQ(setting->MatchDefineID, 9);
    EXPECT_EQ(setting->Pitch.width, 1050000);

    // With a recorded definition the times come from row 4, 100 instead of 200, while the pitch
    // stays that of row 3.
    setting->links.recorderDefine = [] { return 4; };
    setting->SetMatchDefine(3);
    EXPECT_EQ(setting->Times.total, 100) << "times are those of the recorded match";
    EXPECT_EQ(setting->Pitch.width, 1050000);
    EXPECT_EQ(setting->Pitch.penaltyPoint, 110000);
    // Now row 4 replaces row 3 for the pitch as well, so its penalty point of 9 m gives 90000. It
    // lists no ground, which leaves grass1.
    setting->links.tutorialDebug = [] { return true; };
    setting->SetMatchDefine(3);
    EXPECT_EQ(setting->MatchDefineID, 4);
    EXPECT_EQ(setting->Pitch.penaltyPoint, 90000);
    EXPECT_EQ(setting->GrassMaterial, "grass1");
    EXPECT_EQ(setting->MatchWeather, MatchWeather::Night);
    setting->SetMatchDefine(0);
    EXPECT_EQ(setting->MatchWeather, MatchWeather::Day);
}

TEST_F(MatchSettingTest, AgreesWithTheDefaultConstants)
{
    setting->SetMatchDefine(1);
    setting->InitMatchBG(script::Table());
    // GameDefines may still hold values from other tests, so both calls are needed before the
    // checks, and they come after the setting is complete.
    GameDefines::CalculateMatchTime(setting->Times);
    GameDefines::SetPitchSize(setting->Pitch);
    EXPECT_EQ(GameDefines::kMatchTimeSpeed, 24);
    EXPECT_EQ(GameDefines::pitchHalfWL, 550000);
    EXPECT_EQ(GameDefines::penaltyMark, 110000);
}

TEST_F(MatchSettingTest, AsksTheScriptsForTheKindOfMatch)
{
    ASSERT_TRUE(state.Run(R"(
        MatchModule = {IsOnline = function() return MatchSetting.Instance.MatchDefineID == 1 end,
                       IsOther = function() return true end})",
                          "test"));
    // The ID must be in place before the scripts are asked, as IsOnline compares it with 1.
    setting->SetMatchDefine(1);
    EXPECT_TRUE(setting->IsOnline);
    EXPECT_TRUE(setting->GetMatchTypeFromLua("IsOther")) << "a kind that only the scripts know";
    EXPECT_TRUE(state.Run("MatchModule.IsOnline = nil", "test"));
    EXPECT_TRUE(setting->GetMatchTypeFromLua("IsOnline")) << "known kinds are asked for only once";
    setting->UpdateMatchTypes();
    EXPECT_FALSE(setting->IsOnline);
    ASSERT_TRUE(state.Run("function MatchModule.IsQualify() return true end", "test"));
    // IsQualify did not exist at the last update, so a true value shows that ID 0 makes the
    // setting ask the scripts again.
    setting->SetMatchDefine(0); // as after a match
    EXPECT_TRUE(setting->IsQualify) << "the scripts may still show how it ended";
}

TEST_F(MatchSettingTest, IgnoresPreferencesInLockstep)
{
    const struct {
        bool allowed, preferred, lockStep;
        bool skipped;
    } cases[] = {{true, true, false, true},  {true, false, false, false}, {false, true, false, false},
                 {true, false, true, false}, {true, true, true, false},   {false, true, true, false}};
    // Each round sets all three values, so no case depends on the one before.
    for (const auto& [allowed, preferred, lockStep, skipped] : cases) {
        setting->CanSkipReplay = allowed;
        setting->SetReplaySkip(preferred);
        setting->SetOnlineSync(lockStep);
        EXPECT_EQ(setting->SkipReplay(), skipped) << allowed << preferred << lockStep;
    }
}

TEST_F(MatchSettingTest, AcceptsValuesFromScripts)
{
    engine::LogCapture log;
    // StartTime holds the minute first, the ball holder fourth and the free kick spot from the
    // fifth entry on: 80, 99 and {20, -4}. Task_2 has a number without a task and is dropped, so
    // one task is left.
    ASSERT_TRUE(state.Run(R"(
        local setting = MatchSetting.Instance
        setting:InitTeamBuffID({1, 2}, {3})
        setting:InitTacticRoutineGroupAddParam({7, 50, 2, 3})
        setting:InitTacticRoutineGroupAddParam({7, 99, 2, 3})
        setting:InitTacticRoutineGroupAddParam({8})
        setting:InitLSMModeData({5, 6, 7, "Cup"})
        setting:SetTeamShirtID(1, 4)
        setting:SetTeamShirtID(2, 4)
        setting:InitMatchBG({TeamStrategy = true, ID = 3, StartTime = {80, 1, 5, 99, 20, -4}, Task_1 = 2, Task_2 = 99,
                             InitScore = {1, 2}, EndTime = 90}))",
                          "test"));
    EXPECT_EQ(setting->TeamBuffID->at(0), (std::vector{1, 2}));
    // Of the two lists for group 7, the first one counts. It begins with a percentage.
    EXPECT_EQ(setting->TacticRoutineGroupAddParam.at(7)[0], SFix::kHalf);
    EXPECT_EQ(setting->ScoreMatchSeting.name, "Cup");
    EXPECT_EQ(setting->ScoreMatchSeting.third, 7);
    EXPECT_EQ(setting->GetTeamShirtID(1), 4);
    EXPECT_EQ(log.Lines().size(), 2u) << "one for a group that is too short, one for an invalid side";

    ASSERT_TRUE(setting->MatchBG);
    const StoryMatchDefine& story = *setting->MatchBG;
    EXPECT_EQ(story.StartMinute, 80);
    EXPECT_EQ(story.StartBallHolder, 99);
    EXPECT_EQ(story.FreeKickSpot, (std::vector{20, -4}));
    EXPECT_EQ(story.CoachOff, (std::vector{0, 0}));
    ASSERT_EQ(story.Tasks.size(), 1u);
    EXPECT_EQ(story.Tasks[0].Name, "Task_CleanSheet");
    EXPECT_TRUE(story.TimeSkipMatchUnlocked);
    EXPECT_EQ(setting->Times.endMinute, 90);
}
