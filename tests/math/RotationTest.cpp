/*
 * Compares two quaternion types and the matrices with known rotations. SQuaternion counts 65536 to
 * the unit and IntQuaternion 10000. Results have to match exactly, rounding included, except where
 * a tolerance is given. q and -q are the same rotation, so a negated result can be right. The two
 * Slerp methods take their arguments in opposite order.
 */
#include "math/IntQuaternion.h"
#include "math/Raw.h"
#include "math/SMatrix4x4.h"
#include "math/SQuaternion.h"
#include "math/SVector3.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace drevan;

namespace {

// Shows the raw values of all four components. ToString() would hide differences, as it leaves out
// w and keeps four decimals.
std::string Bits(const SQuaternion& q)
{
    return IntVector3(q.x.rawValue, q.y.rawValue, q.z.rawValue).ToString() + " " + std::to_string(q.w.rawValue);
}

} // namespace

TEST(SQuaternion, ReturnsTheExpectedRotations)
{
    const SQuaternion identity = SQuaternion::Identity;
    const SQuaternion aboutZ(0, 0, Raw(46341), Raw(46341)); // a quarter turn
    const SQuaternion nearlyOne(0, 0, 0, Raw(65537));
    struct Case {
        const char* what;
        SQuaternion result;
        SQuaternion expected;
    };
    // A quaternion that is too short gives the identity: 600 * 600 / 65536 is just 5 raw units.
    // Half way to a quarter turn the exact values would be 25080 and 60547, so the expected ones
    // include the error of the fixed point functions. A w above 1 has no arc cosine, and Power
    // returns the identity for it.
    const Case cases[] = {
        {"Normalize 0", SQuaternion().Normalized(), identity},
        {"Normalize next to 0", SQuaternion(0, Raw(600), 0, 0).Normalized(), identity},
        {"Normalize identity", identity.Normalized(), identity},
        {"Normalize next to 1", nearlyOne.Normalized(), {0, 0, 0, Raw(65535)}},
        {"Inverse of 0", SQuaternion().Inverse(), identity},
        {"Slerp to itself", identity.Slerp(SFix::kHalf, identity), identity},
        {"Slerp to its negative", identity.Slerp(SFix::kHalf, -identity), identity},
        {"Slerp half way", identity.Slerp(SFix::kHalf, aboutZ), {0, 0, Raw(25008), Raw(60376)}},
        {"Power of a w above 1", nearlyOne.Power(SFix::kHalf), identity},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Bits(c.result), Bits(c.expected)) << c.what;

    EXPECT_EQ(SQuaternion().Length(), 0);
    EXPECT_EQ(identity * SVector3(1, -2, 3), SVector3(1, -2, 3));
    EXPECT_EQ(SQuaternion(1, 2, 3, 4).ToString(), "1.0000 2.0000 3.0000");
}

TEST(SQuaternion, ConvertsToEulerAngles)
{
    EXPECT_EQ(SQuaternion::Identity.ToEuler(), SVector3::zero);

    // The pole begins one raw unit above 0.4999.
    EXPECT_LT(SQuaternion(0, Raw(32761), 0, 1).ToEuler().y, SFix::kPiOver2);
    // 0.4999 * 65536 is 32761.4, so 32761 is still below the limit. Past it y is exactly pi / 2.
    EXPECT_EQ(SQuaternion(0, Raw(32762), 0, 1).ToEuler().y, SFix::kPiOver2);

    const engine::Vector3 pole = SQuaternion(0, -SFix::kHalf, 0, 1).ToEulerFloat();
    EXPECT_EQ(pole.x, 0);
    EXPECT_EQ(pole.y, -1.5707964f);
    SQuaternion turned;
    turned.SetEuler(0, 0, SFix::kHalf);
    EXPECT_NEAR(turned.ToEulerFloat().z, 0.5f, 0.005f);
}

