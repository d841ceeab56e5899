/*
 * Gives 3 x 3 fixed-point matrices access by index and a product in which b acts first on a column
 * vector.
 */
#include "math/SMatrix3x3.h"

#include <stdexcept>

namespace drevan {

SFix SMatrix3x3::operator[](int i) const
{
    // Pointers to members map the index to separate fields without treating those as an array.
    static constexpr SFix SMatrix3x3::*kElements[] = {&SMatrix3x3::m00, &SMatrix3x3::m01, &SMatrix3x3::m02,
                                                      &SMatrix3x3::m10, &SMatrix3x3::m11, &SMatrix3x3::m12,
                                                      &SMatrix3x3::m20, &SMatrix3x3::m21, &SMatrix3x3::m22};
    if (i < 0 || i > 8) throw std::out_of_range("SMatrix3: " + std::to_string(i));
    return this->*kElements[i];
}

SMatrix3x3 operator*(const SMatrix3x3& a, const SMatrix3x3& b)
{
    // Each product is rounded down before the sum, so regrouping a chain of factors can change the
    // last raw units.
    return {
        a.m00 * b.m00 + a.m01 * b.m10 + a.m02 * b.m20, a.m00 * b.m01 + a.m01 * b.m11 + a.m02 * b.m21,
        a.m00 * b.m02 + a.m01 * b.m12 + a.m02 * b.m22,

        a.m10 * b.m00 + a.m11 * b.m10 + a.m12 * b.m20, a.m10 * b.m01 + a.m11 * b.m11 + a.m12 * b.m21,
        a.m10 * b.m02 + a.m11 * b.m12 + a.m12 * b.m22,

        a.m20 * b.m00 + a.m21 * b.m10 + a.m22 * b.m20, a.m20 * b.m01 + a.m21 * b.m11 + a.m22 * b.m21,
        a.m20 * b.m02 + a.m21 * b.m12 + a.m22 * b.m22,
    };
}

} // namespace drevan
