/*
 * Checks the measures, overlap tests, rotation and debug lines of an integer box that Box() sets
 * up from two corners.
 */
#include "math/IntBox.h"
#include "engine/DebugDrawing.h"
#include "math/SQuaternion.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {
IntBox Box(IntVector3 min, IntVector3 max)
{
    IntBox box;
    box.SetMin(min);
    box.SetMax(max);
    return box;
}
} // namespace

TEST(IntBox, FindsCentreRadiusAndClosestPoint)
{
    // -3 / 2 is cut towards zero, to -1.
    EXPECT_EQ(Box({-3, -3, -3}, {0, 0, 0}).Center(), IntVector3(-1, -1, -1));
    IntBox box = Box({0, 0, 0}, {3, 4, 0});
    EXPECT_EQ(box.Radius(), 2);
    // The radius is half the diagonal, 5 / 2 = 2 before and 50 / 2 = 25 after this call.
    box.SetMax({30, 40, 0});
    EXPECT_EQ(box.Radius(), 25);
    EXPECT_EQ(Box({0, 0, 0}, {10, 10, 10}).ClosestPoint({-5, 5, 50}), IntVector3(0, 5, 10));
}

TEST(IntBox, IntersectsBoxesAndSpheres)
{
    const IntBox box = Box({0, 0, 0}, {10, 10, 10});
    IntBox inverted = Box({0, 0, 0}, {4, 4, 4});
    // This moves the faces past each other: min becomes 0 + 5 and max 4 - 5.
    inverted.Inflate(-5);
    EXPECT_EQ(inverted.Min(), IntVector3(5, 5, 5));
    EXPECT_EQ(inverted.Max(), IntVector3(-1, -1, -1));
    IntBox empty;
    empty.SetEmpty();

    EXPECT_TRUE(box.Intersects(Box({9, 0, 0}, {20, 10, 10})));
    // Boxes that share only a face don't intersect, whereas a sphere that just touches does: {13,
    // 14, 5} is 5 away from {10, 10, 5}.
    EXPECT_FALSE(box.Intersects(Box({10, 0, 0}, {20, 10, 10})));
    EXPECT_FALSE(box.Intersects(box + IntVector3(0, 0, -10)));
    EXPECT_FALSE(box.Intersects(inverted));
    EXPECT_FALSE(box.Intersects(empty));

    EXPECT_TRUE(box.IntersectsSphere({10, 5, 5}, 0));
    EXPECT_TRUE(box.IntersectsSphere({13, 14, 5}, 5));
    EXPECT_FALSE(box.IntersectsSphere({13, 14, 5}, 4));
}

TEST(IntBox, EnclosesItsRotation)
{
    SQuaternion quarter;
    quarter.SetAngleAxis(SFix::kPiOver2, SVector3::SV001);
    const IntBox turned = Box({0, 0, 0}, {10000, 20000, 30000}) * quarter;
    // A quarter turn takes x, y to -y, x, so y = 20000 becomes x = -20000. The 50 leaves room for
    // rounding.
    EXPECT_LE((turned.Min() - IntVector3(-20000, 0, 0)).Length(), 50);
    EXPECT_LE((turned.Max() - IntVector3(0, 10000, 30000)).Length(), 50);
}

TEST(IntBox, DrawsItsEdges)
{
    engine::DebugDrawing drawing;
    Box({0, 0, 0}, {10000, 20000, 30000}).DrawDebug(drawing, {1, 0, 0});
    ASSERT_EQ(drawing.lines.size(), 12u);
    float length = 0;
    for (const auto& line : drawing.lines) {
        const engine::Vector3 edge = line.to - line.from;
        // An edge runs along one axis, so this sum is its length, provided it is drawn from the
        // lower to the higher end. DrawDebug turns 10000 into 1.
        length += edge.x + edge.y + edge.z;
    }
    EXPECT_EQ(length, 4 * (1 + 2 + 3));
}
