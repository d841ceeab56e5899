/*
 * Loops the voices of the crowd from the start and plays single sounds on request. OnEntry only
 * notes what is wanted, and OnLateFrame starts it. Loudness is set in layers: Fade moves the group
 * of each voice, the group of the whole crowd follows crowdTarget, and the group of all sounds
 * carries the user's switch.
 */
#include "presentation/MatchAudioMgr.h"

#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/sound/Audio.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace drevan {

namespace {

// Groups of sounds; kCrowd is part of kAll
constexpr const char *kAll = "Match", *kCrowd = "Match/Crowd";
constexpr float kMute = -80;
constexpr float kSilent = -40; ///< dB: inaudible, but not so low that most of a fade would be, too

/// A sound that the crowd makes all the time, with its level in dB during play and right after the kick-off.
struct CrowdVoice {
    const char* sound;
    float play, kickOff;
};
constexpr CrowdVoice kVoices[] = {
    {"audience_cheers", 0, 0},   {"crowd_chant", -6, -6},     {"crowd_drums", -9, -9},
    {"crowd_roar", kSilent, -3}, {"crowd_claps", kSilent, 0},
};

std::string GroupOf(const CrowdVoice& voice) { return std::string(kCrowd) + "/" + voice.sound; }

void Fade(engine::Engine& engine, float CrowdVoice::*level, float seconds)
{
    stage::SoundLevels levels;
    for (const CrowdVoice& voice : kVoices)
        levels.groups.push_back({GroupOf(voice), voice.*level});
    engine.Get<stage::Audio>().Fade(levels, seconds);
}

stage::AudioSource& AddSource(engine::SceneObject& object, const char* sound, std::string group)
{
    auto& source = object.AddComponent<stage::AudioSource>();
    source.sound = object.GetScene().GetEngine().resources.Load<stage::Sound>(std::string("Audio/Match/") + sound);
    source.group = std::move(group);
    return source;
}

} // namespace

void MatchAudioMgr::OnCreate()
{
    instance = this;
    ApplySetting();
    for (const CrowdVoice& voice : kVoices) {
        stage::AudioSource& source = AddSource(Object(), voice.sound, GroupOf(voice));
        source.loops = true;
        // Set before Play, so that the voice is silent until GameStart fades it in.
        GetEngine().Get<stage::Audio>().SetLevel(source.group, kSilent);
        source.Play();
    }
}

void MatchAudioMgr::GameStart() { Fade(GetEngine(), &CrowdVoice::play, 3); }

void MatchAudioMgr::OnEntry(const OutboxEntry& entry)
{
    // The sound's number is the index into kCues, so both must keep the same order. The comparison
    // below relies on it, too: from HomeAttackFailed on, the sounds belong to the crowd and get
    // quieter with it.
    if (const auto* cue = std::get_if<PlaySound>(&entry)) {
        constexpr const char* kCues[] = {"whistle_short", "whistle_3_short",  "pass",
                                         "shoot",         "home_attack_fail", "away_attack_fail"};
        Request(kCues[static_cast<size_t>(cue->sound)], cue->sound >= MatchSound::HomeAttackFailed,
                SFix::ToFloat(cue->strength));
    } else if (const auto* goal = std::get_if<GoalScored>(&entry)) {
        Request(goal->side == 0 ? "home_goal_cheers" : "away_goal_cheers", true);
    } else if (const auto* crowd = std::get_if<CrowdPhase>(&entry)) {
        // The exchange comes last, so that other phases don't use up the flag. Later kick-offs
        // leave the crowd as it is.
        if (crowd->phase == CrowdAudioPhase::KickOff && !std::exchange(hasKickedOff, true)) StirUpCrowd();
    }
}

void MatchAudioMgr::StirUpCrowd()
{
    engine::Engine& engine = GetEngine();
    Fade(engine, &CrowdVoice::kickOff, 1);
    calmDown = engine.timers.After(8, [&engine] { Fade(engine, &CrowdVoice::play, 3); });
}

void MatchAudioMgr::Request(const char* name, bool isOfCrowd, float volume)
{
    if (!isOn) return;
    // The map keeps a view of the name, not a copy, so the name must outlive it. The callers pass
    // literals.
    Cue& cue = cues[name];
    if (!cue.source) cue.source = &AddSource(Object(), name, isOfCrowd ? kCrowd : kAll);
    cue.requestedVolume = volume;
}

void MatchAudioMgr::ApplySetting()
{
    isOn = MatchSetting::Instance().MusicMode;
    GetEngine().Get<stage::Audio>().SetLevel(kAll, isOn ? 0 : kMute);
}

void MatchAudioMgr::OnLateFrame()
{
    ApplySetting();
    for (auto& [name, cue] : cues) {
        if (!cue.requestedVolume) continue;
        // Taking the volume out also clears the request. Otherwise the sound would start again in
        // each frame.
        cue.source->volume = *std::exchange(cue.requestedVolume, std::nullopt);
        const bool isKick = name == "pass" || name == "shoot";
        // Steps of 0.618, taken modulo 1, spread the pitch between 0.93 and 1.07: the first three
        // kicks get about 1.017, 0.963 and 1.050.
        if (isKick) cue.source->pitch = 0.93f + 0.14f * std::fmod(0.618f * static_cast<float>(++kickCount), 1.0f);
        cue.source->Play();
    }
    constexpr float kFadeRate = 0.8f;
    // Covers a share of the remaining way, 4 percent in a frame of 0.05 s. The limit of 1 keeps a
    // very long frame from overshooting the target.
    crowdVolume += (crowdTarget - crowdVolume) * std::min(GetEngine().clock.UnscaledFrameTime() * kFadeRate, 1.0f);
    // Converts to dB: 0.5 gives about -6. For 0 the logarithm is minus infinity, which max
    // replaces by kMute.
    GetEngine().Get<stage::Audio>().SetLevel(kCrowd, std::max(20 * std::log10(crowdVolume), kMute));
}

} // namespace drevan
