#pragma once

#include "math/WrapInt.h"

#include <compare>
#include <concepts>
#include <string>
#include <string_view>

namespace drevan {

/// The number type of the simulation: fixed point with 16 fraction bits, with identical results on every machine.
/// Overflow wraps, quotients are truncated towards zero, and division by 0 gives 0.
///
/// Integers and floats convert implicitly. The way back takes a named function (ToInt, ToLong, ToFloat), so that no
/// fraction gets lost and no units get mixed up by accident. `x * 3` and `x / 3` with an integer work on the whole
/// range, but `x * y` with two SFix only as long as the product stays below 2^31.
struct SFix {
    int64_t rawValue = 0;

    static constexpr int kFractionBits = 16;
    static constexpr int64_t kOneRaw = 65536;
    static constexpr int64_t kMaxValueRaw = INT64_MAX;
    static constexpr int64_t kMinValueRaw = INT64_MIN;
    static constexpr int64_t kLn2Raw = 45426;
    static constexpr int64_t kPiRaw = 205887;
    static constexpr int64_t kPiOver2Raw = 102943;
    static constexpr int64_t kPiTimes2Raw = 411774;
    static constexpr int64_t kLog2MaxRaw = 2031616;
    static constexpr int64_t kLog2MinRaw = -2097152;
    static constexpr int64_t kAtanFactorRaw = 18350;

    static const SFix kOne, kOneAndHalf, kTwo, kMaxValue, kMinValue, kZero, kHalf, kOneFourth;
    static const SFix kDotOne, kDotTwo, kDotThree, kDotFour, kDotFive, kDotSix, kDotSeven, kDotEight, kDotNine;
    static const SFix kEpsilon, kDot01, kPi, kPiOver2, kPiTimes2, kLn2, kLog2Max, kLog2Min, kLutInterval, kAtanFactor;

    constexpr SFix() = default;
    constexpr SFix(Integer auto n) : rawValue((WrapInt(n) << kFractionBits).value) {}
    constexpr SFix(std::same_as<float> auto f) : rawValue(LongFromFloat(f * kOneRaw)) {}

    static constexpr SFix FromRaw(WrapInt raw)
    {
        SFix x;
        x.rawValue = raw.value;
        return x;
    }
    static constexpr SFix FromRatio(int32_t numerator, int32_t denominator);
    static constexpr SFix FromInt(int32_t n) { return n; }
    static constexpr SFix FromUInt(uint32_t n) { return n; }
    static constexpr SFix FromLong(int64_t n) { return n; }
    static constexpr SFix FromULong(uint64_t n) { return n; }
    /// Saturates; NaN gives 0.
    static constexpr SFix FromFloat(float f) { return f; }

    static constexpr float ToFloat(SFix x) { return static_cast<float>(x.rawValue) * (1.0f / kOneRaw); }
    static constexpr int64_t ToLong(SFix x) { return x.rawValue / kOneRaw; }
    static constexpr int32_t ToInt(SFix x) { return static_cast<int32_t>(ToLong(x)); }
    static constexpr uint64_t ToULong(SFix x) { return static_cast<uint64_t>(ToLong(x)); }
    static constexpr uint32_t ToUInt(SFix x) { return static_cast<uint32_t>(ToLong(x)); }

    friend constexpr auto operator<=>(SFix, SFix) = default;
    friend constexpr SFix operator+(SFix a, SFix b) { return FromRaw(a.Raw() + b.Raw()); }
    friend constexpr SFix operator-(SFix a, SFix b) { return FromRaw(a.Raw() - b.Raw()); }
    friend constexpr SFix operator-(SFix a) { return FromRaw(-a.Raw()); }
    friend constexpr SFix operator*(SFix a, SFix b) { return FromRaw(a.Raw() * b.Raw() >> kFractionBits); }
    friend constexpr SFix operator*(SFix a, Integer auto n) { return FromRaw(a.Raw() * n); }
    friend constexpr SFix operator/(SFix a, SFix b) { return FromRaw((a.Raw() << kFractionBits) / b.Raw()); }
    friend constexpr SFix operator/(SFix a, Integer auto n) { return FromRaw(a.Raw() / n); }
    friend constexpr SFix operator%(SFix a, SFix b) { return FromRaw(a.Raw() % b.Raw()); }

    constexpr SFix& operator+=(SFix b) { return *this = *this + b; }
    constexpr SFix& operator-=(SFix b) { return *this = *this - b; }
    constexpr SFix& operator*=(auto b) { return *this = *this * b; }
    constexpr SFix& operator/=(auto b) { return *this = *this / b; }

