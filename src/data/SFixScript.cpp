/*
 * Makes the fixed-point type SFix available to scripts, so that they can run the same arithmetic
 * as the C++ code. The registration binds constructors, conversions, mathematical functions and
 * constants to names that scripts use. Operators are entered under Lua's metamethod names, such as
 * __add for a + b and __unm for -a. Multiplication and division have two entries each: one takes
 * an SFix as it is, the other takes a script number and passes it through WithNumber first.
 * Functions that return extra results through references are wrapped so that scripts receive a
 * tuple.
 */
#include "math/SFix.h"
#include "script/Class.h"

namespace drevan {

namespace {

/// Applies a formula to a script's number. A whole number is passed as an integer, which works on the whole range.
SFix WithNumber(float number, const auto& formula)
{
    // The round trip through an integer shows whether the number is whole. 3.0 becomes 3, compares
    // equal, and the formula receives the int64_t 3; 2.5 can't equal any integer, so the formula
    // receives SFix(2.5). The formula is therefore compiled for both types and has to accept
    // either, and its two results need a common type.
    const int64_t whole = LongFromFloat(number);
    return static_cast<float>(whole) == number ? formula(whole) : formula(SFix(number));
}

} // namespace

void RegisterSFix(script::State& state)
{
    // The strings are what scripts call, so renaming one breaks those scripts, while the C++
    // member behind it can be renamed freely. Entries given as Function are registered for an
    // object, and those given as Static take all their operands as arguments.
    script::Class<SFix>(state, "SFix")
        .Constructor<>()
        .Constructor<float>()
        .Field("rawValue", &SFix::rawValue)
        .Function("GetRaw", [](SFix x) { return x.rawValue; })
        .Function("ToString", &SFix::ToString)
        .Static("FromRaw", [](int64_t raw) { return SFix::FromRaw(raw); })
        .Static("FromRatio", &SFix::FromRatio)
        .Static("FromInt", &SFix::FromInt)
        .Static("FromUInt", &SFix::FromUInt)
        .Static("FromLong", &SFix::FromLong)
        .Static("FromULong", &SFix::FromULong)
        .Static("FromFloat", &SFix::FromFloat)
        .Static("ToFloat", &SFix::ToFloat)
        .Static("ToInt", &SFix::ToInt)
        .Static("ToUInt", &SFix::ToUInt)
        .Static("ToLong", &SFix::ToLong)
        .Static("ToULong", &SFix::ToULong)
        .Static("Parse", &SFix::Parse)
        .Static("TryParse",
                [](const std::string& text) {
                    // Scripts have no reference parameters to fill, so the success flag and the
                    // number come back together, the flag first. A script has to check the flag
                    // before it uses the number.
                    SFix result;
                    const bool isNumber = SFix::TryParse(text, result);
                    return std::tuple(isNumber, result);
                })
        .Static("__add", [](SFix a, SFix b) { return a + b; })
        .Static("__sub", [](SFix a, SFix b) { return a - b; })
        .Static("__mul", [](SFix a, SFix b) { return a * b; })
        .Static("__mul", [](SFix a, float n) { return WithNumber(n, [a](auto b) { return a * b; }); })
        .Static("__div", [](SFix a, SFix b) { return a / b; })
        .Static("__div", [](SFix a, float n) { return WithNumber(n, [a](auto b) { return a / b; }); })
        .Static("__mod", [](SFix a, SFix b) { return a % b; })
        .Static("__unm", [](SFix a) { return -a; })
        .Static("__lt", [](SFix a, SFix b) { return a < b; })
        .Static("__le", [](SFix a, SFix b) { return a <= b; })
        .Static("Abs", &SFix::Abs)
        .Static("Clamp", &SFix::Clamp)
        .Static("Min", &SFix::Min)
        .Static("Max", &SFix::Max)
        .Static("Sign", &SFix::Sign)
        .Static("Floor", &SFix::Floor)
        .Static("FloorToInt", &SFix::FloorToInt)
        .Static("Round", &SFix::Round)
        .Static("Lerp", &SFix::Lerp)
        .Static("Sqrt", &SFix::Sqrt)
        .Static("Log2", &SFix::Log2)
        .Static("Pow2", &SFix::Pow2)
        .Static("Pow", &SFix::Pow)
        .Static("Sin", &SFix::Sin)
        .Static("Cos", &SFix::Cos)
        .Static("ClampSinValue",
                [](SFix angle) {
                    bool mirrored = false, secondHalf = false;
                    // The call fills both flags through references. The tuple keeps the order of
                    // the C++ parameters: reduced angle, mirrored, secondHalf.
                    const SFix reduced = SFix::ClampSinValue(angle, mirrored, secondHalf);
                    return std::tuple(reduced, mirrored, secondHalf);
                })
        .Static("Atan", &SFix::Atan)
        .Static("Atan2", &SFix::Atan2)
        .Static("Acos", &SFix::Acos)
        .Static("Asin", &SFix::Asin)
        .Constant("kOne", SFix::kOne)
        .Constant("kOneAndHalf", SFix::kOneAndHalf)
        .Constant("kTwo", SFix::kTwo)
        .Constant("kMaxValue", SFix::kMaxValue)
        .Constant("kMinValue", SFix::kMinValue)
        .Constant("kZero", SFix::kZero)
        .Constant("kHalf", SFix::kHalf)
        .Constant("kOneFourth", SFix::kOneFourth)
        .Constant("kDotOne", SFix::kDotOne)
        .Constant("kDotTwo", SFix::kDotTwo)
        .Constant("kDotThree", SFix::kDotThree)
        .Constant("kDotFour", SFix::kDotFour)
        .Constant("kDotFive", SFix::kDotFive)
        .Constant("kDotSix", SFix::kDotSix)
        .Constant("kDotSeven", SFix::kDotSeven)
        .Constant("kDotEight", SFix::kDotEight)
        .Constant("kDotNine", SFix::kDotNine)
        .Constant("kEpsilon", SFix::kEpsilon)
        .Constant("kDot01", SFix::kDot01)
        .Constant("kPi", SFix::kPi)
        .Constant("kPiOver2", SFix::kPiOver2)
        .Constant("kPiTimes2", SFix::kPiTimes2)
        .Constant("kLn2", SFix::kLn2)
        .Constant("kLog2Max", SFix::kLog2Max)
        .Constant("kLog2Min", SFix::kLog2Min)
        .Constant("kLutInterval", SFix::kLutInterval)
        .Constant("kAtanFactor", SFix::kAtanFactor)
        .Constant("kFractionBits", SFix::kFractionBits)
        .Constant("kOneRaw", SFix::kOneRaw)
        .Constant("kMaxValueRaw", SFix::kMaxValueRaw)
        .Constant("kMinValueRaw", SFix::kMinValueRaw)
        .Constant("kLn2Raw", SFix::kLn2Raw)
        .Constant("kPiRaw", SFix::kPiRaw)
        .Constant("kPiOver2Raw", SFix::kPiOver2Raw)
        .Constant("kPiTimes2Raw", SFix::kPiTimes2Raw)
        .Constant("kLog2MaxRaw", SFix::kLog2MaxRaw)
        .Constant("kLog2MinRaw", SFix::kLog2MinRaw)
        .Constant("kAtanFactorRaw", SFix::kAtanFactorRaw);
}

} // namespace drevan