TEST(SMatrix, PosesBones)
{
    const SQuaternion halfTurn(0, 0, 1, 0);
    SMatrix4x4 m;
    m.SetTRS({0, 0, 0}, {1, 1, 1}, SQuaternion::Identity);
    EXPECT_EQ(m, (SMatrix4x4{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}));
    m.SetTRS({5, 6, 7}, {2, 3, 4}, halfTurn);
    // Scale and half turn give -2, -3, 4 on the diagonal, and the fourth column holds the
    // translation. So {1, 1, 1} goes to -2 + 5, -3 + 6, 4 + 7.
    EXPECT_EQ(m, (SMatrix4x4{-2, 0, 0, 5, 0, -3, 0, 6, 0, 0, 4, 7, 0, 0, 0, 1}));
    EXPECT_EQ(SVector3(1, 1, 1) * m, SVector3(3, 3, 11));
    EXPECT_EQ(SVector3(1, 1, 1) * (m * m), SVector3(1, 1, 1) * m * m);

    // Left of a 3 x 3 matrix a vector counts as a row, right of it as a column.
    const SMatrix3x3 turn{0, -1, 0, 1, 0, 0, 0, 0, 1};
    EXPECT_EQ(turn * SVector3::SV100, SVector3::SV010);
    EXPECT_EQ(SVector3::SV100 * turn, SVector3::SV0m10);
    EXPECT_EQ(SMatrix3x3::Identity * turn, turn);
    // The index runs row by row, so 3 is the first element of the second row.
    EXPECT_EQ(turn[3], 1);
    try {
        turn[-1];
        ADD_FAILURE();
    } catch (const std::out_of_range& error) {
        EXPECT_STREQ(error.what(), "SMatrix3: -1");
    }
}

TEST(IntQuaternion, ReturnsTheExpectedRotations)
{
    using Q = IntQuaternion;
    const Q unit(6000, 0, 8000, 0);
    struct Case {
        const char* what;
        Q result;
        Q expected;
    };
    // In the product, 2 * 7071 * 7071 / 10000 is 9999.8 and is cut off to 9999. Half of a quarter
    // turn is 3827, 9239 exactly. Slerp and ScaleAngle each miss that by a different amount, so
    // one can't replace the other without changing results.
    const Case cases[] = {
        {"Normalize 0", Q().Normalized(), Q::Identity},
        {"Normalize identity", Q::Identity.Normalized(), Q::Identity},
        {"Normalize next to 1", Q(0, 0, 0, 9998).Normalized(), {0, 0, 0, 9999}},
        {"Inverse of 0", Q().Inverse(), Q::Identity},
        {"Slerp to itself", unit.Slerp(unit, SFix::kHalf), unit},
        {"Slerp to its negative", unit.Slerp(-unit, SFix::kHalf), unit},
        {"Slerp half way", Q::Identity.Slerp({0, 0, 7071, 7071}, SFix::kHalf), {0, 0, 3826, 9238}},
        {"half the angle", Q(0, 0, 7071, 7071).ScaleAngle(SFix::kHalf), {0, 0, 3815, 9243}},
        {"product", Q(0, 0, 7071, 7071) * Q(0, 0, 7071, 7071), {0, 0, 9999, 0}},
        {"there and back", Q::FromEngineQuaternion(unit.ToEngineQuaternion()), -unit}, // the same rotation
    };
    for (const Case& c : cases)
        EXPECT_EQ(c.result.ToString(), c.expected.ToString()) << c.what;

    EXPECT_EQ(unit.AngleTo(unit), 0);
    // AngleTo doesn't take the shorter way: the negated quaternion is 2 pi away although it is the
    // same rotation.
    EXPECT_EQ(unit.AngleTo(-unit), 62832);
    EXPECT_EQ(Q(0, 0, 7071, 7071) * IntVector3(10000, 0, 500), IntVector3(2, 9999, 500));
    EXPECT_EQ(Q::Identity.ToString(), "0.0000 0.0000 0.0000 10000.0000");

    Q flipped = unit;
    // AlignedDot changes the object it is called on: it flips the sign to match the argument and
    // so returns 1 instead of -1.
    EXPECT_EQ(flipped.AlignedDot(-unit), 1);
    EXPECT_EQ(flipped, -unit);
}

TEST(IntQuaternion, ConvertsToEulerAngles)
{
    IntQuaternion turned;
    turned.SetEuler(0, 0, 1);
    const IntVector3 angles = turned.ToEulerL();
    EXPECT_EQ(angles.x, 0);
    EXPECT_EQ(angles.y, 0);
    EXPECT_NEAR(angles.z, 10000, 100);

    // 7072 * 7072 is just above half of 10000 * 10000, which puts this at the lower pole. -102943
    // is -pi / 2 in raw units.
    const SVector3 pole = IntQuaternion(0, -7072, 0, 7072).ToEuler();
    EXPECT_EQ(pole.x, 0);
    EXPECT_EQ(pole.y.rawValue, -102943);
}
