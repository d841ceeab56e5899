#include "driver/ByteBuffer.h"

#include "driver/LittleEndian.h"
#include "math/GameLog.h"

#include <limits>

namespace drevan {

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

template <class T>
T ByteBuffer::Read()
{
    if (bytes.size() - position < sizeof(T)) {
        position = bytes.size();
        readPastEnd = true;
        return {};
    }
    const T value = ReadLittleEndian<T>(bytes.data() + position);
    position += sizeof(T);
    return value;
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
    const size_t length = ReadShort();
    if (bytes.size() - position < length) {
        position = bytes.size();
        readPastEnd = true;
        return {};
    }
    const auto text = bytes.begin() + static_cast<std::ptrdiff_t>(position);
    position += length;
    return {text, text + static_cast<std::ptrdiff_t>(length)};
}

void ByteBuffer::Close() { *this = ByteBuffer(); }

} // namespace drevan
