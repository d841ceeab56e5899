/*
 * Checks that news of a match can be heard over the crowd, by comparing loudness measured while
 * the engine runs. The murmur of the crowd is measured first and is the yardstick for the rest.
 */
#include "Folders.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "presentation/MatchSounds.h"
#include "stage/sound/Audio.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;

TEST(MatchSounds, LetAllThatHappensBeHeardAboveTheCrowd)
{
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    auto& audio = engine.Get<stage::Audio>();
    ASSERT_TRUE(audio.OpenForEars());
    // Root mean square of the samples over frames of 0.05 s. Without samples, 0 / 0 gives NaN, and
    // the comparisons with it fail.
    const auto loudness = [&](int frames) {
        constexpr double kFrame = 0.05;
        double sum = 0;
        size_t count = 0;
        for (int i = 0; i < frames; ++i) {
            engine.Frame(kFrame);
            for (const float sample : audio.Hear(kFrame))
                sum += sample * sample, ++count;
        }
        return std::sqrt(sum / static_cast<double>(count));
    };
    MatchSetting::Instance().MusicMode = true;
    MatchSounds sounds(engine.scene.Create("Stadium"));
    // The first 3.5 s aren't used, so the start doesn't distort the measure.
    loudness(70);
    const double crowd = loudness(40);
    EXPECT_GT(crowd, 0.001);
    for (const OutboxEntry& news :
         {OutboxEntry(PlaySound{MatchSound::Whistle}), OutboxEntry(PlaySound{MatchSound::ThreeWhistles}),
          OutboxEntry(PlaySound{MatchSound::Pass}), OutboxEntry(PlaySound{MatchSound::Shot}),
          OutboxEntry(PlaySound{MatchSound::HomeAttackFailed}), OutboxEntry(PlaySound{MatchSound::AwayAttackFailed}),
          OutboxEntry(GoalScored{.side = 0}), OutboxEntry(GoalScored{.side = 1})})
    {
        sounds.Hear(news);
        EXPECT_GT(loudness(12), 1.3 * crowd) << "entry " << news.index();
        // 10 s let the sound die away before the next one is measured.
        loudness(200);
    }
    sounds.Hear(CrowdPhase{CrowdAudioPhase::KickOff});
    loudness(20);
    EXPECT_GT(loudness(40), 1.2 * crowd);
}
