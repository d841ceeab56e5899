#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A message to or from the game servers. Writes append to it, reads go through it from its start.
/// A read past the end returns 0 or an empty text and is remembered, so it is enough to check HasReadPastEnd once,
/// after the last field.
class ByteBuffer {
public:
    ByteBuffer() = default;
    explicit ByteBuffer(std::vector<uint8_t> bytes) : bytes(std::move(bytes)) {}

    void WriteByte(uint8_t value);
    void WriteShort(uint16_t value);
    void WriteInt(int32_t value);
    void WriteUInt(uint32_t value);
    void WriteLong(int64_t value);
    void WriteFloat(float value);
    void WriteDouble(double value);
    /// Writes the text's length in 16 bits and then the text. A text that is too long for that is written as an empty
    /// one.
    void WriteString(std::string_view text);

    uint8_t ReadByte();
    uint16_t ReadShort();
    int32_t ReadInt();
    uint32_t ReadUInt();
    int64_t ReadLong();
    float ReadFloat();
    double ReadDouble();
    std::string ReadString();

    bool HasReadPastEnd() const { return readPastEnd; }

    /// Returns all bytes, including those that have been read.
    const std::vector<uint8_t>& ToBytes() const { return bytes; }
    void Close();

private:
    /// Returns the next bytes, or nothing if there are fewer.
    std::span<const uint8_t> Take(size_t count);
    template <class T>
    T Read();

    std::vector<uint8_t> bytes;
    size_t position = 0;
    bool readPastEnd = false;
};

} // namespace drevan
