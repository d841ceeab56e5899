/*
 * Forwards each call to the engine's Audio, which keeps the playing voices; the source itself
 * holds only settings.
 */
#include "stage/sound/AudioSource.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/sound/Audio.h"

namespace drevan::stage {

void AudioSource::Play() { GetEngine().Get<Audio>().Play(*this, sound, {}); }

void AudioSource::PlayOnce(const engine::Asset<Sound>& once, float soundVolume)
{
    GetEngine().Get<Audio>().Play(*this, once, soundVolume);
}

void AudioSource::Stop() { GetEngine().Get<Audio>().Stop(*this); }

bool AudioSource::IsPlaying() const { return GetEngine().Get<Audio>().IsPlaying(*this); }

void AudioSource::OnEnable()
{
    if (starts && !IsPlaying()) Play();
}

void AudioSource::OnDisable()
{
    // If only the component was disabled, the object is still active and its sounds go on.
    if (!Object().IsActive()) Stop();
}

} // namespace drevan::stage
