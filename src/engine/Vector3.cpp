/*
 * Computes lengths, unit vectors and angles from the dot and cross products.
 */
#include "engine/Vector3.h"

#include <cmath>

namespace drevan::engine {

float Vector3::Length() const { return std::sqrt(Dot(*this, *this)); }

Vector3 Vector3::Normalized() const
{
    const float length = Length();
    return length > 0 ? *this * (1 / length) : Vector3{};
}

// atan2 needs no unit vectors and stays accurate near 0 and 180 degrees.
float AngleBetween(Vector3 a, Vector3 b) { return std::atan2(Cross(a, b).Length(), Dot(a, b)) * kDegrees; }

} // namespace drevan::engine
