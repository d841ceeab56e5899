#include "math/FixMath.h"

#include "engine/Log.h"
#include "math/FixMathTables.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

namespace drevan {

thread_local constinit FixRandom FixMath::shared{1697321};

int64_t FixMath::ClampSinValueL(int64_t angle, bool& mirrored, bool& secondHalf)
{
    int64_t reduced = angle % kPiTimes2L;
    if (angle < 0) reduced += kPiTimes2L;
    secondHalf = reduced >= kPiL;
    if (secondHalf) reduced -= kPiL;
    mirrored = reduced >= kPiOver2L;
    if (mirrored) reduced -= kPiOver2L;
    return reduced;
}

int64_t FixMath::SinL(int64_t angle)
{
    constexpr int64_t kSteps = 900;
    bool mirrored, secondHalf;
    const int64_t step = kSteps * ClampSinValueL(angle, mirrored, secondHalf) / kPiOver2L;
    const int64_t sine = FixMathTables::Sine[mirrored ? kSteps - step : step];
    return secondHalf ? -sine : sine;
}

int64_t FixMath::Atan2L(int64_t y, int64_t x)
{
    if (x == 0) return kPiOver2L * ((y > 0) - (y < 0));
    // Approximates atan(z) as z / (1 + 0.28 * z^2). Beyond 45 degrees uses atan(z) = pi / 2 - atan(1 / z).
    constexpr int64_t kFactor = 2800;
    const WrapInt ratio = WrapInt(y) * kUnit / x;
    const int64_t z = ratio.value;
    if (z > -kUnit && z < kUnit) {
        const int64_t angle = z * kUnit / (kUnit + z * kFactor / kUnit * z / kUnit);
        if (x > 0) return angle;
        return y < 0 ? angle - kPiL : angle + kPiL;
    }
    // Close to the y axis the square of z would overflow; the quotient counts as 0 there.
    const bool hasSquare = InRange(z, -kMaxRoot, kMaxRoot);
    const int64_t angle = hasSquare ? z * kUnit / (z * z / kUnit + kFactor) : 0;
    return (y < 0 ? -kPiOver2L : kPiOver2L) - angle;
}

int64_t FixMath::AtanL(int64_t z)
{
    if (z == 0) return 0;
    const WrapInt size = z < 0 ? -WrapInt(z) : z;
    const bool isSteep = size.value > kUnit;
    const WrapInt a = isSteep ? kUnit * kUnit / size : size;
    const WrapInt square = a * a / kUnit;
    const WrapInt divisor = square + kUnit;

    // Euler's series for the arctangent. Its k-th factor is 2k * square / ((2k + 1) * divisor).
    const WrapInt topStep = square * 2 * kUnit;
    const WrapInt bottomStep = 2 * divisor;
    WrapInt top = topStep;
    WrapInt bottom = 3 * divisor;
    WrapInt term = kUnit;
    WrapInt sum = kUnit;
    for (int k = 1; k <= 28 && term.value != 0; ++k) {
        term = top / bottom * term / kUnit;
        sum = sum + term;
        top = top + topStep;
        bottom = bottom + bottomStep;
    }
    WrapInt angle = sum * a / divisor;
    if (isSteep) angle = kPiOver2L - angle;
    return (z < 0 ? -angle : angle).value;
}

int64_t FixMath::AsinL(int64_t x)
{
    if (x >= kUnit) return kPiOver2L;
    if (x <= -kUnit) return -kPiOver2L;
    return AtanL(x * 100 / ISqrt(kUnit - x * x / kUnit)); // the root of a value in 1/10000 is in 1/100
}

int64_t FixMath::AcosL(int64_t x)
{
    // A lookup table, because this is called for every sampled bone.
    static const auto angles = [] {
        std::array<int16_t, kUnit + 1> filled{kPiOver2L};
        for (int64_t i = 1; i <= kUnit; ++i)
            filled[i] = static_cast<int16_t>(AtanL(ISqrt(kUnit - i * i / kUnit) * 1000000 / i));
        return filled;
    }();
    return x < 0 ? kPiL - angles[-std::max(x, -kUnit)] : angles[std::min(x, kUnit)];
}

int64_t FixMath::ISqrtOfLarge(int64_t n)
{
    if (n < 0) {
        engine::Log::Error("Sqrt ArgumentOutOfRange");
        return 0;
    }
    // The floating-point root is at most one off, because a double keeps 53 bits.
    uint64_t root = static_cast<uint64_t>(std::sqrt(static_cast<double>(n)));
    const uint64_t square = static_cast<uint64_t>(n);
    if (root * root > square) --root;
    if ((root + 1) * (root + 1) <= square) ++root;
    return static_cast<int64_t>(root);
}

SFix FixMath::SineEase(SFix t, SFix k)
{
    const SFix ease = SFix::Sin((t - SFix::kHalf) * SFix::kPi) * SFix::kHalf + SFix::kHalf;
    return ease * k + t * (1 - k);
}

float FixMath::SineEaseFloat(float t, float k)
{
    return (1 - k) * t + (std::sin((t - 0.5f) * 3.1415927f) * 0.5f + 0.5f) * k;
}

SFix FixMath::RandomRangeInt(int32_t min, int32_t max)
{
    const auto scaled = [](int32_t n) { return static_cast<int32_t>(static_cast<uint32_t>(n) * uint32_t{kUnit}); };
    return Unscaled(shared.Range(scaled(min), scaled(max)));
}

int64_t FixMath::RandomLong(int64_t min, int64_t max)
{
    const uint64_t range = static_cast<uint64_t>(max) - static_cast<uint64_t>(min);
    if (min >= max || range > INT64_MAX) throw std::out_of_range("max must be > min!");
    // Values above the last whole multiple of the range are rejected, since they would favour small results.
    const uint64_t limit = ~((0 - range) % range);
    uint64_t value;
    do {
        const uint64_t high = shared.NextUInt(UINT32_MAX);
        value = high << 32 | shared.NextUInt(UINT32_MAX);
    } while (value > limit);
    return static_cast<int64_t>(static_cast<uint64_t>(min) + value % range);
}

} // namespace drevan
