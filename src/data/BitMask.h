#pragma once

#include <cstdint>
#include <span>

namespace drevan {

// Sets of small numbers as 64-bit masks: number n, from 1 to 63, is bit n - 1. A set can't contain other numbers.

constexpr bool IsBitSet(uint64_t mask, int32_t n) { return n >= 1 && n <= 63 && mask >> (n - 1) & 1; }

constexpr uint64_t ToBitMask(std::span<const int32_t> numbers)
{
    uint64_t mask = 0;
    for (const int32_t n : numbers)
        if (n >= 1 && n <= 63) mask |= uint64_t{1} << (n - 1);
    return mask;
}

} // namespace drevan
