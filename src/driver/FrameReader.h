#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace drevan {

/// A reader that splits the bytes of a TCP connection into frames. A frame is a big-endian 16-bit length, followed by
/// that many bytes.
class FrameReader {
public:
    static constexpr size_t kMaxPayload = 32767;

    void Append(std::span<const uint8_t> bytes);
    /// Returns the payload of the next frame, or nothing until it has arrived completely. Frames that are too long are
    /// dropped.
    std::optional<std::vector<uint8_t>> Next();

private:
    std::vector<uint8_t> received;
    size_t position = 0;
};

} // namespace drevan
