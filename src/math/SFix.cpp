/*
 * Computes roots, logarithms, powers, angles and text forms of fixed-point numbers, mainly with
 * integer shifts and truncating arithmetic. The functions build on each other: Pow combines Log2
 * and Pow2, Cos goes through Sin and its table, and Acos and Asin go through Sqrt and Atan. A
 * changed rounding step in one of them therefore alters the results of its callers too. Apart from
 * Random, which draws from the match's generator, the results depend on the arguments alone.
 */
#include "math/SFix.h"

#include "engine/Text.h"
#include "math/FixMath.h"
#include "math/FixMathTables.h"

#include <fmt/core.h>

#include <cmath>
#include <stdexcept>

namespace drevan {

namespace {

/// Returns x if it is a valid sine or cosine, and throws std::out_of_range otherwise.
SFix CheckedUnit(SFix x)
{
    if (x < -1 || x > 1) throw std::out_of_range("the value must be between -1 and 1");
    return x;
}

/// Parses an integer. An empty text counts as 0.
bool ReadInteger(std::string_view text, int64_t& value) { return text.empty() || engine::ParseNumber(text, value); }

} // namespace

SFix SFix::Sqrt(SFix x)
{
    // The result is defined by ten steps of Newton's method. Within these bounds, as a check of every value has shown,
    // they end at the floating-point root rounded down, except where the next square is only one away: there they
    // alternate between two values.
    if (x.rawValue > 5 && x.rawValue <= int64_t{1} << 30) {
        // The raw root r satisfies r * r = x.rawValue * 65536; for x = 4 that is 2^34, whose root
        // 131072 is 2. The product stays within 2^46, so a double holds it exactly.
        const int64_t square = x.rawValue << kFractionBits;
        const int64_t root = static_cast<int64_t>(std::sqrt(static_cast<double>(square)));
        if ((root + 1) * (root + 1) != square + 1) return FromRaw(root);
    }

    const SFix first = FromRaw(x.rawValue >> 1);
    if (first == 0) return 0;
    SFix guess = first;
    for (int i = 0; i < 10; ++i) {
        guess = FromRaw((x / guess + guess).rawValue >> 1);
        if (guess == first) break;
    }
    return guess;
}

SFix SFix::Log2(SFix x)
{
    if (x <= 0) return 1;
    int64_t raw = x.rawValue;
    SFix result;
    for (; raw < kOneRaw; raw <<= 1)
        result -= 1;
    for (; raw >= 2 * kOneRaw; raw >>= 1)
        result += 1;
    // The value is now in [1, 2). Squaring it doubles its logarithm, so reaching 2 means that the
    // current bit belongs to the result. For x = 3, 1.5 squared is 2.25: the half is added and
    // 1.125 goes on. After 16 rounds the bit truncates to 0.
    for (SFix bit = kHalf; bit > 0; bit = bit / 2) {
        raw = raw * raw >> kFractionBits;
        if (raw >= 2 * kOneRaw) {
            raw >>= 1;
            result += bit;
        }
    }
    return result;
}

SFix SFix::Pow2(SFix x)
{
    const bool isNegative = x < 0;
    const SFix power = isNegative ? -x : x;
    if (power == 1) return isNegative ? kHalf : kTwo;
    if (power >= kLog2Max) return isNegative ? kZero : kMaxValue;
    if (power <= kLog2Min) return kMaxValue; // only the smallest value, which has no positive counterpart

    const SFix fraction = power - Floor(power);
    SFix sum = 1;
    SFix term = 1;
    // Sums the series of e^(fraction * ln 2). As the fraction is below 1, the terms shrink until
    // one truncates to 0, which ends the loop.
    for (int i = 1; term != 0; ++i) {
        term = kLn2 * (term * fraction) / i;
        sum += term;
    }
    const SFix result = sum * (int64_t{1} << FloorToInt(power));
    return isNegative ? 1 / result : result;
}

SFix SFix::Pow(SFix base, SFix exponent)
{
    if (base == 1 || exponent == 0) return 1;
    if (base == 0) {
        if (exponent < 0) throw std::domain_error("division by zero");
        return 0;
    }
    return Pow2(Log2(base) * exponent);
}

SFix SFix::ClampSinValue(SFix angle, bool& mirrored, bool& secondHalf)
{
    int64_t raw = angle.rawValue % kPiTimes2Raw;
    // The remainder has the sign of the angle, so a negative one is lifted by a full turn.
    if (angle < 0) raw += kPiTimes2Raw;
    secondHalf = raw >= kPiRaw;
    if (secondHalf) raw -= kPiRaw;
    mirrored = raw >= kPiOver2Raw;
    if (mirrored) raw -= kPiOver2Raw;
    return FromRaw(raw);
}

SFix SFix::Sin(SFix angle)
{
    bool mirrored, secondHalf;
    const int64_t inQuarter = ClampSinValue(angle, mirrored, secondHalf).rawValue;
    // Both raw factors carry 16 fraction bits, hence the shift by 32. The step stays within 0 to
    // 1023. An angle of exactly pi/2 reduces to 0 with `mirrored` set and so reads entry 1023.
    const int64_t step = kLutInterval.rawValue * inQuarter >> 2 * kFractionBits;
    const int64_t sine = FixMathTables::SinLut[mirrored ? 1023 - step : step];
    return FromRaw(secondHalf ? -sine : sine);
}

// Uses cos(a) = sin(a + pi/2). Positive angles go back by 3/2 pi instead, which is the same
// direction one turn earlier, so neither sum can overflow.
SFix SFix::Cos(SFix angle) { return Sin(angle <= 0 ? angle + kPiOver2 : angle - (kPi + kPiOver2)); }

SFix SFix::Atan(SFix z)
{
    if (z == 0) return 0;
    const SFix size = Abs(z);
    const bool isSteep = size > 1;
    // The series converges more slowly as its argument grows, so steep values use atan(z) = pi/2 -
    // atan(1/z).
    const SFix a = isSteep ? 1 / size : size;
    const SFix square = a * a;
    const SFix divisor = 1 + square;

    // Euler's series, as in FixMath::AtanL.
    SFix sum = 1;
    SFix term = 1;
    for (int k = 2; k <= 56 && term != 0; k += 2) {
        term = square * k / (divisor * (k + 1)) * term;
        sum += term;
    }
    SFix result = sum * a / divisor;
    if (isSteep) result = kPiOver2 - result;
    return z < 0 ? -result : result;
}

SFix SFix::Atan2(SFix y, SFix x)
{
    if (x == 0) return kPiOver2 * Sign(y);
    const SFix z = y / x;
    // The same approximation as in FixMath::Atan2L.
    if (z > -1 && z < 1) {
        const SFix angle = z / (1 + kAtanFactor * z * z);
        if (x > 0) return angle;
        // The quotient can't tell opposite directions apart, so x < 0 needs half a turn more. A y
        // of 0 counts as the upper side and gives pi.
        return y < 0 ? angle - kPi : angle + kPi;
    }
    // Close to the y axis the square of z would overflow; the quotient counts as 0 there.
    const bool hasSquare = FixMath::InRange(z.rawValue, -FixMath::kMaxRoot, FixMath::kMaxRoot);
    const SFix angle = kPiOver2 - (hasSquare ? z / (kAtanFactor + z * z) : 0);
    return y < 0 ? angle - kPi : angle;
}

SFix SFix::Acos(SFix x)
{
    if (CheckedUnit(x) == 0) return kPiOver2;
    const SFix angle = Atan(Sqrt(1 - x * x) / x);
    return x < 0 ? angle + kPi : angle;
}

SFix SFix::Asin(SFix x)
{
    // At both ends the root below is 0, and the division by it would give 0 instead of a quarter
    // turn.
    if (CheckedUnit(x) == 1) return kPiOver2;
    if (x == -1) return -kPiOver2;
    return Atan(x / Sqrt(1 - x * x));
}

SFix SFix::Random(SFix min, SFix max) { return FromRaw(FixMath::RandomLong(min.rawValue, max.rawValue)); }

bool SFix::TryParse(std::string_view text, SFix& result)
{
    constexpr int64_t kTenPowers[] = {1, 10, 100, 1000, 10000, 100000, 1000000};
    constexpr size_t kMaxDecimals = 6;

    result = 0;
    text = engine::Trimmed(text);
    engine::TextFields parts(text, '.');
    std::string_view whole, decimals, surplus;
    parts.Next(whole);
    parts.Next(decimals);
    if (text.empty() || parts.Next(surplus)) return false;

    decimals = decimals.substr(0, kMaxDecimals);
    int64_t units = 0;
    int64_t fraction = 0;
    if (!ReadInteger(whole, units) || !ReadInteger(decimals, fraction)) return false;
    const SFix rest = SFix(fraction) / kTenPowers[decimals.size()];
    // The sign comes from the text, because the whole part of "-0.5" is 0 and can't carry it.
    result = text[0] == '-' ? units - rest : units + rest;
    return true;
}

SFix SFix::Parse(std::string_view text)
{
    SFix result;
    TryParse(text, result);
    return result;
}

std::string SFix::ToString() const
{
    // The magnitude is unsigned because that of kMinValue, 2^63, doesn't fit into int64_t.
    const uint64_t size = rawValue < 0 ? 0 - static_cast<uint64_t>(rawValue) : static_cast<uint64_t>(rawValue);
    return fmt::format("{}{}.{:04}", rawValue < 0 ? "-" : "", size >> kFractionBits,
                       (size & (kOneRaw - 1)) * 10000 >> kFractionBits);
}

} // namespace drevan
