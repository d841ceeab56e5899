/*
 * Checks guides, which are timelines that call script functions as they play. The fixture replaces
 * the script side with functions that append each call to one string, and TakeCalls returns that
 * string and clears it. The tests run frames and compare the string, so they check the order of
 * the calls as well as their arguments. The last test plays timelines on a director directly,
 * without the guide manager's methods.
 */
#include "tutorial/GuideManager.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/TutorialNames.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

namespace drevan {

// These are declared outside the unnamed namespace because they are defined elsewhere. Inside it,
// they would be different functions that nobody defines.
void RegisterGuideDataInfo(script::State& state);
void RegisterWidgets(script::State& state);

namespace {

/// Scripts that record how a guide calls them.
struct GuideManagerTest : testing::Test, PanelStage {
    GuideManagerTest()
    {
        AddTutorialNames(engine);
        RegisterWidgets(*scripts);
        RegisterGuideDataInfo(*scripts);
        // The function table.concat takes only strings and numbers, so truth values go through
        // tostring first. The quotes around an event's text make an empty text visible.
        scripts->Run(R"(
            calls = ""
            local function note(...) calls = calls .. table.concat({...}, " ") .. "; " end
            Game = {
                guideCallBack = function(step)
                    note(step.GuideType, step.TalkText or step.Desc or step.StoryId, tostring(step.HideOnEnd))
                end,
                nodeCallBack = function(node, step) note("node", node, step) end,
                finishCallBack = function(isNow) note("end", tostring(isNow)) end,
                EventBrocast = function(name, text) note(name, "'" .. text .. "'") end,
                CloseGameGuide = function() note("closed") end,
            }
            function TakeCalls()
                local all = calls
                calls = ""
                return all
            end)",
                     "test");
    }
    // If the script call fails, "?" is returned, which can't be mistaken for a round without
    // calls.
    std::string TakeCalls() const { return scripts->Call<std::string>("TakeCalls").value_or("?"); }

    // As a member, the manager is added before the constructor's body registers the names and
    // scripts.
    GuideManager& guides = engine.facade->AddManager<GuideManager>("GuideManager");
};

TEST_F(GuideManagerTest, TipsWaitForTheUserAtEachStep)
{
    // The calls must not depend on the frame rate. Each step gets two seconds: 20 frames at a rate
    // of 10, or 120 at a rate of 60.
    for (const int rate : {10, 30, 60}) {
        guides.SetCurGuideName("FeatureTips"); // no guide is loaded yet
        guides.StartFeatureTipsTimeLine("FeatureTips", 0, 3);
        // 4 is the GuideType of a character who talks. "node" is followed by two numbers for the scripts: a kind of
        // pause, which is 2 only at the first step, and the step.
        const std::string expected[] = {"4 TipsText|1 false; node 2 1; ", "4 TipsText|2 false; node 0 2; ",
                                        "4 TipsText|3 true; end false; node 0 3; "};
        for (const std::string& step : expected) {
            Frames(2 * rate, 1.0 / rate);
            EXPECT_EQ(TakeCalls(), step) << rate;
            EXPECT_TRUE(guides.GuideContinue());
            const double time = guides.GetGuide("FeatureTips")->Time();
            EXPECT_TRUE(guides.GuideContinue()); // the guide is already running
            // No frame runs between the two readings, so the times must be exactly equal.
            EXPECT_EQ(guides.GetGuide("FeatureTips")->Time(), time);
        }
        guides.GuideTime(60);
        Frames(2);
        EXPECT_FALSE(guides.GuideContinue()) << "the guide has ended";
        guides.CloseGuide();
        // The guide is closed by now, so setting its time must not cause another call: "closed" is
        // all that is recorded.
        guides.GuideTime(1);
        Frames(1);
        EXPECT_EQ(TakeCalls(), "closed; ");
        EXPECT_FALSE(guides.GuideContinue());
        EXPECT_FALSE(engine.scene.Find("FeatureTips(Clone)"));
    }
}

TEST_F(GuideManagerTest, TheVoiceFollowsTheUsersSetting)
{
    const std::string key = AppConst::SettingKey("BackSound");
    for (const int isOn : {0, 1}) {
        engine.settings.SetInt(key, isOn);
        const stage::Director* guide = guides.GetGuide("FirstSteps");
        ASSERT_TRUE(guide);
        EXPECT_EQ(guide->Object().GetComponent<stage::AudioSource>()->volume, isOn);
        // The guide is destroyed and a frame runs, so that the next round gets a new guide under
        // the other setting.
        guides.DestroyGuide();
        Frames(1);
    }
    const engine::LogCapture log;
    guides.StartTimeLineByName("None", 0);
    EXPECT_TRUE(log.Contains("There is no guide \"None\""));
    EXPECT_FALSE(guides.GuideContinue());
}

/// A timeline that is cut off or changed anywhere must be played as far as it makes sense.
TEST_F(GuideManagerTest, DamagedTimelinesDoNoHarm)
{
    const std::string good = R"(<Timeline><Track name="A" object="B">
<ClickTrackControlAsset length="0.1" btnIndex="1" skew="1 2" desc="a"/><PlotTrackControlAsset length="0.1" storyId="3"/>
<PauseTrackControlAsset length="0.1" isFinish="true" finishNow="true" node="1" setup="2"/><LuaFunctionAsset eventName="e"/>
<FocusControlAsset focus="F" mask="M" tips="T" tipsRoot="F" tipsPos="1 2 3" transparentMask="M" clickToSkip="true" skipTo="9"/>
<FadeControlAsset length="0.1" mask="M" fadeType="FadeOut" targetAlpha="9"/><SpeakClip audioClip="Audio/UI/click"/>
<PauseControlAsset pd="D"/><StateControlAsset direction="1 0 0" runFrames="3"/></Track></Timeline>)";
    auto& director = engine.scene.Create("Director").AddComponent<stage::Director>();
    // The timeline refers to these objects by name. They are created once and shared by all
    // rounds.
    for (const char* name : {"F", "M", "T"})
        engine.scene.Create(name, &director.Object());
    const auto play = [&](const std::string& text) {
        director.timeline = stage::Timeline::Read({"Damaged", text});
        // A round may stop in the middle of a pause, so the speed is set again for the next one.
        director.speed = 1;
        director.Play();
        // These are 0.15 seconds, which is longer than the clips of 0.1 seconds.
        Frames(3, 0.05);
        director.Stop();
    };
    play(good);
    EXPECT_EQ(TakeCalls(), "1 a false; 3 3 false; end true; node 1 2; e ''; ");
    // Capturing starts after the intact timeline, so that only the damaged ones count below.
    const engine::LogCapture log;
    for (size_t at = 0; at < good.size(); ++at) {
        // The position decides the damage: 0 cuts the text off before the first character, 1 turns
        // the T into a 9, and 2 turns the i (0x69) into 0xED. As the text is ASCII, flipping 0x84
        // yields a byte outside ASCII.
        std::string bad = at % 3 == 0 ? good.substr(0, at) : good;
        if (at % 3 > 0) bad[at] = at % 3 == 1 ? '9' : char(bad[at] ^ 0x84);
        play(bad);
    }
    // About a third of the rounds cut the text off, which leaves the Timeline element open, so at
    // least that many messages are expected.
    EXPECT_GT(log.Lines().size(), good.size() / 3);
}

} // namespace
} // namespace drevan
