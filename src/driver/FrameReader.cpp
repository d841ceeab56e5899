/*
 * Collects bytes in whatever pieces they arrive and cuts them into frames. Append first discards
 * what Next has consumed. One piece may complete several frames, so Next should be called until it
 * returns nothing.
 */
#include "driver/FrameReader.h"

#include "math/GameLog.h"

namespace drevan {

void FrameReader::Append(std::span<const uint8_t> bytes)
{
    received.erase(received.begin(), received.begin() + static_cast<std::ptrdiff_t>(position));
    position = 0;
    received.insert(received.end(), bytes.begin(), bytes.end());
}

std::optional<std::vector<uint8_t>> FrameReader::Next()
{
    while (received.size() - position >= 2) {
        // The bytes 1 and 44 give 1 * 256 + 44 = 300.
        const size_t length = received[position] << 8 | received[position + 1];
        if (received.size() - position - 2 < length) break;
        const auto payload = received.begin() + static_cast<std::ptrdiff_t>(position + 2);
        // Moves on before the length is checked, so that a frame that is too long is skipped as a
        // whole.
        position += 2 + length;
        if (length <= kMaxPayload) return std::vector<uint8_t>(payload, payload + static_cast<std::ptrdiff_t>(length));
        GameLog::Error("dropped a frame that is too long");
    }
    return {};
}

} // namespace drevan
