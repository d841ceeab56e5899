#pragma once

#include <cstdint>
#include <string_view>

namespace drevan {

/// The check sum CRC-16/ARC.
struct Crc16 {
    static constexpr uint16_t Compute(std::string_view bytes)
    {
        uint16_t crc = 0;
        for (const char byte : bytes) {
            crc ^= static_cast<uint8_t>(byte);
            for (int bit = 0; bit < 8; ++bit)
                crc = static_cast<uint16_t>(crc & 1 ? crc >> 1 ^ 0xA001 : crc >> 1);
        }
        return crc;
    }
};

} // namespace drevan
