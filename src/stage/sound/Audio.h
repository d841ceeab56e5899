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

/// All that sounds. Until a device is opened everything goes its way in silence.
class Audio : public engine::Subsystem {
public:
    static constexpr int kRate = 44100; ///< samples a second

    explicit Audio(engine::Engine& engine);
    ~Audio() override;

    /// False, with a line in the log, on a machine that can't sound.
    bool Open();
    /// Instead of sounding, what would be heard is taken with Hear.
    bool OpenForEars();
    /// The next samples: left and right in turn.
    std::vector<float> Hear(double seconds);

    /// How many sounds are on their way.
    size_t VoiceCount() const { return voices.size(); }

    /// In dB. The group without a name is all that sounds, and "Match/Crowd" is a part of "Match".
    void SetLevel(std::string_view group, float level) { Fade(group, level, 0); }
    float Level(std::string_view group) const;
    /// Brings the groups that it names to their new levels within that time.
    void Fade(const SoundLevels& levels, float seconds);

private:
    friend class AudioSource;

    struct Voice {
        engine::Handle<AudioSource> source;
        engine::Asset<Sound> sound;
        std::optional<float> onceVolume; ///< for those that play beside the source's own sound
        double time = 0;                 ///< in the sound
        bool isNew = true;
        bool isOver = false;
        unsigned id = 0; ///< the sound library's name for it, as long as it is heard
    };
    struct Group {
        float level = 0;
        float target = 0;
        float secondsLeft = 0;
    };

    void Play(AudioSource& source, const engine::Asset<Sound>& sound, std::optional<float> onceVolume);
    void Stop(const AudioSource& source);
    bool IsPlaying(const AudioSource& source) const;

    /// Of the group with all that it is a part of.
    float WholeLevel(std::string_view group) const;
    void OnDraw() override;
    void Fade(std::string_view group, float level, float seconds);
    void Advance(Voice& voice, double seconds) const;
    bool Use(void* newDevice, const int* attributes);
    void MakeHeard(Voice& voice);
    void Silence(Voice& voice);
    unsigned BufferOf(const Sound& sound);
    void SetPlace(const Voice& voice) const;

    engine::Engine& engine;
    std::vector<Voice> voices;
    std::map<std::string, Group, std::less<>> groups;
    void* device = nullptr;
    void* context = nullptr;
    const std::shared_ptr<SoundBuffers> buffers = std::make_shared<SoundBuffers>();
};

} // namespace drevan::stage
