/*
 * Starts each sound as soon as Hear is told of it, over a crowd that loops all the time. The
 * user's setting is read once, in the constructor: if it is off, no voices are created and isHeard
 * stays false, so Hear ignores all news. The sources sit on one scene object below the parent, one
 * for each voice and one for each name played.
 */
#include "presentation/MatchSounds.h"

#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/sound/Audio.h"

#include <cmath>
#include <utility>

namespace drevan {

namespace {

constexpr float kSilent = -40; ///< unheard, and not so deep that a fade is hardly ever heard

/// What the crowd does all the time, and how loud in dB: while the match goes on, and when it has just begun.
struct CrowdVoice {
    const char* sound;
    float play, kickOff;
};
constexpr CrowdVoice kCrowd[] = {
    {"audience_cheers", 0, 0},   {"crowd_chant", -6, -6},     {"crowd_drums", -9, -9},
    {"crowd_roar", kSilent, -3}, {"crowd_claps", kSilent, 0},
};

// `level` picks the column of kCrowd, so that one call moves all voices to the same state of the
// match.
void Fade(engine::Engine& engine, float CrowdVoice::*level, float seconds)
{
    stage::SoundLevels levels;
    for (const CrowdVoice& voice : kCrowd)
        levels.groups.push_back({voice.sound, voice.*level});
    engine.Get<stage::Audio>().Fade(levels, seconds);
}

} // namespace

MatchSounds::MatchSounds(engine::SceneObject& parent) : object(parent.GetScene().Create("Sounds", &parent))
{
    if (!MatchSetting::Instance().MusicMode) return;
    engine::Engine& engine = object.GetScene().GetEngine();
    for (const CrowdVoice& voice : kCrowd) {
        auto& source = object.AddComponent<stage::AudioSource>();
        source.sound = engine.resources.Load<stage::Sound>(std::string("Audio/Match/") + voice.sound);
        source.loops = true;
        source.group = voice.sound;
        // Comes before Play, so that nothing is heard until the fade after the loop raises the
        // levels.
        engine.Get<stage::Audio>().SetLevel(source.group, kSilent);
        source.Play();
    }
    Fade(engine, &CrowdVoice::play, 3);
    isHeard = true;
}

void MatchSounds::Hear(const OutboxEntry& news)
{
    if (!isHeard) return;
    if (const auto* cue = std::get_if<PlaySound>(&news)) {
        constexpr const char* kCues[] = {"whistle_short", "whistle_3_short",  "pass",
                                         "shoot",         "home_attack_fail", "away_attack_fail"};
        // The names have to stand in the order of MatchSound, whose number is the index.
        Play(kCues[static_cast<size_t>(cue->sound)], SFix::ToFloat(cue->strength));
    } else if (const auto* goal = std::get_if<GoalScored>(&news)) {
        Play(goal->side == 0 ? "home_goal_cheers" : "away_goal_cheers");
    } else if (const auto* crowd = std::get_if<CrowdPhase>(&news)) {
        // Tests the phase first, so that only a kick-off sets the flag.
        if (crowd->phase == CrowdAudioPhase::KickOff && !std::exchange(hasKickedOff, true)) StirUpCrowd();
    }
}

void MatchSounds::StirUpCrowd()
{
    engine::Engine& engine = object.GetScene().GetEngine();
    Fade(engine, &CrowdVoice::kickOff, 1);
    // The crowd stays loud until 8 seconds after the call and then takes 3 more to calm down.
    calmDown = engine.timers.After(8, [&engine] { Fade(engine, &CrowdVoice::play, 3); });
}

void MatchSounds::Play(const char* name, float volume)
{
    // A reference to the slot in the map, so that a new source is stored there and reused next
    // time. The key is only a view, so names must outlive the map, as literals do.
    stage::AudioSource*& cue = cues[name];
    if (!cue) {
        cue = &object.AddComponent<stage::AudioSource>();
        cue->sound = object.GetScene().GetEngine().resources.Load<stage::Sound>(std::string("Audio/Match/") + name);
    }
    cue->volume = volume;
    // As a string_view, because comparing two pointers would compare addresses and not letters.
    const bool isKick = name == std::string_view("pass") || name == std::string_view("shoot");
    // The pitch stays between 0.93 and 1.07. Successive kicks lie 0.618 of that range apart,
    // wrapped around at its end.
    if (isKick) cue->pitch = 0.93f + 0.14f * std::fmod(0.618f * static_cast<float>(++kickCount), 1.0f);
    cue->Play();
}

} // namespace drevan
