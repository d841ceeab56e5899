/*
 * Checks the projection onto a segment's line, the side test and the crossing of two lines. A
 * place on a line comes back as t, which runs from 0 at the start to 1 at the end and may lie
 * outside that range.
 */
#include "math/FixSegment.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {
const FixSegment kAlongX({0, 0, 0}, {10000, 0, 0});
const FixSegment kPoint({7, 7, 7}, {7, 7, 7});
} // namespace

TEST(FixSegment, ProjectsPointsOntoItsLine)
{
    // For {5, 0, 0}, t is 5 * 65536 / 10000, cut off to 32. That leads back to x = 4, hence the
    // distance of 1. Height doesn't enter into t, so the vertical segment and the point, which
    // have no length on the ground, get 0.
    struct {
        FixSegment segment;
        IntVector3 p;
        int64_t t; // raw
        int64_t distance;
    } const cases[] = {
        {kAlongX, {10000, 0, 0}, 65536, 0},
        {kAlongX, {5, 0, 0}, 32, 1},
        {kAlongX, {-10000, 30000, 0}, -65536, 30000},
        {kAlongX, {0, 5000, 3000}, 0, 5830}, // the height counts
        {FixSegment({0, 0, 0}, {0, 0, 10000}), {3, 4, 10000}, 0, 10000},
        {kPoint, {7, 10, 4}, 0, 5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.p.ToString());
        SFix t;
        EXPECT_EQ(c.segment.ClosestPoint(c.p, t), c.distance);
        EXPECT_EQ(t.rawValue, c.t);
    }
}

TEST(FixSegment, KnowsItsLeftSide)
{
    EXPECT_TRUE(kAlongX.IsOnLeft({0, 1, 0}));
    EXPECT_FALSE(kAlongX.IsOnLeft({0, -1, 0}));
    EXPECT_FALSE(kAlongX.IsOnLeft({5000, 0, 0}));
}

TEST(FixSegment, IntersectsLinesOnTheGround)
{
    const FixSegment rising({0, 0, 0}, {20000, 0, 1000});
    SFix t = 7;
    EXPECT_EQ(rising.IntersectLines(FixSegment({10000, -10000, 0}, {10000, 10000, 0}), t), IntVector3(10000, 0, 500));
    EXPECT_EQ(t, SFix::kHalf);
    EXPECT_EQ(rising.IntersectLines(FixSegment({30000, 5000, 0}, {30000, 10000, 0}), t), IntVector3(30000, 0, 1500));
    // Parallel lines return the zero vector and leave t alone. The 7 shows this, as the zero
    // vector could also be a real crossing.
    t = 7;
    EXPECT_EQ(rising.IntersectLines(FixSegment({5, 10000, 0}, {20005, 10000, 0}), t), IntVector3(0, 0, 0));
    EXPECT_EQ(t, 7);
}
