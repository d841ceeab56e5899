#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace drevan {

/// Cuts what a TCP connection brings into its frames: a 16-bit length, high byte first, and as many bytes.
class FrameReader {
public:
    static constexpr size_t kMaxPayload = 32767;

    void Append(std::span<const uint8_t> bytes);
    /// The payload of the next frame that has arrived whole. A longer one than allowed is dropped.
    std::optional<std::vector<uint8_t>> Next();

private:
    std::vector<uint8_t> received;
    size_t position = 0;
};

} // namespace drevan
