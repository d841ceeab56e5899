#pragma once

#include "math/SFix.h"

#include <array>
#include <cstdint>
#include <vector>

namespace drevan::Config {

class Table;

/// The variables that the game reads from table `C`, as numbers.
struct Variables {
    using IntList = std::vector<int32_t>;
    struct IntPair {
        int32_t first, second;
    };
    template <int kCount>
    using IntSeries = std::array<int32_t, kCount>;
    template <int kCount>
    using FixSeries = std::array<SFix, kCount>;
    static constexpr SFix Fix(int32_t numerator, int32_t denominator)
    {
        return SFix::FromRatio(numerator, denominator);
    }

#define VARIABLE(type, name, ...) type name = __VA_ARGS__;
#include "data/ConfigVariables.inc"
};

/// Reads the variables from table `C`. A missing or unreadable variable keeps its default and is logged as an error.
Variables ReadVariables(const Table& table);

} // namespace drevan::Config
