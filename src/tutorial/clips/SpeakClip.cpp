/*
 * Appends speech to a track and plays it once the clip has weight. OnFrame compares the present
 * state with isSpeaking, so the sound starts only on the change from silent to speaking, and
 * SetSpeaking passes that change on to the story's voice icon.
 */
#include "tutorial/clips/SpeakClip.h"

#include "engine/SceneObject.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/story/DialogueHelper.h"

namespace drevan {

SpeakClip* SpeakClip::AddTo(stage::Timeline::Track& track, const engine::Asset<stage::Sound>& sound)
{
    if (!sound) return nullptr;
    // Looks for the latest end rather than the last clip's: clips from 0 to 5 and from 1 to 3 give
    // 5.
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
    // This test has to precede SetSpeaking, which overwrites isSpeaking.
    if (speaks && !isSpeaking) {
        voice->sound = audioClip;
        voice->Play();
    }
    SetSpeaking(now, speaks);
}

void SpeakClip::SetSpeaking(const Moment& now, bool on)
{
    if (std::exchange(isSpeaking, on) == on) return;
    const DialogueHelper* story = DialogueHelper::Find(now.director.Object().GetScene());
    if (story && story->bindingItems->voiceIcon) story->bindingItems->voiceIcon->SetActive(on);
}

} // namespace drevan
