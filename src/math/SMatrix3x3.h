#pragma once

#include "math/SVector3.h"

namespace drevan {

/// A 3 x 3 matrix, stored row by row.
struct SMatrix3x3 {
    SFix m00, m01, m02;
    SFix m10, m11, m12;
    SFix m20, m21, m22;

    static const SMatrix3x3 Zero, Identity;

    /// Returns element 0 to 8, counted row by row. Any other index throws std::out_of_range.
    SFix operator[](int i) const;

    friend constexpr bool operator==(const SMatrix3x3&, const SMatrix3x3&) = default;
    friend SMatrix3x3 operator*(const SMatrix3x3& a, const SMatrix3x3& b);
    /// Multiplies the matrix by a column vector.
    friend constexpr SVector3 operator*(const SMatrix3x3& m, SVector3 v)
    {
        return {m.m00 * v.x + m.m01 * v.y + m.m02 * v.z, m.m10 * v.x + m.m11 * v.y + m.m12 * v.z,
                m.m20 * v.x + m.m21 * v.y + m.m22 * v.z};
    }
};

inline constexpr SMatrix3x3 SMatrix3x3::Zero{};
inline constexpr SMatrix3x3 SMatrix3x3::Identity{1, 0, 0, 0, 1, 0, 0, 0, 1};

} // namespace drevan
