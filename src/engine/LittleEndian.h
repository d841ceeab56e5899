#pragma once

#include <bit>
#include <cstring>

namespace drevan::engine {

// Numbers in files and messages, which are all little-endian.

static_assert(std::endian::native == std::endian::little, "numbers are copied as they stand in memory");

/// Appends a number to a string or a vector of bytes.
template <class Bytes, class T>
void AppendLittleEndian(Bytes& bytes, T value)
{
    const size_t at = bytes.size();
    bytes.resize(at + sizeof value);
    std::memcpy(bytes.data() + at, &value, sizeof value);
}

template <class T>
T ReadLittleEndian(const void* bytes)
{
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

} // namespace drevan::engine
