#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan::engine {

/// Returns two lower-case hexadecimal digits for each byte.
std::string Hex(std::string_view bytes);

/// Returns the MD5 digest of some bytes as 32 hexadecimal digits.
std::string Md5(std::string_view bytes);

/// Returns the CRC-32 checksum of some bytes, as used in PNG files and zip archives.
uint32_t Crc32(std::string_view bytes);

} // namespace drevan::engine
