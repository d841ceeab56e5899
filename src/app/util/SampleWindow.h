#pragma once

#include <cstdint>
#include <deque>

namespace drevan {

/// The latest samples of a value that is measured every 70 ms.
class SampleWindow {
public:
    explicit SampleWindow(uint32_t lengthMs) : maxCount(lengthMs / 70) {}

    void Add(float value)
    {
        samples.push_back(value);
        if (samples.size() > maxCount) samples.pop_front();
    }
    void Clear() { samples.clear(); }
    const std::deque<float>& Samples() const { return samples; }

private:
    const uint32_t maxCount;
    std::deque<float> samples;
};

} // namespace drevan
