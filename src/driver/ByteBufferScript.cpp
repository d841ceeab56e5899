/*
 * Makes ByteBuffer usable from scripts. Most functions are bound directly, but the reads go
 * through a wrapper that turns the buffer's past-end flag into a script error, and WriteShort goes
 * through one that checks the range.
 */
#include "driver/ByteBuffer.h"
#include "script/Class.h"

namespace drevan {

namespace {

/// Reads a value. If the buffer is too short, the script gets an error.
template <auto Function>
auto Read(ByteBuffer& buffer)
{
    auto value = (buffer.*Function)();
    // The read itself sets the flag, so it can be checked only afterwards. It stays set until
    // Close: after one failed read each later one throws too, even if bytes have been written
    // since.
    if (buffer.HasReadPastEnd()) throw script::Error("no more readable bytes");
    return value;
}

/// The servers take some 16-bit fields as signed, so a script may write negative numbers, too.
void WriteShort(ByteBuffer& buffer, int value)
{
    if (value < -32768 || value > 65535) throw script::Error("not a 16-bit number");
    // Negative numbers wrap around to the same 16 bits: -1 is written as 65535 and -32768 as
    // 32768.
    buffer.WriteShort(static_cast<uint16_t>(value));
}

} // namespace

void RegisterByteBuffer(script::State& state)
{
    script::Class<ByteBuffer>(state, "Quorvel.ByteBuffer")
        .Constructor<>()
        .Constructor<std::vector<uint8_t>>()
        .Function("WriteByte", &ByteBuffer::WriteByte)
        .Function("WriteShort", WriteShort)
        .Function("WriteInt", &ByteBuffer::WriteInt)
        .Function("WriteUInt", &ByteBuffer::WriteUInt)
        .Function("WriteLong", &ByteBuffer::WriteLong)
        .Function("WriteFloat", &ByteBuffer::WriteFloat)
        .Function("WriteDouble", &ByteBuffer::WriteDouble)
        .Function("WriteString", &ByteBuffer::WriteString)
        .Function("ReadByte", Read<&ByteBuffer::ReadByte>)
        .Function("ReadShort", Read<&ByteBuffer::ReadShort>)
        .Function("ReadInt", Read<&ByteBuffer::ReadInt>)
        .Function("ReadUInt", Read<&ByteBuffer::ReadUInt>)
        .Function("ReadLong", Read<&ByteBuffer::ReadLong>)
        .Function("ReadFloat", Read<&ByteBuffer::ReadFloat>)
        .Function("ReadDouble", Read<&ByteBuffer::ReadDouble>)
        .Function("ReadString", Read<&ByteBuffer::ReadString>)
        .Function("ToBytes", &ByteBuffer::ToBytes)
        .Function("Close", &ByteBuffer::Close);
}

} // namespace drevan
