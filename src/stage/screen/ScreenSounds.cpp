/*
 * Plays interface sounds through one AudioSource on an object of its own, which is created when
 * the first sound needs it.
 */
#include "stage/screen/ScreenSounds.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"

namespace drevan::stage {

void ScreenSounds::Play(const engine::Asset<Sound>& sound, float soundVolume)
{
    if (!sound) return;
    if (!source) {
        engine::SceneObject& object = engine.scene.Create("ScreenSounds");
        object.SurviveLoads();
        source = &object.AddComponent<AudioSource>();
    }
    source->PlayOnce(sound, volume * soundVolume);
}

} // namespace drevan::stage
