#include "script/Class.h"
#include "services/SoundManager.h"
#include "stage/screen/Button.h"

namespace drevan {

void RegisterSoundManager(script::State& state)
{
    using Sounds = SoundManager;
    script::Class<Sounds>(state, "Quorvel.SoundManager")
        .Base<Manager>()
        .Function("LoadAudioClip", &Sounds::LoadAudioClip)
        .Function("ResetAudio", &Sounds::ResetAudio)
        .Function("CanPlayBackSound", &Sounds::CanPlayBackSound)
        .Function("SwitchBacksound", &Sounds::SwitchBacksound)
        .Function("CloseBacksound", &Sounds::CloseBacksound)
        .Function("CloseBacksoundImmediately", &Sounds::CloseBacksoundImmediately)
        .Function("CanPlaySoundEffect", &Sounds::CanPlaySoundEffect)
        .Function("PlaySoundEffect", &Sounds::PlaySoundEffect)
        .Function("SetClickSound", &Sounds::SetClickSound)
        .Function("SetClickSoundForLoad", &Sounds::SetClickSoundForLoad)
        .Function("SetVolume", &Sounds::SetVolume);
}

} // namespace drevan
