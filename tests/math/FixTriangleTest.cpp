/*
 * Checks which segments cross a triangle and where, and how a plane keeps its offset up to date.
 */
#include "math/FixTriangle.h"
#include "math/FixPlane.h"
#include "math/FixSegment.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(FixTriangle, DetectsSegmentsThatPassThrough)
{
    // Half of a goal mouth that faces along x.
    FixTriangle triangle;
    triangle.SetVertex(0, {0, -40000, 0});
    triangle.SetVertex(1, {0, 40000, 0});
    triangle.SetVertex(2, {0, -40000, 20000});
    triangle.SetNormals({10000, 0, 0});

    // The sloping edge is at z = 10000 for y = 0 and at z = 5000 for y = 20000, so 15000 there is
    // outside. Corners and edges count as inside, but a segment that merely starts or ends on the
    // plane doesn't pass, nor does a parallel one.
    struct {
        IntVector3 start, end;
        bool passes;
    } const cases[] = {
        {{-10000, 0, 5000}, {10000, 0, 5000}, true},
        {{10000, 0, 5000}, {-10000, 0, 5000}, true},
        {{-10000, 20000, 15000}, {10000, 20000, 15000}, false},
        {{-10000, 0, -100}, {10000, 0, -100}, false},
        {{-10000, -40000, 0}, {10000, -40000, 0}, true}, // a corner
        {{-10000, 0, 10000}, {10000, 0, 10000}, true},   // an edge
        {{-10000, 0, 5000}, {0, 0, 5000}, false},
        {{0, 0, 5000}, {10000, 0, 5000}, false},
        {{-10000, 0, 5000}, {-10000, 100, 5000}, false},
    };
    for (const auto& c : cases) {
        IntVector3 hit;
        EXPECT_EQ(triangle.IntersectSegment(FixSegment(c.start, c.end), hit), c.passes)
            << c.start.ToString() << " to " << c.end.ToString();
        if (!c.passes) continue;
        EXPECT_EQ(hit, IntVector3(0, c.start.y, c.start.z));
    }
}

TEST(FixPlane, KnowsItsOffset)
{
    FixPlane plane({0, 0, 1}, {3, 4, 5});
    // The offset is minus the product of normal and point, -(1 * 5). Vector 1 is the point, and
    // replacing it gives 2.
    EXPECT_EQ(plane.GetOffset(), -5);
    plane.SetVector(1, {3, 4, -2});
    EXPECT_EQ(plane.GetOffset(), 2);
}
