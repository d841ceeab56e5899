/*
 * Plays music through one AudioSource and passes the sounds of screens to ScreenSounds. A change
 * of music is only noted in audioChange; OnFrame() moves it on, and EndChange() starts the next
 * piece once the old one is silent. The target tells the phase: 0 while fading out, VOLUME while
 * fading in, kNone when the level is steady. The music methods need OnCreate() to have run, since
 * `audio` is null until then.
 */
#include "services/SoundManager.h"

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "services/Util.h"
#include "stage/screen/Button.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/screen/UiPackages.h"
#include "stage/sound/AudioSource.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace drevan {

using engine::Asset;
using stage::Sound;

namespace {

bool IsOn(const engine::Engine& engine, const char* setting)
{
    // A setting that was never stored counts as on; any stored value but 1 counts as off.
    return engine.settings.GetInt(AppConst::SettingKey(setting), 1) == 1;
}

} // namespace

SoundManager* Base::SoundManager() const { return facade().GetManager<drevan::SoundManager>("SoundManager"); }

void SoundManager::OnCreate()
{
    audio = Object().GetComponent<stage::AudioSource>();
    if (!audio) audio = &Object().AddComponent<stage::AudioSource>();
    audio->loops = true;
}

Asset<Sound> SoundManager::LoadAudioClip(const std::string& path) const
{
    if (path.empty()) return {};
    const bool isInPackage = path.find(stage::UiPackages::kAddress) != std::string::npos;
    const Asset<Sound> clip =
        isInPackage ? GetEngine().Get<stage::UiPackages>().Load<Sound>(path) : GetEngine().resources.Load<Sound>(path);
    if (!clip) engine::Log::Error("音频文件未找到{}", path);
    return clip;
}

// Music

bool SoundManager::CanPlayBackSound()
{
    const bool isOn = IsOn(GetEngine(), "BackSound");
    // Noticing here that the setting is off is what stops the music, so asking has a side effect.
    if (!isOn && audio->sound) ResetAudio();
    return isOn;
}

void SoundManager::ResetAudio()
{
    audio->Stop();
    audio->sound = {};
    nowPlay.clear();
    Util::ClearMemory();
}

void SoundManager::SwitchBacksound(const std::string& path)
{
    if (!CanPlayBackSound()) return;
    const bool isFadingOut = audioChange.target == 0;
    // While fading out, the piece to compare with is the one to come, not the one still heard.
    // Asking for the same piece again therefore doesn't restart the fade.
    if ((isFadingOut ? audioChange.willPlay : nowPlay) != path) SetAudioChange(VOLUME, 0, path);
}

// For example, a fade in that has run for 0.3 of 1 second is at 0.225. Its elapsed time becomes
// 0.7, and a fade out from 0.75 is at 0.225 there too, so the volume doesn't jump.
void SoundManager::SetAudioChange(float from, float target, const std::string& path)
{
    // A piece that is still fading in fades out from the volume that it has reached.
    if (audioChange.target == VOLUME && target == 0) audioChange.during = audioChange.time - audioChange.during;
    audioChange.from = from;
    audioChange.target = target;
    audioChange.willPlay = path;
}

void SoundManager::CloseBacksound()
{
    const bool isComing = audioChange.target != kNone; // the first piece begins with a second of silence
    if (CanPlayBackSound() && (audio->sound || isComing)) SetAudioChange(VOLUME, 0, "");
}

void SoundManager::CloseBacksoundImmediately()
{
    // Dropping the change also drops the piece to come, which OnFrame() would otherwise still
    // start.
    audioChange = {};
    if (audio->sound) ResetAudio();
}

void SoundManager::SetVolume(float factor)
{
    volumeScale = factor;
    Apply();
}

float SoundManager::Level() const
{
    const AudioChange& change = audioChange;
    if (change.target == kNone) return VOLUME;
    return std::lerp(change.from, change.target, std::clamp(change.during / change.time, 0.0f, 1.0f));
}

void SoundManager::Apply()
{
    constexpr float kLow = 0.1f;
    // A user's volume of 0.8 is cut to 0.1 and gives 0.075 at full level, but one of 0.05 stays,
    // so the music never gets louder here.
    audio->volume = Level() * (volumeDodgeTime > 0 ? std::min(volumeScale, kLow) : volumeScale);
}

void SoundManager::OnFrame()
{
    const float seconds = GetEngine().clock.FrameTime();
    volumeDodgeTime = std::max(volumeDodgeTime - seconds, 0.0f);
    Apply();
    if (audioChange.target == kNone) return;
    // Compared before time is added, so the final level has been applied for a frame before the
    // change ends. The comparison can be exact because std::lerp returns the end value itself at
    // 1.
    if (Level() == audioChange.target)
        EndChange();
    else
        audioChange.during += seconds;
}

void SoundManager::EndChange()
{
    audioChange.during = 0;
    if (!audioChange.willPlay.empty()) {
        nowPlay = std::exchange(audioChange.willPlay, {});
        audio->sound = LoadAudioClip(nowPlay);
        audio->Play();
        // The same record now describes the fade in. With no next piece left in it, its end leads
        // to the other branch.
        audioChange.from = 0;
        audioChange.target = VOLUME;
    } else {
        if (audioChange.target == 0) ResetAudio();
        audioChange.target = kNone;
    }
}

// Sounds of screens

bool SoundManager::CanPlaySoundEffect() const { return IsOn(GetEngine(), "SoundEffect"); }

float SoundManager::PlaySoundEffect(const std::string& path, bool dodge)
{
    const Asset<Sound> clip = CanPlaySoundEffect() ? LoadAudioClip(path) : Asset<Sound>();
    if (!clip) return 0;
    GetEngine().Get<stage::ScreenSounds>().Play(clip);
    const auto length = float(clip->Length());
    // The longer time wins: a sound of 1 second doesn't shorten a dodge with 3 seconds left.
    if (dodge) volumeDodgeTime = std::max(volumeDodgeTime, length);
    return length;
}

void SoundManager::SetClickSound(stage::Button& button, const std::string& name) const
{
    button.sound = LoadAudioClip("ui://Sound/" + name);
}

void SoundManager::SetClickSoundForLoad(stage::Button& button, const std::string& name)
{
    const auto known = audioClipDic.find(name);
    const Asset<Sound> clip = known == audioClipDic.end() ? LoadAudioClip("Audio/UI/" + name) : known->second;
    // A failed load isn't remembered, so the next call tries again, and the button keeps the sound
    // it had.
    if (!clip) return;
    audioClipDic[name] = clip;
    button.sound = clip;
    button.volume = 1;
}

} // namespace drevan
