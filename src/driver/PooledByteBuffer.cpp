/*
 * Implements a byte buffer on one vector with a read position. Writes append little-endian values
 * at the end, reads advance readerIndex, and the bytes between the two are the readable ones.
 * Allocate may take its storage from a shared pool, guarded by a mutex, and Recycle returns it
 * there. A read beyond the end logs an error and gives zero or an empty result instead of
 * throwing.
 */
#include "driver/PooledByteBuffer.h"

#include "engine/LittleEndian.h"
#include "math/GameLog.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <mutex>

namespace drevan {

using engine::AppendLittleEndian;
using engine::ReadLittleEndian;

namespace {

// The vectors in `free` are empty but keep their capacity, which is what makes reusing them
// worthwhile.
struct Pool {
    std::mutex mutex;
    std::vector<std::vector<uint8_t>> free;
};

Pool& SharedPool()
{
    static Pool pool;
    return pool;
}

} // namespace

PooledByteBuffer PooledByteBuffer::Allocate(size_t capacity, bool pooled)
{
    PooledByteBuffer buffer;
    buffer.pooled = pooled;
    if (pooled) {
        Pool& pool = SharedPool();
        std::lock_guard lock(pool.mutex);
        if (!pool.free.empty()) {
            buffer.data = std::move(pool.free.back());
            pool.free.pop_back();
        }
    }
    // A vector from the pool may be smaller than requested; if it is large enough, this does
    // nothing.
    buffer.data.reserve(capacity);
    return buffer;
}

// Swapping hands this buffer's former storage to `other` together with its pooled flag, so the two
// stay matched.
PooledByteBuffer& PooledByteBuffer::operator=(PooledByteBuffer&& other) noexcept
{
    std::swap(data, other.data);
    std::swap(readerIndex, other.readerIndex);
    std::swap(pooled, other.pooled);
    return *this;
}

void PooledByteBuffer::Recycle()
{
    Clear();
    if (pooled) {
        Pool& pool = SharedPool();
        std::lock_guard lock(pool.mutex);
        // If the pool is full, the vector stays here and the next assignment releases it.
        if (pool.free.size() < kMaxPooled) pool.free.push_back(std::move(data));
    }
    data = {};
    // Without this, a second Recycle would put an empty vector without storage into the pool.
    pooled = false;
}

// Takes only the unread bytes, while Clone keeps the read ones and the position. With 4 of 10
// bytes read, Copy holds 6 and Clone holds 10 with readerIndex 4.
PooledByteBuffer PooledByteBuffer::Copy() const
{
    PooledByteBuffer copy;
    copy.data = ToArray();
    return copy;
}

PooledByteBuffer PooledByteBuffer::Clone() const
{
    PooledByteBuffer clone;
    clone.data = data;
    clone.readerIndex = readerIndex;
    return clone;
}

std::vector<uint8_t> PooledByteBuffer::ToArray() const
{
    const auto readable = ReadableBytes();
    return {readable.begin(), readable.end()};
}

void PooledByteBuffer::Clear()
{
    data.clear();
    readerIndex = 0;
}

void PooledByteBuffer::SetReaderIndex(int index)
{
    // A negative index is ignored, and one beyond the end stops at the end.
    if (index >= 0) readerIndex = std::min<size_t>(index, data.size());
}

void PooledByteBuffer::SetWriterIndex(int index)
{
    if (index < 0) return;
    // Moving forward fills the gap with zeros; moving back cuts bytes off, so the reader may have
    // to follow.
    data.resize(index);
    readerIndex = std::min(readerIndex, data.size());
}

// Makes room first by discarding the bytes already read, and grows only if that isn't enough. 60
// unread bytes plus 50 new ones then reserve 128. Discarding shifts the rest to the front, so
// indices taken before a write may no longer fit.
void PooledByteBuffer::EnsureWritable(size_t count)
{
    if (Writable() >= count) return;
    data.erase(data.begin(), data.begin() + static_cast<std::ptrdiff_t>(readerIndex));
    readerIndex = 0;
    if (Writable() < count) data.reserve(std::bit_ceil(data.size() + count));
}

template <class T>
void PooledByteBuffer::Write(T value)
{
    EnsureWritable(sizeof value);
    AppendLittleEndian(data, value);
}

void PooledByteBuffer::WriteByte(uint8_t value) { Write(value); }
void PooledByteBuffer::WriteShort(int16_t value) { Write(value); }
void PooledByteBuffer::WriteUShort(uint16_t value) { Write(value); }
void PooledByteBuffer::WriteInt(int32_t value) { Write(value); }
void PooledByteBuffer::WriteUInt(uint32_t value) { Write(value); }
void PooledByteBuffer::WriteLong(int64_t value) { Write(value); }

void PooledByteBuffer::WriteBytes(std::span<const uint8_t> bytes)
{
    EnsureWritable(bytes.size());
    data.insert(data.end(), bytes.begin(), bytes.end());
}

void PooledByteBuffer::WriteString(std::string_view text, TextLength kind)
{
    switch (kind) {
    case TextLength::Byte: WriteByte(static_cast<uint8_t>(text.size())); break;
    case TextLength::Short: WriteShort(static_cast<int16_t>(text.size())); break;
    case TextLength::Int: WriteInt(static_cast<int32_t>(text.size())); break;
    }
    WriteBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

template <class T>
T PooledByteBuffer::Get(std::optional<size_t> index) const
{
    const size_t at = index.value_or(readerIndex);
    // The first test keeps the unsigned subtraction from wrapping around.
    if (at > data.size() || data.size() - at < sizeof(T)) {
        GameLog::Error("no more readable bytes");
        return {};
    }
    return ReadLittleEndian<T>(data.data() + at);
}

uint16_t PooledByteBuffer::GetChar(std::optional<size_t> index) const { return Get<uint16_t>(index); }
uint64_t PooledByteBuffer::GetULong(std::optional<size_t> index) const { return Get<uint64_t>(index); }
float PooledByteBuffer::GetFloat(std::optional<size_t> index) const { return Get<float>(index); }
bool PooledByteBuffer::GetBool(std::optional<size_t> index) const { return Get<uint8_t>(index) != 0; }

template <class T>
T PooledByteBuffer::Read()
{
    const T value = Get<T>({});
    // The position moves even if the read fails: ReadInt with 2 bytes left returns 0 and ends at
    // the end of the data.
    readerIndex = std::min(readerIndex + sizeof(T), data.size());
    return value;
}

uint8_t PooledByteBuffer::ReadByte() { return Read<uint8_t>(); }
int16_t PooledByteBuffer::ReadShort() { return Read<int16_t>(); }
int32_t PooledByteBuffer::ReadInt() { return Read<int32_t>(); }
int64_t PooledByteBuffer::ReadLong() { return Read<int64_t>(); }

std::vector<uint8_t> PooledByteBuffer::ReadBytes(size_t count)
{
    // Unlike Read, a request for too many bytes leaves the position unchanged.
    if (count > Readable()) {
        GameLog::Error("no more readable bytes");
        return {};
    }
    const auto first = data.begin() + static_cast<std::ptrdiff_t>(readerIndex);
    readerIndex += count;
    return {first, first + static_cast<std::ptrdiff_t>(count)};
}

std::string PooledByteBuffer::ReadString(TextLength kind)
{
    int64_t length = 0;
    switch (kind) {
    case TextLength::Byte: length = ReadByte(); break;
    case TextLength::Short: length = ReadShort(); break;
    case TextLength::Int: length = ReadInt(); break;
    }
    const std::vector<uint8_t> bytes = ReadBytes(static_cast<size_t>(length)); // this rejects a negative length, too
    return {bytes.begin(), bytes.end()};
}

} // namespace drevan
