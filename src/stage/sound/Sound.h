#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace drevan::stage {

/// OpenAL buffers of sounds that no longer exist. A buffer can't be deleted while it's playing, so Audio deletes them
/// later.
struct SoundBuffers {
    std::vector<unsigned> unused;
};

/// A sound in memory, as read from a file.
class Sound : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".wav"; ///< file extension in UI packages

    /// Reads a WAV file with 16 bits per sample.
    static std::unique_ptr<Sound> Read(const engine::AssetFile& file);
    Sound(std::vector<int16_t> samples, int channels, int rate)
        : samples(std::move(samples)), channels(channels), rate(rate)
    {
    }
    ~Sound();

    /// Returns the length in seconds.
    double Length() const { return double(samples.size()) / channels / rate; }

private:
    friend class Audio;
    const std::vector<int16_t> samples; ///< for two channels, left and right in turn
    const int channels;
    const int rate;                              ///< samples per second
    mutable unsigned buffer = 0;                 ///< OpenAL buffer with the samples, once Audio has made it
    mutable std::weak_ptr<SoundBuffers> buffers; ///< gets `buffer` when the sound is destroyed
};

/// The levels of groups of sounds, as read from a file.
class SoundLevels : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".xml"; ///< file extension in UI packages

    static std::unique_ptr<SoundLevels> Read(const engine::AssetFile& file);

    struct Group {
        std::string name;
        float level = 0; ///< in dB
        static void Describe(auto& fields) { fields.Field("name", &Group::name).Field("level", &Group::level); }
    };
    std::vector<Group> groups;
    static void Describe(auto& fields) { fields.Field("Group", &SoundLevels::groups); }
};

} // namespace drevan::stage
