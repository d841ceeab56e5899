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

inline constexpr float kDegree = std::numbers::pi_v<float> / 180;

inline float Length(Vec v) { return std::sqrt(engine::Dot(v, v)); }
inline Vec Unit(Vec v) { return v * (1 / std::max(Length(v), 1e-6f)); }
inline Vec Flat(Vec v) { return {v.x, v.y, 0}; }
inline Vec Mix(Vec a, Vec b, float t) { return a + (b - a) * t; }
inline float Mix(float a, float b, float t) { return a + (b - a) * t; }

/// 0 before `from`, 1 after `to`, without a jerk in between.
inline float Smooth(float at, float from, float to)
{
    if (to <= from) return at < from ? 0.0f : 1.0f;
    const float t = std::clamp((at - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

inline Quat Turn(Vec axis, float degrees)
{
    const float half = degrees * kDegree / 2;
    const Vec v = axis * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}
inline Quat TurnX(float degrees) { return Turn({1, 0, 0}, degrees); } // forward
inline Quat TurnY(float degrees) { return Turn({0, 1, 0}, degrees); } // the head to the left
inline Quat TurnZ(float degrees) { return Turn({0, 0, 1}, degrees); } // to the left

inline Quat Mix(Quat a, Quat b, float t) { return engine::Slerp(a, b, t); }

/// The rotation that takes the axes to these three, which are square to each other.
inline Quat FromAxes(Vec x, Vec y, Vec z)
{
    const float trace = x.x + y.y + z.z;
    Quat q;
    if (trace > 0) {
        q = {y.z - z.y, z.x - x.z, x.y - y.x, 1 + trace};
    } else if (x.x > y.y && x.x > z.z) {
        q = {1 + x.x - y.y - z.z, y.x + x.y, z.x + x.z, y.z - z.y};
    } else if (y.y > z.z) {
        q = {y.x + x.y, 1 + y.y - x.x - z.z, z.y + y.z, z.x - x.z};
    } else {
        q = {z.x + x.z, z.y + y.z, 1 + z.z - x.x - y.y, x.y - y.x};
    }
    const float n = 1 / std::sqrt(engine::Dot(q, q));
    return {q.x * n, q.y * n, q.z * n, q.w * n};
}

} // namespace drevan::clips
