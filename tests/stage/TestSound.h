/*
 * Builds a 16-bit PCM WAV file in a string, samples first, because the header in front of them
 * holds their size.
 */
#pragma once

#include "engine/LittleEndian.h"
#include "stage/sound/Audio.h"

#include <cmath>
#include <numbers>

namespace drevan::stage {

/// Returns a WAV file with a steady tone.
inline std::string MakeWave(double seconds, int channels = 1)
{
    std::string samples;
    // The integer division gives all channels of a frame the same sample: with two channels, i = 6
    // and i = 7 both belong to frame 3.
    for (int i = 0; i < int(seconds * Audio::kRate) * channels; ++i)
        engine::AppendLittleEndian(samples,
                                   int16_t(16000 * std::sin(i / channels * 440 * 2 * std::numbers::pi / Audio::kRate)));
    std::string file = "RIFF";
    // The RIFF size counts what follows it: 4 bytes for WAVE, 24 for the format chunk and 8 for
    // the head of the data chunk make 36.
    engine::AppendLittleEndian(file, uint32_t(samples.size() + 36));
    file += "WAVEfmt ";
    engine::AppendLittleEndian(file, 16);
    engine::AppendLittleEndian(file, int16_t(1));
    engine::AppendLittleEndian(file, int16_t(channels));
    engine::AppendLittleEndian(file, int(Audio::kRate));
    engine::AppendLittleEndian(file, Audio::kRate * channels * 2);
    engine::AppendLittleEndian(file, int16_t(channels * 2));
    engine::AppendLittleEndian(file, int16_t(16));
    file += "data";
    engine::AppendLittleEndian(file, uint32_t(samples.size()));
    return file + samples;
}

} // namespace drevan::stage
