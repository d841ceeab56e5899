/*
 * Covers the traces that movement leaves on the screen: images behind a player, ghosts behind the
 * ball, and the line of a planned pass or press. The first two depend on time, so their tests move
 * an object, run frames and look at what remains at the older places. The line depends on the
 * calls of BallRoute::Put2D instead, and its test runs no frames at all.
 */
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "Folders.h"
#include "presentation/BallRoute.h"
#include "presentation/GhostEffect.h"
#include "presentation/MotionTrialEx.h"
#include "stage/Camera.h"
#include "stage/effects/Line.h"
#include "stage/Graphics.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::SceneObject, engine::Vector3;

namespace {

constexpr double kStep = 1 / 30.0;

engine::Asset<stage::Mesh> Ball()
{
    stage::MeshBuilder shapes;
    shapes.AddBall({}, 1);
    return shapes.Build();
}

// Each call makes a new material, so no two images share one and each can fade by itself.
std::vector<engine::Asset<stage::Material>> OneMaterial() { return {engine::Asset<stage::Material>::Make()}; }

TEST(MotionTrialEx, LeavesFadingImagesBehind)
{
    engine::Engine engine;
    SceneObject &model = engine.scene.Create("Player"), &effect = engine.scene.Create("Trail");
    model.AddComponent<stage::MeshRenderer>(Ball(), OneMaterial());
    // Four images without a mesh wait as inactive children of the effect, for the trail to fill
    // and show them.
    for (const char* name : {"1", "2", "3", "4"}) {
        SceneObject& image = engine.scene.Create(name, &effect);
        image.AddComponent<stage::MeshRenderer>(engine::Asset<stage::Mesh>(), OneMaterial());
        image.AddComponent<MotionTrailRenderer>();
        image.SetActive(false);
    }
    auto& trail = effect.AddComponent<MotionTrialEx>();
    trail.valueName = "fade";
    // Collects the x positions of the visible images. The player moves one unit per frame, so a
    // position also tells in which frame the image was left.
    const auto shown = [&] {
        std::vector<float> places;
        for (const auto& image : effect.Children())
            if (image->IsActive()) places.push_back(image->transform.Position().x);
        return places;
    };
    trail.SetTarget(&model);
    trail.StartTrail(TrailMode::Trail);
    for (int frame = 1; frame <= 30; ++frame) {
        model.transform.SetLocalPosition({static_cast<float>(frame), 0, 0});
        engine.Frame(kStep);
        EXPECT_LE(shown().size(), 4);
    }
    EXPECT_EQ(shown().size(), 3) << "one every three frames, each for nine";
    // An image lasts nine frames, so after frame 30 the oldest visible one was left at about x =
    // 21. Anything below 20 would have stayed too long.
    for (const float place : shown())
        EXPECT_GE(place, 20);
    // A stopped trail disappears at once, without another frame.
    trail.StopTrail(TrailMode::Trail);
    EXPECT_TRUE(shown().empty());

    trail.SetTarget(&model);
    trail.StartTrail(TrailMode::Shell);
    model.transform.SetLocalPosition({50, 0, 0});
    engine.Frame(kStep);
    // A shell is a single image that goes where the player is, instead of staying behind.
    EXPECT_EQ(shown(), std::vector<float>{50});
    trail.StopTrail(TrailMode::Shell);
    // The shell may take a while to vanish after the stop, but has to be gone within a second.
    for (int frame = 0; frame < 30; ++frame)
        engine.Frame(kStep);
    EXPECT_TRUE(shown().empty());
}

TEST(GhostEffect, LeavesAShortTrailBehindTheBall)
{
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    camera.flatHeight = 10;
    camera.background = {0, 0, 0};
    camera.Object().transform.SetLocalPosition({0, 0, -10});
    SceneObject& ball = engine.scene.Create("Ball");
    ball.AddComponent<stage::MeshRenderer>(Ball(), std::vector{engine::Asset<stage::Material>::Make("Flat")});
    auto& ghosts = ball.AddComponent<GhostEffect>();
    ghosts.AfterImageColor = {1, 0, 0};
    // Moves the ball, runs 0.07 s and returns the red of the middle pixel, which shows x = 0. A
    // ball of radius 1 at x = 5 doesn't cover it, so red there must come from a ghost.
    const auto redAtStart = [&](float ballAt) {
        ball.transform.SetLocalPosition({ballAt, 0, 0});
        engine.Frame(0.07);
        return engine.Get<stage::Graphics>().TakePicture(160, 90)->Pixel(80, 45)[0];
    };
    EXPECT_EQ(redAtStart(5), 0);
    ghosts.OpenAfterImage = true;
    // This call is made for its effect alone: the ball has to be at the start to leave a ghost
    // there.
    redAtStart(0);
    EXPECT_GT(redAtStart(5), 20);
    // Gives the ghost another 0.07 s to fade. By the end of the next call it must be gone.
    redAtStart(5);
    EXPECT_EQ(redAtStart(5), 0);
}

TEST(BallRoute, ShowsThePlannedPassOrPress)
{
    engine::Engine engine;
    SceneObject &stadium = engine.scene.Create("Stadium"), &from = engine.scene.Create("7"),
                &to = engine.scene.Create("9");
    to.transform.SetLocalPosition({30, 0, 0});
    // Players other than 7 and 9 have no body, and neither has kNobody.
    const auto bodyOf = [&](PlayerIndex player) { return player == 7 ? &from : player == 9 ? &to : nullptr; };
    BallRoute route(stadium);
    const SceneObject& line = *stadium.Find("BallRoute");
    const auto show = [&](PlayerAction plan, PlayerIndex partner) {
        route.Put2D({.userPlayer = 7, .plan = plan, .planPartner = partner}, bodyOf, 0.3f);
        return line.IsActive();
    };
    // The reference is taken once and read after each later call, so it always shows the current
    // points.
    const std::vector<Vector3>& points = line.GetComponent<stage::Line>()->points;

    // A pass without a partner has no end point, so no line appears.
    EXPECT_FALSE(show(PlayerAction::ShortPass, kNobody));
    EXPECT_TRUE(show(PlayerAction::HighPass, 9));
    ASSERT_EQ(points.size(), 50);
    // A curve with its control point at (12, 8). The first point lies a fiftieth of the way along.
    EXPECT_NEAR(points[0].x, 2 * 0.98f * 0.02f * 12 + 0.02f * 0.02f * 30, 0.001f);
    // Point 24 is 25 fiftieths of the way along, the middle of the curve: 2 * 0.5 * 0.5 * 8 = 4.
    EXPECT_NEAR(points[24].y, 4, 0.001f);
    EXPECT_EQ(points[49], to.transform.Position());
    EXPECT_TRUE(show(PlayerAction::None, 9)) << "no older line is in the way of a new one";
    // A press is a straight line, for which two points are enough.
    EXPECT_EQ(points.size(), 2);
    EXPECT_FALSE(show(PlayerAction::None, kNobody));

    // The line of a pass outlasts its plan by two calls and is gone at the third, whereas that of
    // a press disappeared at once.
    EXPECT_TRUE(show(PlayerAction::ShortPass, 9));
    EXPECT_TRUE(show(PlayerAction::None, kNobody)) << "while the ball is on its way";
    EXPECT_TRUE(show(PlayerAction::None, kNobody));
    EXPECT_FALSE(show(PlayerAction::None, kNobody));
}

} // namespace
