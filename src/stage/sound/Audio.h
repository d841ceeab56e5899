#pragma once

#include "engine/Subsystem.h"
#include "engine/Vector3.h"
#include "stage/sound/AudioSource.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Plays all sounds. Until a device is opened, sounds take their normal time in silence.
class Audio : public engine::Subsystem {
public:
    static constexpr int kRate = 44100; ///< samples per second

    explicit Audio(engine::Engine& engine);
    ~Audio() override;

    /// Opens the sound device. Returns false, after logging an error, if the machine has none.
    bool Open();
    /// Opens a virtual device for tests: instead of being played, the sound can be fetched with RenderSamples.
    bool OpenVirtualDevice();
    /// Returns the next samples of the virtual device, with left and right in turn.
    std::vector<float> RenderSamples(double seconds);

    /// Returns the number of sounds that are playing.
    size_t VoiceCount() const { return voices.size(); }

    /// Sets the level of a group of sounds in dB. The group "" contains all sounds, and "Match/Crowd" is a part of
    /// "Match".
    void SetLevel(std::string_view group, float level) { Fade(group, level, 0); }
    float Level(std::string_view group) const;
    /// Fades the groups in `levels` to their new levels within the given time.
    void Fade(const SoundLevels& levels, float seconds);

private:
    friend class AudioSource;

    struct Voice {
        engine::Handle<AudioSource> source;
        engine::Asset<Sound> sound;
        std::optional<float> onceVolume; ///< volume of a sound that was started with AudioSource::PlayOnce
        double time = 0;                 ///< position in the sound, in seconds
        bool isNew = true;
        bool isOver = false;
        unsigned id = 0; ///< OpenAL source, as long as the sound can be heard, or else 0
    };
    struct Group {
        float level = 0;
        float target = 0;
        float secondsLeft = 0;
    };

    void Play(AudioSource& source, const engine::Asset<Sound>& sound, std::optional<float> onceVolume);
    void Stop(const AudioSource& source);
    bool IsPlaying(const AudioSource& source) const;

    /// Returns the level of a group together with the levels of all groups that contain it.
    float WholeLevel(std::string_view group) const;
    void OnDraw() override;
    void Fade(std::string_view group, float level, float seconds);
    void Advance(Voice& voice, double seconds) const;
    /// Plays all sounds on a device from now on. Returns false, after logging an error, if that isn't possible.
    bool Use(void* newDevice, const int* attributes);
    /// Gives a voice an OpenAL source, if it has none yet, and updates its volume, pitch and position.
    void MakeAudible(Voice& voice);
    /// Takes the OpenAL source away from a voice, which continues silently.
    void Silence(Voice& voice);
    unsigned BufferOf(const Sound& sound);
    void SetPosition(const Voice& voice) const;

    engine::Engine& engine;
    std::vector<Voice> voices;
    std::map<std::string, Group, std::less<>> groups;
    void* device = nullptr;
    void* context = nullptr;
    const std::shared_ptr<SoundBuffers> buffers = std::make_shared<SoundBuffers>();
};

} // namespace drevan::stage
