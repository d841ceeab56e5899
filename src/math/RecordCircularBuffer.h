#pragma once

#include "engine/Log.h"
#include "engine/Quaternion.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace drevan {

class PlayerEffectRecord;

/// A sample of an object's displayed position and rotation, with the effect that was shown on it, if any.
class IStampedTransformRecord {
public:
    virtual ~IStampedTransformRecord() = default;
    virtual void Set(uint64_t stamp, engine::Vector3 position, engine::Quaternion rotation,
                     PlayerEffectRecord* effect) = 0;
    virtual void Clear() = 0;
};

/// Keeps the latest samples of an object, in records that are created once and then overwritten.
template <class T>
class RecordCircularBuffer {
public:
    explicit RecordCircularBuffer(int32_t capacity) : records(std::max(capacity, 0)) {}

    void Add(uint64_t stamp, engine::Vector3 position, engine::Quaternion rotation, PlayerEffectRecord* effect)
    {
        if (ClearOnNextAdd) {
            Clear();
            ClearOnNextAdd = false;
        }
        if (records.empty()) return;
        if (writeIndex == Size()) {
            writeIndex = 0;
            isFull = true;
        }
        records[writeIndex++].Set(stamp, position, rotation, effect);
        if (isFull) startIndex = writeIndex;
    }

    /// Returns the i-th record, counted from the oldest. If there is none, logs an error and returns another record.
    T& GetValue(int32_t i)
    {
        if (i >= Size()) engine::Log::Error("CircularBuffer GetValue 数组越界{}", i);
        int32_t index = startIndex + i;
        if (index >= Size()) index -= Size();
        if (index >= 0 && index < Size()) return records[index];
        engine::Log::Error("CircularBuffer GetValue  数组越界{}", index);
        return records.at(records.size() - 1);
    }
    T& Oldest() { return GetValue(0); }

    /// Returns the number of records. Until IsFull is true, only the first WriteIndex of them contain samples.
    int32_t Size() const { return static_cast<int32_t>(records.size()); }
    int32_t WriteIndex() const { return writeIndex; }
    bool IsFull() const { return isFull; }

    void Clear()
    {
        writeIndex = startIndex = 0;
        isFull = false;
        for (T& record : records)
            record.Clear();
    }

    /// Set by the owner to have the next Add clear the buffer first.
    bool ClearOnNextAdd = false;

private:
    std::vector<T> records;
    int32_t writeIndex = 0;
    int32_t startIndex = 0;
    bool isFull = false;
};

} // namespace drevan
