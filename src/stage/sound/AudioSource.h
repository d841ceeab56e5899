#pragma once

#include "engine/Component.h"
#include "stage/sound/Sound.h"

#include <string>

namespace drevan::stage {

/// Plays sounds from the position of its object. While the component is disabled, its sounds continue silently; they
/// stop when the object becomes inactive.
class AudioSource : public engine::Component {
public:
    engine::Asset<Sound> sound;
    float volume = 1;
    float pitch = 1; ///< playback speed, which also changes the tone
    bool loops = false;
    bool starts = false; ///< plays as soon as it's enabled
    /// The distance in metres up to which the first camera hears the sound at full volume. Farther away it fades, and
    /// it comes from the object's direction. With 0 it's the same everywhere. Only works for mono sounds.
    float reach = 0;
    std::string group; ///< group of sounds whose level is set in Audio

    /// Plays `sound` from its start.
    void Play();
    /// Plays another sound in addition to `sound`. Its volume is `volume` times `soundVolume`.
    void PlayOnce(const engine::Asset<Sound>& once, float soundVolume = 1);
    /// Stops all sounds of this source.
    void Stop();
    /// True while `sound` is playing. Follows the engine's clock, even on a machine without sound.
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
