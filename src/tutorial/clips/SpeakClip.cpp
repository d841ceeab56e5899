#include "tutorial/clips/SpeakClip.h"

#include "engine/SceneObject.h"
#include "stage/sound/AudioSource.h"

namespace drevan {

SpeakClip* SpeakClip::AddTo(stage::Timeline::Track& track, const engine::Asset<stage::Sound>& sound)
{
    if (!sound) return nullptr;
    double end = 0;
    for (const auto& clip : track.clips)
        end = std::max(end, clip->start + clip->length);
    auto& added = track.Add<SpeakClip>(end, sound->Length());
    added.audioClip = sound;
    return &added;
}

void SpeakClip::OnFrame(const Moment& now)
{
    auto* voice = now.object ? now.object->GetComponent<stage::AudioSource>() : nullptr;
    const bool speaks = voice && now.weight > 0.001f;
    if (speaks && !isSpeaking) {
        voice->sound = audioClip;
        voice->Play();
    }
    isSpeaking = speaks;
}

} // namespace drevan
