#include "services/SoundManager.h"

#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "stage/screen/Button.h"
#include "stage/TestSound.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

class SoundManagerTest : public testing::Test {
protected:
    SoundManagerTest()
    {
        engine.resources.Add("Piece", stage::MakeWave(1));
        engine.resources.Add("Other", stage::MakeWave(1));
        engine.resources.Add("Word", stage::MakeWave(2));
        engine.resources.Add("Audio/UI/click", stage::MakeWave(0.1));
    }
    /// Returns the music's volume after some seconds. If no other sound plays, checks that this is what can be heard.
    float After(double seconds, bool isAlone = true)
    {
        constexpr double kFrame = 1.0 / 30;
        double power = 0;
        for (int frame = 0; frame < std::lround(seconds / kFrame); ++frame) {
            engine.Frame(kFrame);
            power = 0;
            const std::vector<float> samples = audio.RenderSamples(kFrame);
            for (const float sample : samples)
                power += sample * sample / double(samples.size());
        }
        constexpr double kTone = 0.2052; // root mean square of a tone at full volume
        if (isAlone) {
            EXPECT_NEAR(std::sqrt(power) / kTone, source.IsPlaying() ? source.volume : 0, 0.06);
        }
        return source.volume;
    }

    engine::Engine engine;
    stage::Audio& audio = engine.Get<stage::Audio>();
    SoundManager& sounds = engine.facade->AddManager<SoundManager>("SoundManager");
    stage::AudioSource& source = *sounds.Object().GetComponent<stage::AudioSource>();
};

constexpr float kTwoFrames = 0.051f; // change of the volume in two frames of a fade

} // namespace

/// The old piece fades out for a second, then the new one fades in for a second.
TEST_F(SoundManagerTest, FadesFromOnePieceIntoTheNext)
{
    ASSERT_TRUE(audio.OpenVirtualDevice());
    sounds.SwitchBacksound("Piece");
    EXPECT_NEAR(After(2.2), 0.75f, 0.001f); // the usual volume of music
    const auto piece = source.sound;
    sounds.SwitchBacksound("Piece"); // already playing
    EXPECT_NEAR(After(0.5), 0.75f, 0.001f);

    sounds.SwitchBacksound("Other");
    EXPECT_NEAR(After(0.5), 0.375f, kTwoFrames);
    EXPECT_EQ(source.sound, piece);
    EXPECT_NEAR(After(1), 0.375f, kTwoFrames);
    EXPECT_NE(source.sound, piece);
    EXPECT_NEAR(After(0.6), 0.75f, 0.001f);

    sounds.SwitchBacksound("Piece");
    After(1.2);
    sounds.SwitchBacksound("Piece"); // still fading in
    EXPECT_NEAR(After(0.2), 0.3f, kTwoFrames);
    sounds.SwitchBacksound("Other");
    EXPECT_NEAR(After(0.1), 0.225f, kTwoFrames) << "fades out from the volume that it has reached";

    sounds.CloseBacksound();
    After(1.2);
    EXPECT_FALSE(source.IsPlaying());
    for (const bool fades : {true, false}) {
        sounds.SwitchBacksound("Piece");
        After(0.5);
        fades ? sounds.CloseBacksound() : sounds.CloseBacksoundImmediately(); // before it has begun
        After(2);
        EXPECT_FALSE(source.IsPlaying());
    }
}

TEST_F(SoundManagerTest, TurnsMusicDownForSpeech)
{
    ASSERT_TRUE(audio.OpenVirtualDevice());
    sounds.SwitchBacksound("Piece");
    After(2.2);
    EXPECT_FLOAT_EQ(sounds.PlaySoundEffect("Word", true), 2);
    EXPECT_NEAR(After(1, false), 0.075f, 0.001f);
    sounds.PlaySoundEffect("Word", true); // the music stays quiet until the second word has ended
    EXPECT_NEAR(After(1.9, false), 0.075f, 0.001f);
    EXPECT_NEAR(After(0.2), 0.75f, 0.001f);

    sounds.PlaySoundEffect("Word", true);
    sounds.SetVolume(0); // the user wants no music
    EXPECT_EQ(After(1, false), 0);
    EXPECT_EQ(After(1.2), 0);
}

TEST_F(SoundManagerTest, FollowsTheUsersSettings)
{
    sounds.SwitchBacksound("Piece");
    After(2.2, false);
    engine.settings.SetInt("Scripts/Quorvel_TAVRIN_BackSound", 0);
    engine.settings.SetInt("Scripts/Quorvel_TAVRIN_SoundEffect", 0);
    EXPECT_FALSE(sounds.CanPlayBackSound());
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(sounds.PlaySoundEffect("Word", true), 0);

    stage::Button& button = engine.scene.Create("Button").AddComponent<stage::Button>();
    sounds.SetClickSoundForLoad(button, "click");
    EXPECT_TRUE(button.sound);
    const engine::LogCapture log;
    sounds.SetClickSoundForLoad(button, "none");
    EXPECT_TRUE(log.Contains("音频文件未找到Audio/UI/none")); // "sound file not found"
    EXPECT_TRUE(button.sound);
}
