#include "math/SFix.h"
#include "script/Class.h"

namespace drevan {

void RegisterSFix(script::State& state)
{
    script::Class<SFix>(state, "SFix")
        .Constructor<>()
        .Constructor<float>()
        .Field("rawValue", &SFix::rawValue)
        .Function("GetRaw", [](SFix x) { return x.rawValue; })
        .Function("ToString", &SFix::ToString)
        .Static("FromRaw", [](int64_t raw) { return SFix::FromRaw(raw); })
        .Static("FromRatio", &SFix::FromRatio)
        .Static("FromInt", &SFix::FromInt)
        .Static("FromLong", &SFix::FromLong)
        .Static("FromFloat", &SFix::FromFloat)
        .Static("ToFloat", &SFix::ToFloat)
        .Static("ToInt", &SFix::ToInt)
        .Static("ToLong", &SFix::ToLong)
        .Static("Parse", &SFix::Parse)
        .Static("TryParse",
                [](const std::string& text) {
                    SFix result;
                    const bool isNumber = SFix::TryParse(text, result);
                    return std::tuple(isNumber, result);
                })
        .Static("__add", [](SFix a, SFix b) { return a + b; })
        .Static("__sub", [](SFix a, SFix b) { return a - b; })
        .Static("__mul", [](SFix a, SFix b) { return a * b; })
        .Static("__div", [](SFix a, SFix b) { return a / b; })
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
        .Static("Atan", &SFix::Atan)
        .Static("Atan2", &SFix::Atan2)
        .Static("Acos", &SFix::Acos)
        .Static("Asin", &SFix::Asin)
        .Constant("kZero", SFix::kZero)
        .Constant("kOne", SFix::kOne)
        .Constant("kTwo", SFix::kTwo)
        .Constant("kHalf", SFix::kHalf)
        .Constant("kPi", SFix::kPi)
        .Constant("kPiOver2", SFix::kPiOver2)
        .Constant("kPiTimes2", SFix::kPiTimes2);
}

} // namespace drevan
