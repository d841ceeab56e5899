#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace drevan::stage {

/// What the sound library keeps for sounds. It can't let them go while they are heard, so those that nobody holds any
/// more wait here.
struct SoundBuffers {
    std::vector<unsigned> unused;
};

/// Something to be heard.
class Sound : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".wav"; ///< of files in UI packages

    /// From a WAV file with 16 bits for each sample.
    static std::unique_ptr<Sound> Read(const engine::AssetFile& file);
    Sound(std::vector<int16_t> samples, int channels, int rate)
        : samples(std::move(samples)), channels(channels), rate(rate)
    {
    }
    ~Sound();

    /// In seconds.
    double Length() const { return double(samples.size()) / channels / rate; }

private:
    friend class Audio;
    const std::vector<int16_t> samples; ///< of one or two channels in turn
    const int channels;
    const int rate; ///< how many a second
    mutable std::weak_ptr<SoundBuffers> buffers;
    mutable unsigned buffer = 0;
};

/// How loud groups of sounds are.
class SoundLevels : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".xml"; ///< of files in UI packages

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
