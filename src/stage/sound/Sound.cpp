/*
 * Turns file contents into sounds and tables of levels, with null for a file that can't be read,
 * and hands on the OpenAL buffer of a sound that is destroyed.
 */
#include "stage/sound/Sound.h"

#include "engine/LittleEndian.h"
#include "engine/Log.h"
#include "stage/XmlFile.h"

namespace drevan::stage {

using engine::ReadLittleEndian;

std::unique_ptr<Sound> Sound::Read(const engine::AssetFile& file)
{
    std::string_view rest = file.bytes;
    int channels = 0, rate = 0;
    const bool isWave = rest.size() >= 12 && rest.starts_with("RIFF") && rest.substr(8, 4) == "WAVE";
    // Without the header nothing is left to scan, so the file ends at the error below.
    rest.remove_prefix(isWave ? 12 : rest.size());
    while (rest.size() >= 8) {
        const std::string_view name = rest.substr(0, 4);
        const size_t size = ReadLittleEndian<uint32_t>(rest.data() + 4);
        rest.remove_prefix(8);
        if (size > rest.size()) break;
        const std::string_view part = rest.substr(0, size);
        // In the part "fmt ", the channels are at byte 2, the sample rate at byte 4 and the bits per sample at byte 14.
        if (name == "fmt " && size >= 16 && ReadLittleEndian<uint16_t>(part.data() + 14) == 16) {
            channels = ReadLittleEndian<uint16_t>(part.data() + 2);
            rate = ReadLittleEndian<int32_t>(part.data() + 4);
        } else if (name == "data" && (channels == 1 || channels == 2) && rate >= 1000 && rate <= 200000) {
            // Rounds down to whole pairs for stereo: 11 bytes give 11 / 2 / 2 * 2 = 4 samples, so
            // 8 bytes are copied.
            std::vector<int16_t> samples(size / 2 / channels * channels);
            if (!samples.empty()) std::memcpy(samples.data(), part.data(), samples.size() * 2);
            return std::make_unique<Sound>(std::move(samples), channels, rate);
        }
        // Parts are padded to an even size, so one of 5 bytes takes up 6. The minimum covers a
        // last part without its padding.
        rest.remove_prefix(std::min(size + size % 2, rest.size()));
    }
    engine::Log::Error("{} isn't a valid WAV file with 16 bits per sample", file.name);
    return nullptr;
}

Sound::~Sound()
{
    if (const auto living = buffers.lock()) living->unused.push_back(buffer);
}

std::unique_ptr<SoundLevels> SoundLevels::Read(const engine::AssetFile& source)
{
    XmlFile file(source);
    if (!file.Root()) return nullptr;
    auto levels = std::make_unique<SoundLevels>();
    file.ReadFields(file.Root(), *levels);
    return levels;
}

} // namespace drevan::stage
