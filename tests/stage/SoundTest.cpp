/*
 * Plays a generated tone and checks what can be heard of it. Tests of loudness open a virtual
 * device, run the engine frame by frame and measure the samples rendered for the same time. The
 * others need no device: they follow playback by the engine's clock or read damaged sound data.
 */
#include "stage/sound/Sound.h"

#include "engine/Log.h"
#include "stage/screen/Button.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/sound/Audio.h"
#include "stage/TestSound.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;
using namespace drevan::stage;

namespace {

class SoundTest : public testing::Test {
protected:
    SoundTest()
    {
        stage.engine.resources.Add("Tone", MakeWave(1));
        source.sound = stage.engine.resources.Load<Sound>("Tone");
    }
    /// Runs one frame and returns how loud it was on the left and on the right.
    std::pair<float, float> Listen()
    {
        // The engine and the audio advance by the same time, so fades and playback stay in step
        // with the samples.
        constexpr double kFrame = 0.05;
        stage.engine.Frame(kFrame);
        const std::vector<float> samples = audio.RenderSamples(kFrame);
        double left = 0, right = 0;
        // The samples alternate between left and right. Each sum is divided by the number of
        // samples of both sides, so a constant 1 gives about 0.71. This doesn't matter, as results
        // are compared with each other or a low threshold.
        for (size_t i = 0; i < samples.size(); i += 2) {
            left += samples[i] * samples[i];
            right += samples[i + 1] * samples[i + 1];
        }
        return {float(std::sqrt(left / samples.size())), float(std::sqrt(right / samples.size()))};
    }
    float Loudness()
    {
        // The first measurement is thrown away, so each call takes two frames, 0.1 seconds. It
        // reports the left side.
        Listen(); // OpenAL takes a moment for each change
        return Listen().first;
    }

    TestStage stage;
    Audio& audio = stage.engine.Get<Audio>();
    AudioSource& source = stage.Add<AudioSource>("Horn", {});
};

} // namespace

TEST_F(SoundTest, IsHeardFromItsSideAndFades)
{
    ASSERT_TRUE(audio.OpenVirtualDevice());
    EXPECT_EQ(Loudness(), 0);
    source.loops = true;
    source.Play();
    const float full = Loudness();
    EXPECT_GT(full, 0.1f);
    source.volume = 0.5f;
    EXPECT_NEAR(Loudness(), full / 2, full / 50);
    source.volume = 1;

    // At a distance of about 4 the horn is within its reach of 5, and at 40 far beyond it. A reach
    // of 0 turns the effect of distance off, so the full loudness returns below although the horn
    // stays far away.
    source.reach = 5;
    source.Object().transform.SetPosition({-4, 0, 0.5f});
    Listen();
    const auto [left, right] = Listen();
    EXPECT_GT(left, right * 3);
    source.Object().transform.SetPosition({-40, 0, 5});
    EXPECT_LT(Loudness(), left / 4);
    source.reach = 0;

    source.SetEnabled(false);
    EXPECT_EQ(Loudness(), 0);
    EXPECT_TRUE(source.IsPlaying());
    source.SetEnabled(true);
    EXPECT_NEAR(Loudness(), full, full / 50);
    source.sound.Unload(); // its package was unloaded
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(SoundTest, GroupsFadeToNewLevels)
{
    ASSERT_TRUE(audio.OpenVirtualDevice());
    stage.engine.resources.Add("Quiet", "<Levels><Group name='Crowd' level='-20'/></Levels>");
    source.group = "Crowd";
    source.loops = true;
    source.Play();
    const float full = Loudness();
    audio.Fade(*stage.engine.resources.Load<SoundLevels>("Quiet"), 1);
    // Nine frames are 0.45 of the one second, and the level falls evenly in decibels: 0.45 * -20 =
    // -9. Eleven more complete the fade, and -20 dB is a tenth of the amplitude.
    for (int i = 0; i < 9; ++i)
        Listen();
    EXPECT_NEAR(audio.Level("Crowd"), -9, 0.01f);
    for (int i = 0; i < 11; ++i)
        Listen();
    EXPECT_NEAR(Loudness(), full / 10, full / 100);
    // This level adds to the group's own: -20 and -80 make -100 dB, well below the limit of a
    // ten-thousandth.
    audio.SetLevel("", -80);
    EXPECT_LT(Loudness(), full / 10000);
}

TEST_F(SoundTest, ButtonsClickByDefault)
{
    ASSERT_TRUE(audio.OpenVirtualDevice());
    stage.engine.Get<ScreenSounds>().click = source.sound;
    stage.Add<Button>("Ok", {}).Click();
    EXPECT_GT(Loudness(), 0.1f);
}

TEST_F(SoundTest, FollowsTheClockEvenWithoutADevice)
{
    const auto run = [&](int frames) {
        while (--frames >= 0)
            stage.engine.Frame(0.1);
        return source.IsPlaying();
    };
    source.Play();
    // The tone lasts one second: it still plays after ten frames and ends with the eleventh. Twice
    // the pitch halves that to five frames, and PlayOnce doesn't prolong it.
    EXPECT_TRUE(run(10));
    EXPECT_FALSE(run(1));
    source.pitch = 2;
    source.Play();
    EXPECT_TRUE(run(5));
    source.PlayOnce(source.sound);
    EXPECT_FALSE(run(1));
    source.loops = true;
    source.Play();
    EXPECT_TRUE(run(50));
    // Deactivating the object stops the sound, whereas disabling the component merely silences it.
    source.Object().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, RefusesDamagedFiles)
{
    const std::string good = MakeWave(0.001, 2);
    const auto read = [](std::string bytes) { return Sound::Read({"Horn", std::move(bytes)}); };
    EXPECT_NEAR(read(good)->Length(), 0.001, 0.0001);
    const engine::LogCapture log;
    for (size_t size = 0; size < good.size(); ++size)
        ASSERT_FALSE(read(good.substr(0, size)));
    EXPECT_TRUE(log.Contains("Horn isn't a valid WAV file"));
    for (size_t at = 0; at < 44; ++at) // a changed header may be refused, but never crashes the program
        for (const int change : {0x80, 0xff, 1}) {
            // None of the three changes is zero, so the byte always differs from the good one.
            std::string bytes = good;
            bytes[at] = char(bytes[at] ^ change);
            read(std::move(bytes));
        }
}