    static constexpr SFix Abs(SFix x) { return x.rawValue < 0 ? -x : x; }
    static constexpr SFix Clamp(SFix v, SFix min, SFix max) { return v < min ? min : v > max ? max : v; }
    static constexpr SFix Min(SFix a, SFix b) { return a > b ? b : a; }
    static constexpr SFix Max(SFix a, SFix b) { return a < b ? b : a; }
    static constexpr int Sign(SFix x) { return (x.rawValue > 0) - (x.rawValue < 0); }
    static constexpr SFix Floor(SFix x) { return FromRaw(x.rawValue & -kOneRaw); }
    static constexpr int32_t FloorToInt(SFix x) { return static_cast<int32_t>(x.rawValue >> kFractionBits); }
    /// Rounds to the nearest integer; halves are rounded to the even one.
    static constexpr SFix Round(SFix x);
    /// Returns a * b / c with a single truncation. In spite of its name this isn't an interpolation.
    static constexpr SFix Lerp(SFix a, SFix b, SFix c) { return FromRaw(a.Raw() * b.Raw() / c.Raw()); }

    /// Exact to one raw unit for values up to 50000. For larger ones the result is too large, but the same everywhere.
    static SFix Sqrt(SFix x);
    /// Returns 1 for values that have no logarithm.
    static SFix Log2(SFix x);
    static SFix Pow2(SFix x);
    /// Throws std::domain_error for a negative power of 0.
    static SFix Pow(SFix base, SFix exponent);

    // Angles are in radians.
    static SFix Sin(SFix angle);
    static SFix Cos(SFix angle);
    /// Reduces an angle to the first quadrant. Sets `mirrored` if it was in the second or fourth quadrant, and
    /// `secondHalf` if it was in the third or fourth.
    static SFix ClampSinValue(SFix angle, bool& mirrored, bool& secondHalf);
    static SFix Atan(SFix z);
    static SFix Atan2(SFix y, SFix x);
    /// Acos and Asin throw std::out_of_range outside [-1, 1].
    static SFix Acos(SFix x);
    static SFix Asin(SFix x);

    /// Draws a value in [min, max) from the match's random generator. Throws std::out_of_range if the range is empty.
    static SFix Random(SFix min, SFix max);

    /// Parses a decimal number. If the text isn't one, returns false and sets the result to 0.
    static bool TryParse(std::string_view text, SFix& result);
    static SFix Parse(std::string_view text);
    /// Formats the number with four decimals, truncated.
    std::string ToString() const;

private:
    constexpr WrapInt Raw() const { return rawValue; }
};

constexpr SFix SFix::FromRatio(int32_t numerator, int32_t denominator)
{
    return FromRaw(WrapInt(numerator) * kOneRaw / denominator);
}

constexpr SFix SFix::Round(SFix x)
{
    const int64_t fraction = x.rawValue & (kOneRaw - 1);
    const bool isOdd = x.rawValue & kOneRaw;
    const bool up = fraction > kOneRaw / 2 || (fraction == kOneRaw / 2 && isOdd);
    return up ? Floor(x) + 1 : Floor(x);
}

inline constexpr SFix SFix::kOne = FromRaw(kOneRaw);
inline constexpr SFix SFix::kOneAndHalf = FromRaw(98304);
inline constexpr SFix SFix::kTwo = FromRaw(131072);
inline constexpr SFix SFix::kMaxValue = FromRaw(kMaxValueRaw);
inline constexpr SFix SFix::kMinValue = FromRaw(kMinValueRaw);
inline constexpr SFix SFix::kZero = FromRaw(0);
inline constexpr SFix SFix::kHalf = FromRaw(32768);
inline constexpr SFix SFix::kOneFourth = FromRaw(16384);
inline constexpr SFix SFix::kDotOne = FromRaw(6553);
inline constexpr SFix SFix::kDotTwo = FromRaw(13107);
inline constexpr SFix SFix::kDotThree = FromRaw(19660);
inline constexpr SFix SFix::kDotFour = FromRaw(26214);
inline constexpr SFix SFix::kDotFive = FromRaw(32768);
inline constexpr SFix SFix::kDotSix = FromRaw(39321);
inline constexpr SFix SFix::kDotSeven = FromRaw(45875);
inline constexpr SFix SFix::kDotEight = FromRaw(52428);
inline constexpr SFix SFix::kDotNine = FromRaw(58982);
inline constexpr SFix SFix::kEpsilon = FromRaw(1);
inline constexpr SFix SFix::kDot01 = FromRaw(655);
inline constexpr SFix SFix::kPi = FromRaw(kPiRaw);
inline constexpr SFix SFix::kPiOver2 = FromRaw(kPiOver2Raw);
inline constexpr SFix SFix::kPiTimes2 = FromRaw(kPiTimes2Raw);
inline constexpr SFix SFix::kLn2 = FromRaw(kLn2Raw);
inline constexpr SFix SFix::kLog2Max = FromRaw(kLog2MaxRaw);
inline constexpr SFix SFix::kLog2Min = FromRaw(kLog2MinRaw);
inline constexpr SFix SFix::kLutInterval = SFix(1023) / kPiOver2; // steps of FixMathTables::SinLut per radian
inline constexpr SFix SFix::kAtanFactor = FromRaw(kAtanFactorRaw);

} // namespace drevan
