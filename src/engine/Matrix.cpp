/*
 * Inverts a matrix through the cross products of its axes, divided by the volume that they span.
 */
#include "engine/Matrix.h"

namespace drevan::engine {

Matrix Matrix::Inverse() const
{
    const float volume = Dot(x, Cross(y, z));
    if (volume == 0) return {{}, {}, {}, {}};
    const Vector3 rows[] = {Cross(y, z) * (1 / volume), Cross(z, x) * (1 / volume), Cross(x, y) * (1 / volume)};
    Matrix inverse{
        {rows[0].x, rows[1].x, rows[2].x}, {rows[0].y, rows[1].y, rows[2].y}, {rows[0].z, rows[1].z, rows[2].z}, {}};
    // With a scale of 2 and origin (4, 0, 0), the inverse halves, and its origin is (-2, 0, 0).
    inverse.origin = inverse.Direction(origin) * -1;
    return inverse;
}

} // namespace drevan::engine
