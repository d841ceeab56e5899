#pragma once

#include "math/CircularBuffer.h"
#include "math/FixMath.h"
#include "math/IntVector3.h"

#include <cstdint>

namespace drevan {

template <class T>
struct StampedValue {
    T Value{};
    uint64_t Stamp = 0; ///< match milliseconds
};

/// Keeps the last three samples of something that moves, to interpolate between them.
template <class T>
class StampedHistory {
public:
    /// Does nothing if the newest sample has the same stamp.
    void Add(const T& value, uint64_t stamp)
    {
        const int32_t size = buffer.Size();
        if (size == 0 || buffer.GetValue(size - 1).Stamp != stamp) buffer.Add({value, stamp});
    }
    void Clear() { buffer.Clear(); }

protected:
    /// Returns the value at `time - delay`: `blend(before, after, weight)` of the samples around it, where `weight` is
    /// that of the later one, from 0 to 10000. Before the first and after the last sample the value stays constant.
    /// Returns `none` if there are no samples. A sample with stamp 0 counts as missing.
    template <class Blend>
    T Sample(uint64_t time, uint64_t delay, const T& none, Blend blend) const
    {
        if (buffer.Size() == 1) return buffer.Oldest().Value;
        const uint64_t at = delay > time ? 0 : time - delay;
        StampedValue<T> before{none}, after{none};
        for (int32_t i = 0; i < buffer.Size() && after.Stamp == 0; ++i) {
            const StampedValue<T>& sample = buffer.GetValue(i);
            (sample.Stamp > at ? after : before) = sample;
        }
        if (before.Stamp == 0) return after.Value;
        if (after.Stamp == 0) return before.Value;
        return blend(before.Value, after.Value, FixMath::InverseLerpL(at, before.Stamp, after.Stamp));
    }

private:
    CircularBuffer<StampedValue<T>> buffer{3};
};

class PositionHistory : public StampedHistory<IntVector3> {
public:
    IntVector3 GetValue(uint64_t time, uint64_t delay) const
    {
        return Sample(time, delay, IntVector3::Zero, [](IntVector3 before, IntVector3 after, int64_t weight) {
            return before * (10000 - weight) / 10000 + after * weight / 10000;
        });
    }
};

} // namespace drevan
