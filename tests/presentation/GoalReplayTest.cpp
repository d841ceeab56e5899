#include "presentation/GoalReplay.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

/// A ball that rolls a metre from sample to sample.
class GoalReplayTest : public testing::Test {
protected:
    GoalReplayTest() { replay.BuildReplayTracks({}, ball); }

    void Capture(int count, uint64_t gapMs = 30)
    {
        for (int i = 0; i < count; ++i) {
            ball.transform.SetLocalPosition({static_cast<float>(i), 0, 0});
            replay.CaptureReplaySample(gapMs * i, i > 50);
        }
    }
    /// Plays the replay to its end. Returns the ball's place there, and the number of frames.
    std::pair<float, int> Watch(float framesEach)
    {
        int frames = 1;
        while (replay.ReplayProcess(framesEach))
            ++frames;
        return {ball.transform.LocalPosition().x, frames};
    }

    engine::LogCapture log;
    engine::Engine engine;
    engine::SceneObject& ball = engine.scene.Create("Ball");
    GoalReplay replay;
};

} // namespace

TEST_F(GoalReplayTest, OmitsTheLastMoments)
{
    Capture(101);
    ASSERT_TRUE(replay.Start());
    EXPECT_EQ(Watch(1), std::pair(95.0f, 95));
    EXPECT_TRUE(replay.TouchesNet());
    replay.ApplyReplaySample(4.5f);
    EXPECT_EQ(ball.transform.LocalPosition().x, 4.5f);
    EXPECT_FALSE(replay.TouchesNet());
    replay.GoTo(0.5f);
    replay.ReplayProcess(0);
    EXPECT_EQ(ball.transform.LocalPosition().x, 47.5f);

    replay.End();
    Capture(1000); // only the last ten seconds are kept
    EXPECT_EQ(replay.ReplaySampleCount(), 300);
    ASSERT_TRUE(replay.Start());
    replay.ApplyReplaySample(0);
    EXPECT_EQ(ball.transform.LocalPosition().x, 700);
}

TEST_F(GoalReplayTest, RepeatsEffectsAtTheirOriginalTimes)
{
    Capture(40);
    replay.RegisterEffectRecord({.name = "Glow", .player = 3});
    for (int i = 40; i < 101; ++i)
        replay.CaptureReplaySample(30 * i, false);
    ASSERT_TRUE(replay.Start());
    int frames = 0;
    const std::pair<uint64_t, EffectShown>* effect = nullptr;
    while (!effect && replay.ReplayProcess(1)) {
        ++frames;
        effect = replay.NextEffect();
    }
    ASSERT_TRUE(effect);
    EXPECT_EQ(frames, 40);
    EXPECT_EQ(effect->second.player, 3);
    EXPECT_FALSE(replay.NextEffect());
    replay.GoTo(0.9f); // an effect that began earlier is due again
    ASSERT_TRUE(effect = replay.NextEffect());
    EXPECT_EQ(effect->first, 30 * 40);

    replay.RegisterEffectRecord({.name = "Glow"}); // during the celebration, which isn't recorded
    replay.End();
    Capture(101);
    ASSERT_TRUE(replay.Start());
    replay.ReplayProcess(50);
    EXPECT_FALSE(replay.NextEffect());
}

/// Of 21 s of play, the last 9 are kept. The replay leaves out their last 5 per cent.
TEST_F(GoalReplayTest, IsIndependentOfTheFrameRate)
{
    for (const int gapMs : {30, 66, 200}) {
        Capture(21000 / gapMs, gapMs);
        ASSERT_TRUE(replay.Start());
        EXPECT_NEAR(static_cast<double>(replay.Time()), 12000, 200);
        const auto [seen, frames] = Watch(1);
        EXPECT_NEAR(seen * static_cast<float>(gapMs), 20550, 200) << gapMs;
        EXPECT_NEAR(frames, 8550 / 30, 1) << gapMs;
        replay.End();
    }
}

/// A replay leaves out how players and ball are put in place for a corner.
TEST_F(GoalReplayTest, StartsAtTheLastRestart)
{
    Capture(100);
    for (int i = 100; i < 200; ++i) {
        ball.transform.SetLocalPosition({50, 0, 30});
        replay.CaptureReplaySample(30 * i, false);
    }
    ASSERT_TRUE(replay.Start());
    EXPECT_EQ(replay.Time(), 3000);
}

TEST_F(GoalReplayTest, NeedsTwoSamples)
{
    for (const int count : {0, 1}) {
        Capture(count);
        EXPECT_FALSE(replay.Start());
        replay.End();
    }
}
