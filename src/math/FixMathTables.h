#pragma once

#include <cstdint>

namespace drevan {

/// Lookup tables for the trigonometric functions.
struct FixMathTables {
    /// 65536 * sine over a quarter turn in 1023 steps.
    static const int32_t SinLut[1024];
    /// 10000 * sine and tangent of 0 to 90 degrees in steps of 0.1.
    static const int32_t Sine[901];
    static const int64_t Tangent[901];
};

} // namespace drevan
