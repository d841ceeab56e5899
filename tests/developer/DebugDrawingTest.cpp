/*
 * Checks the geometry of the debug drawings: circles around a place, the outline of an area in
 * front of a player, and a curve. Match positions are in ten-thousandths of a metre, and their y
 * becomes z in the scene. The drawn points are read back from the Line components, so no picture
 * is needed.
 */
#include "developer/DebugTools.h"
#include "developer/DrawArea.h"
#include "developer/GuiDraw.h"
#include "match/PosedMatch.h"
#include "stage/effects/Line.h"

using namespace drevan;

using DebugDrawingTest = PosedMatch;

TEST_F(DebugDrawingTest, RingsAPlaceOfTheMatch)
{
    auto& tools = engine.scene.Create("Tools").AddComponent<DebugTools>();
    const auto circle = [&](const char* name) { return tools.Object().Find(name); };
    tools.DrawBlueCircle({}, 10000);
    tools.DrawRedCircle({100000, 200000, 0}, 20000);
    const auto& points = circle("red circle")->GetComponent<stage::Line>()->points;
    // 101 points make 100 steps of 3.6 degrees, and the last point closes the ring on the first.
    ASSERT_EQ(points.size(), 101);
    EXPECT_LT((points[24] - engine::Vector3{10, 0, 22}).Length(), 0.001f); // a quarter of the way round
    EXPECT_LT((points.front() - points.back()).Length(), 0.001f);
    EXPECT_TRUE(circle("blue circle")->IsActive());
    tools.ExclusiveDrawRedCircle({}, 10000);
    EXPECT_FALSE(circle("blue circle")->IsActive());
}

TEST_F(DebugDrawingTest, OutlinesAnAreaAsTheSideAttacks)
{
    engine::SceneObject& object = engine.scene.Create("Areas");
    // DrawArea finds its children by name: it needs a line to draw with and a parent named Area
    // for the sides.
    engine.scene.Create("line", &object).AddComponent<stage::Line>();
    engine.scene.Create("Area", &object);
    auto& areas = object.AddComponent<DrawArea>();
    // 10 to 30 m ahead, as fractions of a metre are dropped, and 5 to 20 m to both sides
    const int64_t area[] = {100000, 50000, 309999, 200000};
    const auto bounds = [&] {
        // The limits start the wrong way round, so the first point replaces them. If no line is
        // enabled they stay at 99, which is how the last check recognises a hidden area.
        std::pair<engine::Vector3, engine::Vector3> limits{{99, 0, 99}, {-99, 0, -99}};
        for (const auto& side : object.Find("Area")->Children()) {
            if (!side->GetComponent<stage::Line>()->IsEnabled()) continue;
            for (const engine::Vector3 p : side->GetComponent<stage::Line>()->points)
                limits = {{std::min(limits.first.x, p.x), 0, std::min(limits.first.z, p.z)},
                          {std::max(limits.second.x, p.x), 0, std::max(limits.second.z, p.z)}};
        }
        return limits;
    };
    // One player from each team, so both directions of attack are covered. Attacking the other way
    // turns 10 to 30 m into -30 to -10 m; the width is the same on both sides.
    for (const PlayerIndex index : {3, 14}) {
        const MatchPlayer& player = Player(index);
        areas.AddLine(area, &player);
        const bool attacksAhead = player.GetTeam().AttackSide() > 0;
        const auto [least, most] = bounds();
        EXPECT_EQ(least, (engine::Vector3{attacksAhead ? 10.0f : -30.0f, 0, -20}));
        EXPECT_EQ(most, (engine::Vector3{attacksAhead ? 30.0f : -10.0f, 0, 20}));
    }
    areas.Hide();
    EXPECT_EQ(bounds().first.x, 99);
}

TEST_F(DebugDrawingTest, CurvesFromEndToEnd)
{
    using engine::Vector2;
    // The end is the third argument, and the control points are the second and fourth. Halfway, x
    // is (0 + 3 x 0 + 3 x 8 + 8) / 8 = 4 and y is (0 + 3 x 8 + 3 x 8 + 0) / 8 = 6.
    const auto at = [](float t) { return GuiDraw::CubicBezierPoint({0, 0}, {0, 8}, {8, 0}, {8, 8}, t); };
    EXPECT_EQ(at(0), (Vector2{0, 0}));
    EXPECT_EQ(at(0.5f), (Vector2{4, 6}));
    EXPECT_EQ(at(1), (Vector2{8, 0}));
}
