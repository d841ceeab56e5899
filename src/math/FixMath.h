#pragma once

#include "math/FixRandom.h"
#include "math/SFix.h"

#include <cmath>

namespace drevan {

/// Integer maths in the simulation's scaled units: metres, factors and angles are stored times 10000, so 1 rad is 10000
/// and pi is 31416. The suffix L marks these integers and the functions that use them. Also gives access to the match's
/// random generator.
class FixMath {
public:
    static constexpr int64_t kUnit = 10000;
    static constexpr int64_t kPiL = 31416;
    static constexpr int64_t kPiOver2L = 15708;
    static constexpr int64_t kPiTimes2L = 62832;
    /// The largest number whose square fits into int64_t.
    static constexpr int64_t kMaxRoot = 3037000499;

    // Conversions between scaled integers and SFix, as between 0.1 mm and metres. Scaled truncates towards zero.
    static constexpr int64_t Scaled(SFix x) { return SFix::ToLong(x * kUnit); }
    static constexpr SFix Unscaled(int64_t n) { return SFix(n) / kUnit; }

    static int64_t SinL(int64_t angle);
    static int64_t CosL(int64_t angle) { return SinL(angle <= 0 ? angle + kPiOver2L : angle - kPiL - kPiOver2L); }
    /// Reduces an angle to the first quadrant. Sets `mirrored` if it was in the second or fourth quadrant, and
    /// `secondHalf` if it was in the third or fourth.
    static int64_t ClampSinValueL(int64_t angle, bool& mirrored, bool& secondHalf);
    static int64_t Atan2L(int64_t y, int64_t x);
    static int64_t AtanL(int64_t z);
    static int64_t AsinL(int64_t x);
    static int64_t AcosL(int64_t x);
    /// Returns the exact square root, rounded down. For a negative value logs an error and returns 0.
    static int64_t ISqrt(int64_t n)
    {
        // Below 2^52 the floating-point root is never rounded up to the next integer.
        const bool isSmall = static_cast<uint64_t>(n) < uint64_t{1} << 52;
        return isSmall ? static_cast<int64_t>(std::sqrt(static_cast<double>(n))) : ISqrtOfLarge(n);
    }

    static constexpr int64_t Clamp(int64_t v, int64_t min, int64_t max) { return v < min ? min : v > max ? max : v; }
    static constexpr uint64_t ClampULong(uint64_t v, uint64_t min, uint64_t max)
    {
        return v < min ? min : v > max ? max : v;
    }
    static constexpr int32_t ClampInt(int32_t v, int32_t min, int32_t max) { return v < min ? min : v > max ? max : v; }
    static constexpr bool InRange(int64_t v, int64_t min, int64_t max) { return min <= v && v <= max; }
    static constexpr bool IsNonNegative(int64_t n) { return n >= 0; }
    static constexpr bool IsOdd(int32_t n) { return n & 1; }
    /// 0 counts as positive.
    static constexpr int SignNonZeroL(int64_t n) { return n < 0 ? -1 : 1; }
    static constexpr int SignNonZero(SFix s) { return SignNonZeroL(s.rawValue); }
    /// Returns 1 if the bit is set, otherwise -1.
    static constexpr int BitSign(int32_t mask, int32_t bit) { return mask >> (bit & 31) & 1 ? 1 : -1; }
    /// Moves v into [min, max] by whole periods of max - min.
    static constexpr int64_t Wrap(int64_t min, int64_t max, int64_t v);
    static constexpr SFix WrapSFix(SFix min, SFix max, SFix v)
    {
        return SFix::FromRaw(Wrap(min.rawValue, max.rawValue, v.rawValue));
    }

    /// Returns the position of v between min and max, from 0 to 10000.
    static constexpr int64_t InverseLerpL(int64_t v, int64_t min, int64_t max);
    static constexpr SFix InverseLerpToSFix(int64_t v, int64_t min, int64_t max)
    {
        return Unscaled(InverseLerpL(v, min, max));
    }
    static constexpr SFix InverseLerp(SFix v, SFix min, SFix max)
    {
        return (SFix::Clamp(v, min, max) - min) / (max - min);
    }
    static constexpr SFix EaseInOut(SFix t);
    /// Eases t along a blend of a straight line (k = 0) and a sine curve (k = 1).
    static SFix SineEase(SFix t, SFix k);
    /// SineEase in floats, for display only.
    static float SineEaseFloat(float t, float k);

    // Random numbers, from the generator of this thread. A match puts its own state into it while it ticks.
    static FixRandom& SharedRandom() { return shared; }
    static void SetRandomSeed(uint32_t seed) { shared.SetState(seed); }
    /// Draws a value in [min, max].
    static int32_t RandomInt(int32_t min, int32_t max) { return shared.Range(min, max); }
    /// Draws a value in [min, max] in steps of 1/10000.
    static SFix RandomRangeInt(int32_t min, int32_t max);
    /// Draws an unbiased value in [min, max). Throws std::out_of_range if the range is empty or exceeds INT64_MAX.
    static int64_t RandomLong(int64_t min, int64_t max);

private:
    static int64_t ISqrtOfLarge(int64_t n);

    static thread_local constinit FixRandom shared;
};

constexpr int64_t FixMath::Wrap(int64_t min, int64_t max, int64_t v)
{
    const uint64_t period = static_cast<uint64_t>(max) - static_cast<uint64_t>(min);
    if (period == 0 || InRange(v, min, max)) return v;
    const bool below = v < min;
    const uint64_t distance = below ? static_cast<uint64_t>(min) - static_cast<uint64_t>(v)
                                    : static_cast<uint64_t>(v) - static_cast<uint64_t>(max);
    const uint64_t remainder = distance % period;
    if (remainder == 0) return below ? min : max;
    return (below ? WrapInt(max) - remainder : WrapInt(min) + remainder).value;
}

constexpr int64_t FixMath::InverseLerpL(int64_t v, int64_t min, int64_t max)
{
    const int64_t inside = v > max ? max : v;
    return ((WrapInt(inside < min ? min : inside) - min) * kUnit / (WrapInt(max) - min)).value;
}

constexpr SFix FixMath::EaseInOut(SFix t)
{
    const SFix square = t * t;
    const SFix rest = 1 - t;
    return square / (square + rest * rest);
}

} // namespace drevan
