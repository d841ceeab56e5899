#pragma once

#include "engine/Colour.h"
#include "engine/Quaternion.h"
#include "engine/Vector2.h"

#include <array>
#include <string_view>

namespace drevan::stage {

/// The course of a change over time. Scripts use the numbers of these values.
enum class Ease { OutQuad, Linear, InQuad, InOutQuad, InOutSine, InBack, OutBack };
constexpr auto NamesOf(Ease)
{
    return std::array<std::string_view, 7>{"OutQuad",   "Linear", "InQuad", "InOutQuad",
                                           "InOutSine", "InBack", "OutBack"};
}
/// Returns the value with the given number, or Linear if there is none.
Ease ToEase(int number);

/// Returns how much has changed after a share of the time. Both run from 0 to 1, but InBack and OutBack go a little
/// beyond.
float Eased(Ease ease, float time);

// Mix interpolates between a (t = 0) and b (t = 1); other values of t extrapolate.
constexpr float Mix(float a, float b, float t) { return a + (b - a) * t; }
constexpr engine::Vector2 Mix(engine::Vector2 a, engine::Vector2 b, float t) { return a + (b - a) * t; }
constexpr engine::Vector3 Mix(engine::Vector3 a, engine::Vector3 b, float t) { return a + (b - a) * t; }
inline engine::Quaternion Mix(engine::Quaternion a, engine::Quaternion b, float t) { return Slerp(a, b, t); }
constexpr engine::Colour Mix(engine::Colour a, engine::Colour b, float t)
{
    return {Mix(a.red, b.red, t), Mix(a.green, b.green, t), Mix(a.blue, b.blue, t), Mix(a.alpha, b.alpha, t)};
}

} // namespace drevan::stage
