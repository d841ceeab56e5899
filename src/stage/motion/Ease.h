#pragma once

#include "engine/Colour.h"
#include "engine/Quaternion.h"
#include "engine/Vector2.h"

#include <array>
#include <string_view>

namespace drevan::stage {

/// How a change spreads over its time. Scripts know these by their numbers.
enum class Ease { OutQuad, Linear, InQuad, InOutQuad, InOutSine, InBack, OutBack };
constexpr auto NamesOf(Ease)
{
    return std::array<std::string_view, 7>{"OutQuad",   "Linear", "InQuad", "InOutQuad",
                                           "InOutSine", "InBack", "OutBack"};
}
/// Linear for a number that there isn't.
Ease ToEase(int number);

/// How much has changed at that part of the time, both from 0 to 1.
float Eased(Ease ease, float time);

// Between a (0) and b (1); other values of t go on beyond them.
constexpr float Mix(float a, float b, float t) { return a + (b - a) * t; }
constexpr engine::Vector2 Mix(engine::Vector2 a, engine::Vector2 b, float t) { return a + (b - a) * t; }
constexpr engine::Vector3 Mix(engine::Vector3 a, engine::Vector3 b, float t) { return a + (b - a) * t; }
inline engine::Quaternion Mix(engine::Quaternion a, engine::Quaternion b, float t) { return Slerp(a, b, t); }
constexpr engine::Colour Mix(engine::Colour a, engine::Colour b, float t)
{
    return {Mix(a.red, b.red, t), Mix(a.green, b.green, t), Mix(a.blue, b.blue, t), Mix(a.alpha, b.alpha, t)};
}

} // namespace drevan::stage
