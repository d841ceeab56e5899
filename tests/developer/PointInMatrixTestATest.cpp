/*
 * Checks a debug view that tells whether a point lies in the rectangle around the line from
 * PlayerA to PlayerB. Two calculations run side by side in each frame: InsideBySFix counts the
 * edge as inside, InsideByVector doesn't. The objects can be moved directly or through
 * SetPosition, which takes match coordinates.
 */
#include "developer/PointInMatrixTestA.h"
#include "engine/Engine.h"

#include <gtest/gtest.h>

using namespace drevan;

/// The rectangle reaches half a metre to both sides of the line.
TEST(PointInMatrixTestA, TestsAPointAgainstTheRectangleAroundALine)
{
    engine::Engine engine;
    auto& view = engine.scene.Create("view").AddComponent<PointInMatrixTestA>();
    view.Org = &engine.scene.Create("point");
    view.PlayerA = &engine.scene.Create("a");
    view.PlayerB = &engine.scene.Create("b");
    for (auto& corner : view.Corners)
        corner = &engine.scene.Create("corner");
    view.PlayerB->transform.SetPosition({40, 0, 0});

    // PlayerA stays at the origin, so the line covers x from 0 to 40. The last point lies exactly
    // on the short edge, where the two results differ.
    struct {
        engine::Vector3 point;
        bool inside, strictlyInside;
    } const cases[] = {{{20, 0, 0.25f}, true, true},
                       {{20, 0, 30}, false, false},
                       {{-1, 0, 0}, false, false},
                       {{40, 0, 0}, true, false}};
    for (const auto& c : cases) {
        view.Org->transform.SetPosition(c.point);
        engine.Frame(0.02f);
        EXPECT_EQ(view.InsideBySFix, c.inside) << c.point.x << " " << c.point.z;
        EXPECT_EQ(view.InsideByVector, c.strictlyInside) << c.point.x << " " << c.point.z;
        // Still four after several frames, so the lines of earlier frames don't pile up.
        EXPECT_EQ(engine.debugDrawing.lines.size(), 4u);
        EXPECT_EQ(engine.debugDrawing.labels[0].text, c.inside ? "True" : "False");
    }

    // The point comes first, then both ends of the line. 200000 along the match's y becomes 20
    // along z in the scene.
    PointInMatrixTestA::Instance()->SetPosition({0, 200000, 0}, {0, 0, 0}, {0, 400000, 0});
    engine.Frame(0.02f);
    EXPECT_TRUE(view.InsideBySFix);
    EXPECT_EQ(view.Org->transform.Position(), (engine::Vector3{0, 0, 20}));
}
