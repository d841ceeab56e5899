#pragma once

#include "engine/Component.h"
#include "stage/sound/Sound.h"

#include <string>

namespace drevan::stage {

/// Lets a scene object sound. While it is disabled it goes on without being heard.
class AudioSource : public engine::Component {
public:
    engine::Asset<Sound> sound;
    float volume = 1;
    float pitch = 1; ///< how much faster, and so higher, it is
    bool loops = false;
    bool starts = false; ///< plays as soon as it can
    /// How near, in metres, the first camera hears it at full volume: farther away it fades, and it comes from its
    /// side. With 0 it is the same everywhere. Only sounds with one channel have a place.
    float reach = 0;
    std::string group; ///< its level is set by Audio

    /// From the start.
    void Play();
    /// Another sound beside its own.
    void PlayOnce(const engine::Asset<Sound>& once, float itsVolume = 1);
    /// All of it.
    void Stop();
    /// Whether its own sound does, by the engine's clock, also where nothing can be heard.
    bool IsPlaying() const;

    static void Describe(auto& fields)
    {
        fields.Field("sound", &AudioSource::sound)
            .Field("volume", &AudioSource::volume)
            .Field("pitch", &AudioSource::pitch)
            .Field("loops", &AudioSource::loops)
            .Field("starts", &AudioSource::starts)
            .Field("reach", &AudioSource::reach)
            .Field("group", &AudioSource::group);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace drevan::stage
