#pragma once

#include <cstdint>

namespace drevan {

/// The random generator of the match. Its state is a single number, which every snapshot saves. Each draw advances it
/// exactly once, even if the value isn't used, so that all devices stay in the same state.
class FixRandom {
public:
    constexpr explicit FixRandom(uint32_t seed) : state(seed) {}

    constexpr void SetState(uint32_t s) { state = s; }
    constexpr uint32_t GetState() const { return state; }

    /// Draws a value in [0, n].
    constexpr uint32_t NextUInt(uint32_t n)
    {
        Advance();
        return static_cast<uint32_t>(uint64_t{state} * n / UINT32_MAX);
    }

    /// Draws a value in [min, max].
    constexpr int32_t Range(int32_t min, int32_t max)
    {
        const uint32_t low = static_cast<uint32_t>(min);
        return static_cast<int32_t>(low + NextUInt(static_cast<uint32_t>(max) - low));
    }

private:
    constexpr void Advance()
    {
        constexpr uint32_t kMultiplier = 0x9E3779B9;
        state = (state ^ 0xA3C59AC3) * kMultiplier;
        state = (state ^ (state >> 16)) * kMultiplier;
        state = (state ^ (state >> 16)) * kMultiplier;
    }

    uint32_t state;
};

} // namespace drevan
