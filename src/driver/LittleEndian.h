/*
 * Appends values to a byte buffer and reads them back, least significant byte first.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <vector>

namespace drevan {

static_assert(std::endian::native == std::endian::little, "messages are copied as they stand in memory");

template <class T>
void AppendLittleEndian(std::vector<uint8_t>& bytes, T value)
{
    const size_t at = bytes.size();
    bytes.resize(at + sizeof value);
    std::memcpy(bytes.data() + at, &value, sizeof value);
}

template <class T>
T ReadLittleEndian(const uint8_t* bytes)
{
    T value;
    // Copying permits any alignment of `bytes`; no length is checked, so the caller must ensure
    // that sizeof(T) bytes remain.
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

} // namespace drevan
