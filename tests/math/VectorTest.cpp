/*
 * Checks the two vector types: SVector3 with SFix components and IntVector3 with integers in which
 * 10000 stands for 1. Tables of results are compared as text, so that a failure prints readable
 * vectors, while measures and angles are compared directly. Many expected values depend on
 * truncation, so they also fix how the arithmetic rounds. Both types swap y and z when they
 * convert from the engine's vectors.
 */
#include "math/FixMath.h"
#include "math/IntVector3.h"
#include "math/Raw.h"
#include "math/SVector3.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace drevan;

TEST(SVector3, ReturnsTheExpectedVectors)
{
    const SVector3 v(3, 4, 0);
    // An SFix cannot hold 1/5 exactly. The expected vectors are built from this same rounded
    // value, so that they carry the same error as the normalised ones.
    const SFix fifth = SFix(1) / v.GetLength();
    const SVector3 small(SFix::kDotSix, SFix::kDotEight, 0);
    struct Case {
        const char* what;
        SVector3 result;
        SVector3 expected;
    };
    // A component divided by 0 becomes 0, not an error. EnforceMaximumDeviation moves zero towards
    // {8, 0, 0} until 2 are left, which gives 6. The vector {-1, 2, 0} lies about 27 degrees
    // outside the y end of the sector but 117 from the x end, so it becomes the y end.
    const Case cases[] = {
        {"from the engine", SVector3(engine::Vector3{1, 2, 3}), {1, 3, 2}},
        {"Cross", SVector3::SV100.Cross(SVector3::SV010), SVector3::SV001},
        {"quarter turn", SVector3::SV100.GetRotated2D(SFix::kPiOver2), SVector3::SV010},
        {"/ integer 0", v / 0, SVector3::zero},
        {"/ components", v / SVector3(2, 0, 5), {SFix::kOneAndHalf, 0, 0}},
        {"normalised", v.GetNormalized(), {3 * fifth, 4 * fifth, 0}},
        {"normalised 0", SVector3::zero.GetNormalized(), SVector3::zero},
        {"normalised 0 with fallback", SVector3::zero.GetNormalized(SVector3::SV010), SVector3::SV010},
        {"too short to normalise", SVector3(Raw(9), 0, 0).GetNormalized(SVector3::SV010), SVector3::SV010},
        {"shortened", v.GetNormalizedMax(2), {3 * fifth * 2, 4 * fifth * 2, 0}},
        {"short enough", small.GetNormalizedMax(2), small},
        {"pulled to the reference", SVector3::zero.EnforceMaximumDeviation({8, 0, 0}, 2), {6, 0, 0}},
        {"within the sector", SVector3(1, 1, 0).GetClamped2D({1, 0, 0}, {0, 1, 0}), {1, 1, 0}},
        {"nearer end of the sector", SVector3(-1, 2, 0).GetClamped2D({1, 0, 0}, {0, 1, 0}), {0, 1, 0}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(c.result.ToString(), c.expected.ToString()) << c.what;
}

TEST(SVector3, MeasuresAndCompares)
{
    EXPECT_EQ(SVector3(3, 4, 0).GetLength(), 5);
    // Three raw units are 3 / 65536, which still counts as no distance.
    EXPECT_EQ(SVector3(Raw(3), 0, 0).GetDistance(SVector3::zero), 0);
    EXPECT_EQ(SVector3(0, 3, 4).GetDistanceSquare(SVector3::zero), 25);
    EXPECT_EQ(SVector3::SV100.GetAngle2D(), 0);
    // Headings run from 0 up to 2 pi, so -y gives 411774 - 102943 = 308831 and not a negative
    // angle.
    EXPECT_EQ(SVector3::SV0m10.GetAngle2D().rawValue, 308831); // 3/2 pi
    EXPECT_EQ(SVector3::SV100.GetAngle2D(SVector3::SV010), -SFix::kPiOver2);
    // x is equal, so y decides, and the larger z on the left does not matter.
    EXPECT_TRUE(SVector3(1, 2, 3) < SVector3(1, 3, 0));

    // The constructor has stored {1, 3, 2}; RevertToVec3 swaps y and z back, while ToVec3 leaves
    // the order as it is.
    const SVector3 fromEngine(engine::Vector3{1, 2, 3});
    EXPECT_EQ(fromEngine.RevertToVec3(), (engine::Vector3{1, 2, 3}));
    EXPECT_EQ(fromEngine.ToVec3(), (engine::Vector3{1, 3, 2}));

    SVector3 offset(7, 7, 7);
    // The time is in milliseconds: 1 * 1.5 and -2 * 1.5. The old sevens are overwritten, not added
    // to.
    offset.Extrapolate({1, 0, -2}, 1500);
    EXPECT_EQ(offset.ToString(), "1.5000 0.0000 -3.0000");
}

TEST(IntVector3, ReturnsTheExpectedVectors)
{
    using V = IntVector3;
    struct Case {
        const char* what;
        V result;
        V expected;
    };
    // {1, 1, 0} has a length of 1.41, cut to 1, so each component becomes 10000. From metres, 0.1
    // is 6553 raw units, and 6553 * 10000 / 65536 is cut to 999. In the product of vectors, 3 *
    // 5000 / 10000 is cut to 1. RotatedXYL takes its angle in 1/10000 radian, so 15708 is a
    // quarter turn.
    const Case cases[] = {
        {"Normalized", V(30000, 40000, 0).Normalized(), {6000, 8000, 0}},
        {"short vectors normalise coarsely", V(1, 1, 0).Normalized(), {10000, 10000, 0}},
        {"NormalizedOr", V::Zero.NormalizedOr(V::AxisX), V::AxisX},
        {"short enough", V(30000, 40000, 0).ClampedLength(50000), {30000, 40000, 0}},
        {"shortened", V(60000, 80000, 0).ClampedLength(50000), {30000, 40000, 0}},
        {"longer", V(3000, 4000, 0).ExtendedBy(5000), {6000, 8000, 0}},
        {"pulled to the target", V::Zero.PullWithin({0, 500, 0}, 200), {0, 300, 0}},
        {"from the engine", V::FromEngineVector({1, 3, 2}), {10000, 20000, 30000}},
        {"from metres", V::FromSVector3({1, SFix::kDotOne, -2}), {10000, 999, -20000}},
        {"from parts", V::FromSFix3(SFix::kOneAndHalf, -SFix::kOneAndHalf, 0), {1, -1, 0}},
        {"* SFix truncates", V(3, -3, 0) * SFix::kHalf, {1, -1, 0}},
        {"/ SFix", V(3, -3, 0) / SFix::kHalf, {6, -6, 0}},
        {"/ 0", V::One / 0, V::Zero},
        {"* vector", V(20000, 3, 1) * V(5000, 5000, 0), {10000, 1, 0}},
        {"Cross", V::Cross(V::AxisX, V::AxisY), V::AxisZ},
        {"quarter turn", V(500, 0, 7).RotatedXYL(15708), {0, 500, 7}},
        {"quarter turn in radians", V(500, 0, 7).RotatedXY(SFix::kPiOver2), {0, 500, 7}},
        {"quarter turn in x and z", V(500, 7, 0).RotatedXZ(SFix::kPiOver2), {0, 7, -500}},
        {"within the sector", V(1, 1, 0).ClampDirectionBetween(V::AxisX, V::AxisY), {1, 1, 0}},
        {"nearer end of the sector", V(2, -1, 0).ClampDirectionBetween(V::AxisX, V::AxisY), V::AxisX},
    };
    for (const Case& c : cases)
        EXPECT_EQ(c.result.ToString(), c.expected.ToString()) << c.what;
}

TEST(IntVector3, Measures)
{
    using V = IntVector3;
    EXPECT_EQ(V(30000, 40000, 0).Length(), 50000);
    EXPECT_EQ(V::Distance({5, 5, 5}, {5, 5, 2}), 3);
    EXPECT_EQ(V::Dot({10000, 0, 0}, {5000, 7, 0}), 5000);
    // The product is divided by 10000, so 9 / 10000 is cut to 0.
    EXPECT_EQ(V::Dot({3, 0, 0}, {3, 0, 0}), 0);
    EXPECT_EQ(V::AxisY.HeadingL(), 15708);
    // This is 62832 - 15708, since headings do not go below 0.
    EXPECT_EQ(V::NegAxisY.HeadingL(), 47124);
    EXPECT_EQ(V::NegAxisY.Heading().rawValue, 411774 - 102943); // 2 pi - pi / 2
    // Turning from x to y counts as negative here, although the heading of y is positive.
    EXPECT_EQ(V::SignedAngleXYL(V::AxisX, V::AxisY), -15708);
    EXPECT_EQ(V::SignedAngleXY(V::AxisX, V::AxisY).rawValue, -102943);
    EXPECT_EQ(V(10000, 20000, 30000).ToEngineVector(), (engine::Vector3{1, 3, 2}));
    EXPECT_EQ(V(1, 2, 3).GetAxis(2), 3);
    try {
        V::One.GetAxis(3);
        // Reached only if GetAxis returns instead of throwing.
        ADD_FAILURE();
    } catch (const std::out_of_range& error) {
        EXPECT_STREQ(error.what(), "3");
    }
}
