#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A message of the game servers. Writes append to it, reads go through it from its start.
/// A read past the end gives 0 or an empty text and is remembered, so that a reader checks once, after the last field.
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
    /// The length stands in front, in 16 bits; a text too long for that is refused.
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

    /// Everything written, also what has been read.
    const std::vector<uint8_t>& ToBytes() const { return bytes; }
    void Close();

private:
    /// The next bytes, or nothing when there are fewer.
    std::span<const uint8_t> Take(size_t count);
    template <class T>
    T Read();

    std::vector<uint8_t> bytes;
    size_t position = 0;
    bool readPastEnd = false;
};

} // namespace drevan
