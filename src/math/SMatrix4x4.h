#pragma once

#include "math/SMatrix3x3.h"

namespace drevan {

/// The transform of a bone: rotation and scale in the upper left 3 x 3 block, translation in the last column. A child's
/// world transform is the parent's world transform times its own.
struct SMatrix4x4 {
    SFix m00, m01, m02, m03;
    SFix m10, m11, m12, m13;
    SFix m20, m21, m22, m23;
    SFix m30, m31, m32, m33;

    static const SMatrix4x4 Zero;

    void SetTranslation(SVector3 t);
    void SetRotationBlock(const SMatrix3x3& r);
    constexpr SMatrix3x3 RotationBlock() const { return {m00, m01, m02, m10, m11, m12, m20, m21, m22}; }
    /// Makes this a transform that first scales, then rotates, then translates.
    void SetTRS(SVector3 position, SVector3 scale, const SQuaternion& rotation);

    friend constexpr bool operator==(const SMatrix4x4&, const SMatrix4x4&) = default;
    friend SMatrix4x4 operator*(const SMatrix4x4& a, const SMatrix4x4& b);
};

inline constexpr SMatrix4x4 SMatrix4x4::Zero{};

} // namespace drevan
