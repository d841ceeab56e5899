#pragma once

#include "math/GameLog.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <vector>

namespace drevan {

/// Keeps the latest values of something that is sampled repeatedly. All memory is allocated at the start, so copying
/// between buffers of the same capacity allocates nothing.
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

    /// Returns the i-th value, counted from the oldest. Throws std::out_of_range if there is none.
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

    /// Copies everything except ClearOnNextAdd, which is up to the owner of each buffer.
    void CopyFrom(const CircularBuffer& other)
    {
        const bool clearOnNextAdd = ClearOnNextAdd;
        *this = other;
        ClearOnNextAdd = clearOnNextAdd;
    }

    /// True if both contain the same values in the same order.
    friend bool operator==(const CircularBuffer& a, const CircularBuffer& b)
    {
        if (a.count != b.count) return false;
        for (int32_t i = 0; i < a.count; ++i) {
            if (a.GetValue(i) != b.GetValue(i)) return false;
        }
        return true;
    }

    /// Set by the owner to have the next Add clear the buffer first.
    bool ClearOnNextAdd = false;

private:
    int32_t Wrap(int32_t index) const { return index < Capacity() ? index : index - Capacity(); }

    std::vector<T> values;
    int32_t oldest = 0; // stays 0 until the buffer is full
    int32_t count = 0;
};

} // namespace drevan
