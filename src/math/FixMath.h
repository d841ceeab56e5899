#pragma once

#include "math/FixRandom.h"
#include "math/SFix.h"

#include <cmath>

namespace drevan {

/// Integer functions for the simulation's scaled units: unit values and angles are stored times 10000, so an angle of
/// 1 rad is 10000 and pi is 31416. Also the way to the one random generator of the match.
class FixMath {
public:
    static constexpr int64_t kUnit = 10000;
    static constexpr int64_t kPiL = 31416;
    static constexpr int64_t kPiOver2L = 15708;
    static constexpr int64_t kPiTimes2L = 62832;
    /// The greatest number whose square is a 64-bit integer.
    static constexpr int64_t kMaxRoot = 3037000499;

    // Between the scaled integers and SFix, such as 0.1 mm and metres. Scaled truncates toward zero.
    static constexpr int64_t Scaled(SFix x) { return SFix::ToLong(x * kUnit); }
    static constexpr SFix Unscaled(int64_t n) { return SFix(n) / kUnit; }

    static int64_t SinL(int64_t angle);
    static int64_t CosL(int64_t angle) { return SinL(angle <= 0 ? angle + kPiOver2L : angle - kPiL - kPiOver2L); }
    /// Folds an angle into the first quarter turn and tells how: mirrored in the second and the fourth quarter.
    static int64_t ClampSinValueL(int64_t angle, bool& mirrored, bool& secondHalf);
    static int64_t Atan2L(int64_t y, int64_t x);
    static int64_t AtanL(int64_t z);
    static int64_t AsinL(int64_t x);
    static int64_t AcosL(int64_t x);
    /// The exact integer square root, rounded down; 0 with an error in the log for a negative value.
    static int64_t ISqrt(int64_t n)
    {
        // The machine's root of a number below 2^52 is never rounded up to the next integer.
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
    /// 1 when the bit is set, else -1.
    static constexpr int BitSign(int32_t mask, int32_t bit) { return mask >> (bit & 31) & 1 ? 1 : -1; }
    /// Moves v by whole periods (max - min) into the range; both ends belong to it.
    static constexpr int64_t Wrap(int64_t min, int64_t max, int64_t v);
    static constexpr SFix WrapSFix(SFix min, SFix max, SFix v)
    {
        return SFix::FromRaw(Wrap(min.rawValue, max.rawValue, v.rawValue));
    }

    /// Where v lies between min and max, from 0 to 10000.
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
    /// Blends t with a sine ease by k.
    static SFix SineEase(SFix t, SFix k);
    /// SineEase for the presentation.
    static float SineEaseFloat(float t, float k);

    // All draws come from the one generator that the match which ticks on this thread has put there.
    static FixRandom& SharedRandom() { return shared; }
    static void SetRandomSeed(uint32_t seed) { shared.SetState(seed); }
    /// A value in [min, max].
    static int32_t RandomInt(int32_t min, int32_t max) { return shared.Range(min, max); }
    /// A value in [min, max] in steps of 1/10000.
    static SFix RandomRangeInt(int32_t min, int32_t max);
    /// An unbiased value in [min, max); throws std::out_of_range when there is none.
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
    const uint64_t rest = distance % period;
    if (rest == 0) return below ? min : max;
    return (below ? WrapInt(max) - rest : WrapInt(min) + rest).value;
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
