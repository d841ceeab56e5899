/*
 * Assembles transforms from position, scale and rotation, and chains them. SetTRS clears the
 * matrix and then fills it through the two setters, which write separate elements and leave the
 * bottom row alone. The product computes all 16 elements and doesn't assume a particular bottom
 * row.
 */
#include "math/SMatrix4x4.h"

#include "math/SQuaternion.h"

namespace drevan {

void SMatrix4x4::SetTranslation(SVector3 t)
{
    m03 = t.x;
    m13 = t.y;
    m23 = t.z;
}

// Elements outside the block keep their values, because the new matrix is built in full from the
// old fields before it is assigned.
void SMatrix4x4::SetRotationBlock(const SMatrix3x3& r)
{
    *this = {r.m00, r.m01, r.m02, m03, r.m10, r.m11, r.m12, m13, r.m20, r.m21, r.m22, m23, m30, m31, m32, m33};
}

void SMatrix4x4::SetTRS(SVector3 position, SVector3 scale, const SQuaternion& rotation)
{
    // Both start as zero, which `stretch` needs, because ConstructMatrix writes just the diagonal.
    SMatrix3x3 turn, stretch;
    rotation.ToRotationMatrix(turn);
    scale.ConstructMatrix(stretch);
    *this = Zero;
    SetRotationBlock(turn * stretch);
    SetTranslation(position);
    // Without this 1, a product with this matrix on the right would lose the translation of the
    // left factor.
    m33 = 1;
}

SMatrix4x4 operator*(const SMatrix4x4& a, const SMatrix4x4& b)
{
    return {
        a.m00 * b.m00 + a.m01 * b.m10 + a.m02 * b.m20 + a.m03 * b.m30,
        a.m00 * b.m01 + a.m01 * b.m11 + a.m02 * b.m21 + a.m03 * b.m31,
        a.m00 * b.m02 + a.m01 * b.m12 + a.m02 * b.m22 + a.m03 * b.m32,
        a.m00 * b.m03 + a.m01 * b.m13 + a.m02 * b.m23 + a.m03 * b.m33,

        a.m10 * b.m00 + a.m11 * b.m10 + a.m12 * b.m20 + a.m13 * b.m30,
        a.m10 * b.m01 + a.m11 * b.m11 + a.m12 * b.m21 + a.m13 * b.m31,
        a.m10 * b.m02 + a.m11 * b.m12 + a.m12 * b.m22 + a.m13 * b.m32,
        a.m10 * b.m03 + a.m11 * b.m13 + a.m12 * b.m23 + a.m13 * b.m33,

        a.m20 * b.m00 + a.m21 * b.m10 + a.m22 * b.m20 + a.m23 * b.m30,
        a.m20 * b.m01 + a.m21 * b.m11 + a.m22 * b.m21 + a.m23 * b.m31,
        a.m20 * b.m02 + a.m21 * b.m12 + a.m22 * b.m22 + a.m23 * b.m32,
        a.m20 * b.m03 + a.m21 * b.m13 + a.m22 * b.m23 + a.m23 * b.m33,

        a.m30 * b.m00 + a.m31 * b.m10 + a.m32 * b.m20 + a.m33 * b.m30,
        a.m30 * b.m01 + a.m31 * b.m11 + a.m32 * b.m21 + a.m33 * b.m31,
        a.m30 * b.m02 + a.m31 * b.m12 + a.m32 * b.m22 + a.m33 * b.m32,
        a.m30 * b.m03 + a.m31 * b.m13 + a.m32 * b.m23 + a.m33 * b.m33,
    };
}

} // namespace drevan
