/*
 * Starts and stops a clip's sound on the bound object's AudioSource, if there is one.
 */
#include "stage/sound/TimelineSound.h"

#include "engine/SceneObject.h"
#include "stage/sound/AudioSource.h"

namespace drevan::stage {

void TimelineSound::OnStart(const Moment& now)
{
    auto* source = now.object ? now.object->GetComponent<AudioSource>() : nullptr;
    if (!source) return;
    source->sound = sound;
    source->Play();
}

void TimelineSound::OnStop(const Moment& now)
{
    auto* source = now.object ? now.object->GetComponent<AudioSource>() : nullptr;
    // If the source has been given another sound since, that one plays on.
    if (source && source->sound == sound) source->Stop();
}

} // namespace drevan::stage
