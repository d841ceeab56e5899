#include "developer/ViewerCameras.h"

#include "stage/TestStage.h"

#include <gtest/gtest.h>

using namespace drevan;

/// A scene with a camera and a target that it can follow.
struct ViewerCamerasTest : testing::Test, stage::TestStage {
    void Frames(int count)
    {
        while (--count >= 0)
            engine.Frame(1 / 30.0);
    }
    engine::SceneObject& target = engine.scene.Create("Target");
};

TEST_F(ViewerCamerasTest, CirclesItsPointAndComesNearerWithTheWheel)
{
    auto& view = camera.Object().AddComponent<MainCamera>();
    for (int i = 0; i < 41; ++i) {
        engine.input.wheel = -1; // half a metre farther away
        Frames(1);
    }
    const auto away = [&] { return (camera.Object().transform.Position() - engine::Vector3{0, 1, 0}).Length(); };
    EXPECT_NEAR(away(), 40.5f, 0.01f); // 20 m at the start
    EXPECT_GT(camera.Object().transform.Position().y, 1);

    engine.input.mouse = {100, 100};
    Frames(1);
    engine.input.Press("Mouse right");
    Frames(1);
    const float pitch = view.pitch;
    engine.input.mouse = {100, 10000};
    Frames(1);
    EXPECT_GT(view.pitch, pitch);
    EXPECT_EQ(view.pitch, view.maxTurnAngle);

    // The first movement, of 100 pixels to the right, turns the camera by 40 degrees. The camera keeps
    // this heading after a view straight down and back up.
    for (const engine::Vector2 place : {engine::Vector2{200, 10000}, {200, -10000}, {200, -9900}}) {
        engine.input.mouse = place;
        Frames(1);
    }
    const engine::Vector3 ahead = camera.Object().transform.Rotation() * engine::Vector3{0, 0, 1};
    EXPECT_NEAR(std::atan2(ahead.x, ahead.z) * engine::kDegrees, 40, 0.1f);
}

TEST_F(ViewerCamerasTest, NeverShowsWhatLiesBeyondThePicture)
{
    engine::SceneObject& ground = engine.scene.Create("Ground");
    auto& image = ground.AddComponent<stage::Image>(engine::Asset<stage::Sprite>::Make());
    image.sprite->size = {30, 60};
    camera.flatHeight = 10;
    camera.Object().transform.SetPosition({0, 8, 0});
    auto& view = camera.Object().AddComponent<FollowPlayer>();
    view.bgBounds = &image;
    view.target = &target;
    target.transform.SetPosition({10, 0, 3});
    Frames(90);
    // The camera sees 8.89 m to each side, and the picture ends at 15 m. As the camera is 8 m high and looks down at 45
    // degrees, it stays 8 m behind the target.
    EXPECT_NEAR(camera.Object().transform.Position().x, 6.11f, 0.01f);
    EXPECT_NEAR(camera.Object().transform.Position().z, -5, 0.01f);
    EXPECT_EQ(camera.Object().transform.Position().y, 8);
}

TEST_F(ViewerCamerasTest, StaysBehindItsTarget)
{
    auto& view = camera.Object().AddComponent<SmoothFollowNative>();
    Frames(1);
    EXPECT_EQ(camera.Object().transform.Position(), engine::Vector3{});
    view.target = &target;
    target.transform.SetPosition({3, 0, 4});
    // 10 m behind the target and 5 m above it
    for (const auto& [heading, place] :
         {std::pair(90.0f, engine::Vector3{-7, 5, 4}), std::pair(180.0f, engine::Vector3{3, 5, 14})})
    {
        target.transform.SetRotation(engine::Quaternion::FromEuler({0, heading, 0}));
        Frames(300);
        EXPECT_LT((camera.Object().transform.Position() - place).Length(), 0.01f);
    }

    engine::SceneObject& second = engine.scene.Create("Second");
    second.AddComponent<stage::Camera>();
    second.AddComponent<SyncTargetParam>().srcCamera = &camera;
    camera.fieldOfView = 33;
    Frames(1);
    EXPECT_EQ(second.GetComponent<stage::Camera>()->fieldOfView, 33);
}
