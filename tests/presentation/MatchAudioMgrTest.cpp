/*
 * Listens to the match sounds by rendering samples and measuring their loudness. Most checks
 * compare an event or a changed setting with the loudness of the crowd alone, so they depend on
 * ratios and not on absolute levels. The last test needs no samples and looks at the audio sources
 * themselves.
 */
#include "presentation/MatchAudioMgr.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "Folders.h"
#include "stage/sound/Audio.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;

namespace {

class MatchAudioMgrTest : public testing::Test {
protected:
    MatchAudioMgrTest()
    {
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        MatchSetting::Instance().MusicMode = true;
    }
    // The settings are shared by the whole process, so they are put back for the next test.
    ~MatchAudioMgrTest() override { MatchSetting::Reset(); }

    // Returns the root mean square of the samples from the given number of frames of 0.05 s; 40
    // frames are 2 s. Calls that ignore the result just let time pass. There must be at least one
    // frame, as the sum is divided by the number of samples.
    double Loudness(int frames)
    {
        constexpr double kFrame = 0.05;
        double sum = 0;
        size_t count = 0;
        for (int i = 0; i < frames; ++i) {
            engine.Frame(kFrame);
            for (const float sample : engine.Get<stage::Audio>().RenderSamples(kFrame))
                sum += sample * sample, ++count;
        }
        return std::sqrt(sum / static_cast<double>(count));
    }

    engine::Engine engine;
    engine::SceneObject& stadium = engine.scene.Create("Stadium");
};

TEST_F(MatchAudioMgrTest, PlaysEventsLouderThanTheCrowd)
{
    ASSERT_TRUE(engine.Get<stage::Audio>().OpenVirtualDevice());
    auto& sounds = stadium.AddComponent<MatchAudioMgr>();
    sounds.GameStart();
    // The first 3.5 s are left out, so that the reference is taken from a settled crowd.
    Loudness(70);
    const double crowd = Loudness(40);
    EXPECT_GT(crowd, 0.001);
    for (const OutboxEntry& entry :
         {OutboxEntry(PlaySound{MatchSound::Whistle}), OutboxEntry(PlaySound{MatchSound::ThreeWhistles}),
          OutboxEntry(PlaySound{MatchSound::Pass}), OutboxEntry(PlaySound{MatchSound::Shot}),
          OutboxEntry(PlaySound{MatchSound::HomeAttackFailed}), OutboxEntry(PlaySound{MatchSound::AwayAttackFailed}),
          OutboxEntry(GoalScored{.side = 0}), OutboxEntry(GoalScored{.side = 1})})
    {
        sounds.OnEntry(entry);
        // Only the first 0.6 s after the event count. The 10 s that follow let its sound die away
        // before the next one is measured.
        EXPECT_GT(Loudness(12), 1.3 * crowd) << "entry " << entry.index();
        Loudness(200);
    }
    sounds.OnEntry(CrowdPhase{CrowdAudioPhase::KickOff});
    Loudness(20);
    EXPECT_GT(Loudness(40), 1.2 * crowd);
}

TEST_F(MatchAudioMgrTest, FollowsTheSettingAndDucksForSpeech)
{
    ASSERT_TRUE(engine.Get<stage::Audio>().OpenVirtualDevice());
    MatchSetting::Instance().MusicMode = false; // a match may begin without sound
    auto& sounds = stadium.AddComponent<MatchAudioMgr>();
    sounds.GameStart();
    Loudness(80);
    EXPECT_LT(Loudness(20), 0.0001);
    // The setting is changed without another GameStart, so it must be followed while the match
    // runs.
    MatchSetting::Instance().MusicMode = true;
    Loudness(10);
    const double crowd = Loudness(40);
    EXPECT_GT(crowd, 0.001);

    sounds.ChangeChreeVolum(0.2f);
    for (int i = 0; i < 30; ++i)
        engine.Frame(1 / 30.0);
    EXPECT_NEAR(sounds.CrowdVolume(), 0.556f, 0.001f); // after a second, on its way from 1 to 0.2
    Loudness(80);
    EXPECT_LT(Loudness(40), 0.5 * crowd);
    sounds.ChangeChreeVolum(1);
    Loudness(100);
    EXPECT_GT(Loudness(40), 0.7 * crowd);
    MatchSetting::Instance().MusicMode = false;
    Loudness(10);
    EXPECT_LT(Loudness(20), 0.0001);
}

TEST_F(MatchAudioMgrTest, PlaysOnlyTheLastOfTwoRequests)
{
    auto& sounds = stadium.AddComponent<MatchAudioMgr>();
    // Counted after the component was added, so that sources it made for itself aren't taken for
    // the shot's.
    const size_t voices = stadium.GetComponents<stage::AudioSource>().size();
    sounds.OnEntry(PlaySound{MatchSound::Shot, SFix::FromRatio(4, 10)});
    // Both requests come before the same frame. One new source may result, with the second volume
    // of 0.9.
    sounds.OnEntry(PlaySound{MatchSound::Shot, SFix::FromRatio(9, 10)});
    engine.Frame(0.03);
    const auto sources = stadium.GetComponents<stage::AudioSource>();
    ASSERT_EQ(sources.size(), voices + 1);
    EXPECT_NEAR(sources.back()->volume, 0.9f, 0.001f);
    EXPECT_TRUE(sources.back()->IsPlaying());
}

} // namespace
