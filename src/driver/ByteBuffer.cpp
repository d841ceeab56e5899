/*
 * Encodes and decodes message fields in little-endian order. Writes append at the end, while reads
 * advance a separate position and go through Take, which checks the length. Fields carry no type,
 * so they must be read in the order in which they were written.
 */
#include "driver/ByteBuffer.h"

#include "engine/LittleEndian.h"
#include "math/GameLog.h"

#include <limits>

namespace drevan {

using engine::AppendLittleEndian;
using engine::ReadLittleEndian;

void ByteBuffer::WriteByte(uint8_t value) { AppendLittleEndian(bytes, value); }
void ByteBuffer::WriteShort(uint16_t value) { AppendLittleEndian(bytes, value); }
void ByteBuffer::WriteInt(int32_t value) { AppendLittleEndian(bytes, value); }
void ByteBuffer::WriteUInt(uint32_t value) { AppendLittleEndian(bytes, value); }
void ByteBuffer::WriteLong(int64_t value) { AppendLittleEndian(bytes, value); }
void ByteBuffer::WriteFloat(float value) { AppendLittleEndian(bytes, value); }
void ByteBuffer::WriteDouble(double value) { AppendLittleEndian(bytes, value); }

void ByteBuffer::WriteString(std::string_view text)
{
    if (text.size() > std::numeric_limits<uint16_t>::max()) {
        GameLog::Error("a text of {0} bytes is too long for a message and is left out", text.size());
        text = {}; // an empty one keeps the fields after it in their places
    }
    WriteShort(static_cast<uint16_t>(text.size()));
    bytes.insert(bytes.end(), text.begin(), text.end());
}

std::span<const uint8_t> ByteBuffer::Take(size_t count)
{
    const auto rest = std::span<const uint8_t>(bytes).subspan(position);
    if (count > rest.size()) {
        // A failed read uses up the rest, so that the next field isn't read from the middle of
        // this one: with 3 bytes left, ReadInt returns 0, and so does a ReadByte after it.
        position = bytes.size();
        readPastEnd = true;
        return {};
    }
    position += count;
    return rest.first(count);
}

template <class T>
T ByteBuffer::Read()
{
    const auto value = Take(sizeof(T));
    return value.empty() ? T() : ReadLittleEndian<T>(value.data());
}

uint8_t ByteBuffer::ReadByte() { return Read<uint8_t>(); }
uint16_t ByteBuffer::ReadShort() { return Read<uint16_t>(); }
int32_t ByteBuffer::ReadInt() { return Read<int32_t>(); }
uint32_t ByteBuffer::ReadUInt() { return Read<uint32_t>(); }
int64_t ByteBuffer::ReadLong() { return Read<int64_t>(); }
float ByteBuffer::ReadFloat() { return Read<float>(); }
double ByteBuffer::ReadDouble() { return Read<double>(); }

std::string ByteBuffer::ReadString()
{
    // If the length itself can't be read, it is 0, and the text is empty.
    const auto text = Take(ReadShort());
    return {text.begin(), text.end()};
}

// Resets the position and the past-end flag along with the bytes, so the buffer can be filled
// anew.
void ByteBuffer::Close() { *this = ByteBuffer(); }

} // namespace drevan
