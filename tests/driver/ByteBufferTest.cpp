/*
 * Writes values to two kinds of byte buffers, reads them back in the same order and checks the
 * exact bytes, the handling of texts and reads that don't fit, and the reuse of pooled memory.
 */
#include "driver/ByteBuffer.h"

#include "driver/PooledByteBuffer.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

using namespace drevan;
using Bytes = std::vector<uint8_t>;

TEST(ByteBuffer, ReadsWhatItWrote)
{
    ByteBuffer out;
    out.WriteByte(200);
    out.WriteShort(105);
    out.WriteInt(-2);
    out.WriteUInt(0x80000001);
    out.WriteLong(-3);
    out.WriteFloat(1);
    out.WriteDouble(-1);
    out.WriteString("ab");
    // Numbers are stored with their lowest byte first and without padding: 105 as a short is 105,
    // 0. A text follows its length, which takes two bytes.
    const Bytes wire{200,  105, 0, 0xfe, 0xff, 0xff, 0xff, 1, 0, 0, 0x80, 0xfd, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff,
                     0xff, 0,   0, 0x80, 0x3f, 0,    0,    0, 0, 0, 0,    0xf0, 0xbf, 2,    0,    'a',  'b'};
    EXPECT_EQ(out.ToBytes(), wire);

    ByteBuffer in(wire);
    EXPECT_EQ(in.ReadByte(), 200);
    EXPECT_EQ(in.ReadShort(), 105);
    EXPECT_EQ(in.ReadInt(), -2);
    EXPECT_EQ(in.ReadUInt(), 0x80000001);
    EXPECT_EQ(in.ReadLong(), -3);
    EXPECT_EQ(in.ReadFloat(), 1);
    EXPECT_EQ(in.ReadDouble(), -1);
    EXPECT_EQ(in.ReadString(), "ab");
    EXPECT_FALSE(in.HasReadPastEnd());
    // Reading the last byte didn't set the flag. Only a read beyond it does, and it returns 0.
    EXPECT_EQ(in.ReadByte(), 0);
    EXPECT_TRUE(in.HasReadPastEnd());
}

TEST(ByteBuffer, RejectsTextsThatAreTooLong)
{
    engine::LogCapture log;
    ByteBuffer buffer;
    // The longest length that fits into two bytes is 65535. A longer text is written as an empty
    // one, so what follows can still be read.
    buffer.WriteString(std::string(65536, 'x'));
    buffer.WriteByte(1);
    EXPECT_EQ(buffer.ToBytes(), (Bytes{0, 0, 1}));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);

    // The length promises three bytes, but two are left.
    ByteBuffer cut({3, 0, 'a', 'b'});
    EXPECT_EQ(cut.ReadString(), "");
    EXPECT_TRUE(cut.HasReadPastEnd());
}

TEST(PooledByteBuffer, ReadsWhatItWrote)
{
    using Length = PooledByteBuffer::TextLength;
    // The 32 bytes written below exceed the 4 asked for, so the buffer has to grow.
    auto buffer = PooledByteBuffer::Allocate(4, false);
    buffer.WriteByte(1);
    buffer.WriteShort(-2);
    buffer.WriteInt(-3);
    buffer.WriteLong(-4);
    for (Length kind : {Length::Byte, Length::Short, Length::Int})
        buffer.WriteString("ab", kind);
    buffer.WriteUInt(0x3f800000);
    // The clone is taken before anything is read and has its own position, so it still has all 32
    // bytes at the end.
    const auto clone = buffer.Clone();

    EXPECT_EQ(buffer.ReadByte(), 1);
    EXPECT_EQ(buffer.ReadShort(), -2);
    EXPECT_EQ(buffer.ReadInt(), -3);
    EXPECT_EQ(buffer.ReadLong(), -4);
    for (Length kind : {Length::Byte, Length::Short, Length::Int})
        EXPECT_EQ(buffer.ReadString(kind), "ab");
    EXPECT_EQ(buffer.Copy().ToArray(), (Bytes{0, 0, 0x80, 0x3f}));
    EXPECT_EQ(buffer.GetFloat(), 1);
    // The index counts from the start of the memory, not from the reading position: the bytes 1
    // and 0xfe are the first two written.
    EXPECT_EQ(buffer.GetChar(0), 0xfe01);

    engine::LogCapture log;
    // Four bytes are left. A read of five takes none of them.
    EXPECT_TRUE(buffer.ReadBytes(5).empty());
    EXPECT_TRUE(log.Contains("no more readable bytes"));
    buffer.EnsureWritable(200); // moves the unread bytes to the front
    EXPECT_EQ(buffer.Readable(), 4u);
    EXPECT_EQ(buffer.RawArray()[3], 0x3f);
    EXPECT_EQ(clone.Readable(), 1u + 2 + 4 + 8 + 3 + 4 + 6 + 4);
}

TEST(PooledByteBuffer, ReturnsToThePoolOnlyOnce)
{
    auto first = PooledByteBuffer::Allocate(16, true);
    auto second = PooledByteBuffer::Allocate(16, true);
    first.WriteByte(1);
    const uint8_t* memory = first.RawArray();
    second.Recycle();
    first.Recycle();
    // If this put the memory into the pool again, the third and fourth buffers would share it. The
    // third gets the memory of the first because that was returned last.
    first.Recycle();
    const auto third = PooledByteBuffer::Allocate(16, true);
    const auto fourth = PooledByteBuffer::Allocate(16, true);
    EXPECT_EQ(third.RawArray(), memory);
    EXPECT_EQ(third.Readable(), 0u);
    EXPECT_NE(fourth.RawArray(), memory);
}
