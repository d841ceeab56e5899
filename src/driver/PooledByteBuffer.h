#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A buffer for messages that are sent many times a second. Its memory comes from a pool that all threads share, and
/// goes back there when the buffer is recycled or destroyed, whichever comes first.
class PooledByteBuffer {
public:
    static constexpr size_t kMaxPooled = 200;

    /// How many bytes the length in front of a text takes: 1, 2 or 4.
    enum class TextLength { Byte, Short, Int };

    static PooledByteBuffer Allocate(size_t capacity, bool pooled);
    PooledByteBuffer(PooledByteBuffer&& other) noexcept { *this = std::move(other); }
    PooledByteBuffer& operator=(PooledByteBuffer&& other) noexcept;
    ~PooledByteBuffer() { Recycle(); }
    void Recycle();

    /// Returns a copy of the readable bytes, outside the pool.
    PooledByteBuffer Copy() const;
    /// Returns a copy of the whole buffer and its read position, outside the pool.
    PooledByteBuffer Clone() const;

    size_t Readable() const { return data.size() - readerIndex; }
    size_t Writable() const { return data.capacity() - data.size(); }
    std::span<const uint8_t> ReadableBytes() const { return std::span(data).subspan(readerIndex); }
    std::vector<uint8_t> ToArray() const;
    const uint8_t* RawArray() const { return data.data(); }

    void Clear();
    void SetReaderIndex(int index);
    void SetWriterIndex(int index);
    /// Makes room for `count` more bytes: drops those that have been read and, if that isn't enough, allocates.
    void EnsureWritable(size_t count);

    void WriteByte(uint8_t value);
    void WriteShort(int16_t value);
    void WriteUShort(uint16_t value);
    void WriteInt(int32_t value);
    void WriteUInt(uint32_t value);
    void WriteLong(int64_t value);
    void WriteBytes(std::span<const uint8_t> bytes);
    void WriteString(std::string_view text, TextLength kind);

    // A read past the end logs an error and returns 0 or nothing.
    uint8_t ReadByte();
    int16_t ReadShort();
    int32_t ReadInt();
    int64_t ReadLong();
    std::vector<uint8_t> ReadBytes(size_t count);
    std::string ReadString(TextLength kind);

    // These don't move the read position. Without an index they return the next value.
    uint16_t GetChar(std::optional<size_t> index = {}) const;
    uint64_t GetULong(std::optional<size_t> index = {}) const;
    float GetFloat(std::optional<size_t> index = {}) const;
    bool GetBool(std::optional<size_t> index = {}) const;

private:
    PooledByteBuffer() = default;
    template <class T>
    void Write(T value);
    template <class T>
    T Read();
    template <class T>
    T Get(std::optional<size_t> index) const;

    std::vector<uint8_t> data; ///< everything up to the write position
    size_t readerIndex = 0;
    bool pooled = false;
};

} // namespace drevan
