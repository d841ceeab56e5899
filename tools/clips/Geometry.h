#pragma once

#include "engine/Quaternion.h"
#include "engine/Vector3.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Geometry of the clips' own frame: people face -y, left is +x and up is +z. Angles are in degrees.
namespace drevan::clips {

using Vec = engine::Vector3;
using Quat = engine::Quaternion;

inline Vec Flat(Vec v) { return {v.x, v.y, 0}; }
inline Vec Mix(Vec a, Vec b, float t) { return a + (b - a) * t; }
inline float Mix(float a, float b, float t) { return a + (b - a) * t; }

/// Returns 0 before `from` and 1 after `to`, with a smooth step in between.
inline float Smooth(float at, float from, float to)
{
    if (to <= from) return at < from ? 0.0f : 1.0f;
    const float t = std::clamp((at - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

inline Quat TurnX(float degrees) { return Quat::FromAngleAxis(degrees, {1, 0, 0}); } // tips forward
inline Quat TurnY(float degrees) { return Quat::FromAngleAxis(degrees, {0, 1, 0}); } // tilts the head to the left
inline Quat TurnZ(float degrees) { return Quat::FromAngleAxis(degrees, {0, 0, 1}); } // turns to the left
inline Quat Mix(Quat a, Quat b, float t) { return engine::Slerp(a, b, t); }

} // namespace drevan::clips
