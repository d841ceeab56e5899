/*
 * Makes SoundManager usable from scripts. Where a lambda takes an optional path, nil becomes an
 * empty one, which loads nothing and logs no error. SwitchBacksound with nil thus fades out what
 * is playing, and PlaySoundEffect with nil returns 0.
 */
#include "script/Class.h"
#include "services/SoundManager.h"
#include "stage/screen/Button.h"

namespace drevan {

void RegisterSoundManager(script::State& state)
{
    using Sounds = SoundManager;
    using Path = std::optional<std::string>; // nil for table rows without a sound
    script::Class<Sounds>(state, "Quorvel.SoundManager")
        .Base<Manager>()
        .Function("LoadAudioClip",
                  [](const Sounds& sounds, const Path& path) {
                      // An empty asset is turned into nil, so that scripts can test the result
                      // directly instead of getting an object without a sound.
                      const auto clip = sounds.LoadAudioClip(path.value_or(""));
                      return clip ? std::optional(clip) : std::nullopt;
                  })
        .Function("ResetAudio", &Sounds::ResetAudio)
        .Function("CanPlayBackSound", &Sounds::CanPlayBackSound)
        .Function("SwitchBacksound",
                  [](Sounds& sounds, const Path& path) { sounds.SwitchBacksound(path.value_or("")); })
        .Function("CloseBacksound", &Sounds::CloseBacksound)
        .Function("CloseBacksoundImmediately", &Sounds::CloseBacksoundImmediately)
        .Function("CanPlaySoundEffect", &Sounds::CanPlaySoundEffect)
        .Function("PlaySoundEffect", [](Sounds& sounds, const Path& path,
                                        bool dodge) { return sounds.PlaySoundEffect(path.value_or(""), dodge); })
        .Function("SetClickSound", &Sounds::SetClickSound)
        .Function("SetClickSoundForLoad", &Sounds::SetClickSoundForLoad)
        .Function("SetVolume", &Sounds::SetVolume);
}

} // namespace drevan
