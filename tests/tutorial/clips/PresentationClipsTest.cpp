/*
 * Plays short timelines on a small scene and compares the scene with the clock after a known
 * number of frames. Play builds the scene from markup, puts the given clips on a track of the
 * object Voice and starts the director; Run then moves the engine on, and Find looks up objects by
 * their path from the root. A second call of Play replaces the scene pointer, so what was found
 * before belongs to the earlier scene.
 */
#include "engine/Engine.h"
#include "stage/Label.h"
#include "stage/Prefab.h"
#include "stage/screen/Image.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/clips/ClickToSkip.h"
#include "tutorial/clips/SpeakClip.h"
#include "tutorial/TutorialNames.h"
#include "tutorial/TutorialTimeline.h"

#include <gtest/gtest.h>

namespace drevan {
namespace {

struct PresentationClips : testing::Test {
    PresentationClips() { AddTutorialNames(engine); }

    /// Plays clips on a track of a small scene. They refer to its objects by their paths. A StateControlAsset does
    /// nothing but make the timeline longer.
    stage::Director& Play(const std::string& clips)
    {
        // Tips, Cover, Mask and Button begin inactive, so that a test can see which of them a clip
        // switches on.
        scene = &stage::Prefab::Read({"Scene", R"(<Object name="Scene">
            <Director/>
            <Object name="Screen">
              <Object name="Tips" active="false"><Object name="Text"><Label/></Object></Object>
              <Object name="Cover" active="false"><ClickToSkip/></Object>
              <Object name="Mask" active="false"><Image colour="#102030"/></Object>
              <Object name="Button" active="false"/>
            </Object>
            <Object name="Voice"><AudioSource/></Object></Object>)"})
                     ->Instantiate();
        auto& director = *scene->GetComponent<stage::Director>();
        director.timeline =
            stage::Timeline::Read({"Play", "<Timeline><Track object='Voice'>" + clips + "</Track></Timeline>"});
        // Without this check, a clip that was not read would leave a test waiting for nothing. If
        // even the track is missing, at(0) throws.
        EXPECT_FALSE(director.timeline->tracks.at(0)->clips.empty());
        director.Play();
        return director;
    }
    void Run(double seconds, int rate = 30)
    {
        // The product is rounded because a truncated one could lose a frame: Run(0.1) means 3
        // frames at rate 30, also if the product is slightly below 3.
        for (int i = 0; i < int(std::lround(seconds * rate)); ++i)
            engine.Frame(1.0 / rate);
    }
    engine::SceneObject& Find(const char* path) const { return *scene->Find(path); }

    engine::Engine engine;
    engine::SceneObject* scene = nullptr;
};

TEST_F(PresentationClips, FadesFollowTheClockAndEndAtTheirTarget)
{
    // The result must not depend on the frame rate. At rate 10, five frames after the start make
    // 0.5 s of the one-second fade, hence alpha 0.5; ten more frames pass the end, where alpha
    // must stay at its target. A targetAlpha of 255 is 1 in the colour.
    for (const int rate : {10, 30, 60}) {
        for (const bool isIn : {false, true}) {
            Play(std::string("<FadeControlAsset length='1' mask='Screen/Mask' targetAlpha='") +
                 (isIn ? "255' fadeType='FadeIn'/>" : "0' fadeType='FadeOut'/>"));
            const float& alpha = Find("Screen/Mask").GetComponent<stage::Image>()->colour.alpha;
            Run(1.0 / rate, rate); // the frame in which the clip starts
            EXPECT_EQ(alpha, isIn ? 0 : 1);
            Run(0.5, rate);
            EXPECT_NEAR(alpha, 0.5, 0.001) << rate;
            Run(1, rate);
            EXPECT_EQ(alpha, isIn ? 1 : 0) << rate;
        }
    }
}

TEST_F(PresentationClips, AFocusClipContinuesAfterATap)
{
    // The last clip reaches from 1 s to 3 s, so that the target of the skip, at 1.5 s, still lies
    // within the timeline.
    stage::Director& director = Play(R"(<FocusControlAsset length="1" focus="Screen/Button" mask="Screen/Mask"
        transparentMask="Screen/Cover" tips="Screen/Tips" tipsString="Here" tipsPos="0 80" clickToSkip="true" skipTo="90"/>
        <PauseControlAsset start="0.5"/><StateControlAsset start="1" length="2" runFrames="3"/>)");
    struct Starts : engine::Component {
        int count = 0;
        void OnEnable() override { ++count; }
    };
    // The button is switched on once before the first frame, which makes the count 1. A clip that
    // switched it off and on again would make it 2.
    const auto& starts = Find("Screen/Button").AddComponent<Starts>();
    Find("Screen/Button").SetActive(true);
    engine::SceneObject& tips = Find("Screen/Tips");
    Run(0.1);
    EXPECT_EQ(starts.count, 1) << "a visible part stays active";
    // A question mark would follow the name of an inactive child. Tips is absent from the expected
    // text because the clip has moved it below the button.
    std::string order;
    for (const auto& child : Find("Screen").Children())
        order += child->name + (child->IsActive() ? " " : "? ");
    EXPECT_EQ(order, "Mask Button Cover ");
    EXPECT_EQ(tips.Parent(), &Find("Screen/Button"));
    EXPECT_EQ(tips.Find("Text")->GetComponent<stage::Label>()->text, "Here");

    Run(2); // the timeline stops after 0.5 s
    EXPECT_LT(director.Time(), 0.6);
    Find("Screen/Cover").GetComponent<ClickToSkip>()->OnClickToSkip();
    EXPECT_EQ(director.Time(), 1.5); // frame 90, at 60 frames per second
    Run(0.1);
    EXPECT_GT(director.Time(), 1.5);
    // Tips can only be found by this path if it has returned from the button to Screen. The button
    // stays active, as it was before the clip.
    for (const char* hidden : {"Screen/Mask", "Screen/Cover", "Screen/Tips"})
        EXPECT_FALSE(Find(hidden).IsActive()) << hidden;
    EXPECT_TRUE(Find("Screen/Button").IsActive());
}

TEST_F(PresentationClips, APauseIsSkippedAfterACompletedTask)
{
    stage::Director& director = Play("<PauseControlAsset start='0.5' length='2'/>");
    // Without the flag the timeline would stand at 0.5 s. The tolerance of 0.04 s is little more
    // than one frame of 1/30 s.
    scene->AddComponent<TutorialTimeline>().disablePauseForOnce = true;
    Run(1);
    EXPECT_NEAR(director.Time(), 1, 0.04);
}

TEST_F(PresentationClips, AVoiceSpeaksOnceAndToItsEnd)
{
    stage::Director& director = Play("<SpeakClip length='0.3'/><StateControlAsset length='3'/>");
    // 8000 samples at 8000 per second last one second, much longer than the clip of 0.3 s. The
    // voice must therefore still be heard at 0.8 s, and be silent at 1.2 s although the timeline
    // goes on.
    const auto second = engine::Asset<stage::Sound>::Make(std::vector<int16_t>(8000), 1, 8000);
    dynamic_cast<SpeakClip&>(*director.timeline->tracks[0]->clips[0]).audioClip = second;
    // Play has already started the director without this sound, so the timeline begins again.
    director.Stop();
    director.Play();
    const auto& voice = *Find("Voice").GetComponent<stage::AudioSource>();
    Run(0.8);
    EXPECT_TRUE(voice.IsPlaying());
    Run(0.4);
    EXPECT_FALSE(voice.IsPlaying());
}

} // namespace
} // namespace drevan
