#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A buffer for what is sent many times a second. Its memory comes from a pool that all threads share and goes back
/// there when the buffer is recycled or destroyed, whichever comes first.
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

    /// A buffer outside the pool with the readable bytes.
    PooledByteBuffer Copy() const;
    /// A buffer outside the pool that is like this one in everything else.
    PooledByteBuffer Clone() const;

    size_t Readable() const { return data.size() - readerIndex; }
    size_t Writable() const { return data.capacity() - data.size(); }
    std::span<const uint8_t> ReadableBytes() const { return std::span(data).subspan(readerIndex); }
    std::vector<uint8_t> ToArray() const;
    const uint8_t* RawArray() const { return data.data(); }

    void Clear();
    void SetReaderIndex(int index);
    void SetWriterIndex(int index);
    /// Makes room for `count` bytes: where that is enough by dropping what has been read, else in larger memory.
    void EnsureWritable(size_t count);

    void WriteByte(uint8_t value);
    void WriteShort(int16_t value);
    void WriteUShort(uint16_t value);
    void WriteInt(int32_t value);
    void WriteUInt(uint32_t value);
    void WriteLong(int64_t value);
    void WriteBytes(std::span<const uint8_t> bytes);
    void WriteString(std::string_view text, TextLength kind);

    // Reading more than is there is an error line and gives 0 or nothing.
    uint8_t ReadByte();
    int16_t ReadShort();
    int32_t ReadInt();
    int64_t ReadLong();
    std::vector<uint8_t> ReadBytes(size_t count);
    std::string ReadString(TextLength kind);

    // These leave the bytes unread. Without an index they look at the next ones.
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

    std::vector<uint8_t> data; ///< up to the place of the next write
    size_t readerIndex = 0;
    bool pooled = false;
};

} // namespace drevan
