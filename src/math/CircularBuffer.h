#pragma once

#include "math/GameLog.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <vector>

namespace drevan {

/// The last values of something that is sampled again and again. All its memory is taken at the start, so a copy
/// between buffers of one capacity allocates nothing.
template <class T>
class CircularBuffer {
public:
    explicit CircularBuffer(int32_t capacity) : values(std::max(capacity, 0)) {}

    void Add(const T& value)
    {
        if (ClearOnNextAdd) {
            Clear();
            ClearOnNextAdd = false;
        }
        if (!IsFull()) {
            values[count++] = value;
        } else if (count > 0) {
            values[oldest] = value;
            oldest = Wrap(oldest + 1);
        }
    }

    /// The i-th value, counted from the oldest; throws std::out_of_range when there is none.
    const T& GetValue(int32_t i) const
    {
        if (i < 0 || i >= count) {
            GameLog::Log("CircularBuffer GetValue {0} 数组越界", i);
            throw std::out_of_range("CircularBuffer::GetValue");
        }
        return values[Wrap(oldest + i)];
    }
    const T& Oldest() const { return GetValue(0); }

    int32_t Size() const { return count; }
    int32_t Count() const { return count; }
    int32_t Capacity() const { return static_cast<int32_t>(values.size()); }
    bool IsFull() const { return count == Capacity(); }

    void Clear() { oldest = count = 0; }

    /// Takes over everything but ClearOnNextAdd, which stays with the owner of each buffer.
    void CopyFrom(const CircularBuffer& other)
    {
        const bool clearOnNextAdd = ClearOnNextAdd;
        *this = other;
        ClearOnNextAdd = clearOnNextAdd;
    }

    /// Whether both hold the same values, whatever was in them before.
    friend bool operator==(const CircularBuffer& a, const CircularBuffer& b)
    {
        if (a.count != b.count) return false;
        for (int32_t i = 0; i < a.count; ++i) {
            if (a.GetValue(i) != b.GetValue(i)) return false;
        }
        return true;
    }

    /// Set by the owner to start afresh with the next value.
    bool ClearOnNextAdd = false;

private:
    int32_t Wrap(int32_t index) const { return index < Capacity() ? index : index - Capacity(); }

    std::vector<T> values;
    int32_t oldest = 0; // stays 0 until the buffer is full
    int32_t count = 0;
};

} // namespace drevan
