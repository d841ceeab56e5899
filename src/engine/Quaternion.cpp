#include "engine/Quaternion.h"

#include <cmath>

namespace drevan::engine {

Quaternion Quaternion::FromEuler(Vector3 degrees)
{
    constexpr float kHalfRadians = 3.14159265358979f / 360.0f;
    const Vector3 half = degrees * kHalfRadians;
    const Quaternion x{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quaternion y{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quaternion z{0, 0, std::sin(half.z), std::cos(half.z)};
    return z * y * x;
}

} // namespace drevan::engine
