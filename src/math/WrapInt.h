#pragma once

#include <cstdint>
#include <type_traits>

namespace drevan {

template <class T>
concept Integer = std::is_integral_v<T> && !std::is_same_v<T, bool>;

/// A 64-bit integer for the simulation's formulas. In every build, overflow wraps and division by 0 gives 0.
/// `(WrapInt(x) * cos - WrapInt(y) * sin) / 10000` reads like plain arithmetic but has no undefined behaviour.
struct WrapInt {
    int64_t value = 0;

    constexpr WrapInt() = default;
    constexpr WrapInt(Integer auto n) : value(static_cast<int64_t>(n)) {}
    constexpr explicit operator int64_t() const { return value; }

    friend constexpr WrapInt operator+(WrapInt a, WrapInt b) { return a.Bits() + b.Bits(); }
    friend constexpr WrapInt operator-(WrapInt a, WrapInt b) { return a.Bits() - b.Bits(); }
    friend constexpr WrapInt operator*(WrapInt a, WrapInt b) { return a.Bits() * b.Bits(); }
    friend constexpr WrapInt operator-(WrapInt a) { return 0 - a.Bits(); }
    friend constexpr WrapInt operator<<(WrapInt a, int bits) { return a.Bits() << bits; }
    friend constexpr WrapInt operator>>(WrapInt a, int bits) { return a.value >> bits; }

    /// Truncates towards zero.
    friend constexpr WrapInt operator/(WrapInt a, WrapInt b)
    {
        if (b.value == 0) return 0;
        if (b.value == -1) return -a; // the processor traps on INT64_MIN / -1
        return a.value / b.value;
    }
    /// The result has the sign of a. Modulo 0 gives a.
    friend constexpr WrapInt operator%(WrapInt a, WrapInt b)
    {
        if (b.value == 0) return a;
        if (b.value == -1) return 0;
        return a.value % b.value;
    }

private:
    constexpr uint64_t Bits() const { return static_cast<uint64_t>(value); }
};

/// Truncates towards zero and saturates; NaN gives 0.
constexpr int64_t LongFromFloat(float f)
{
    constexpr float kLimit = 9223372036854775808.0f;
    if (f != f) return 0;
    if (f >= kLimit) return INT64_MAX;
    if (f < -kLimit) return INT64_MIN;
    return static_cast<int64_t>(f);
}

} // namespace drevan
