/*
 * Lets one TouchLineCamera follow a series of situations and checks that the ball and the whole
 * player are on the screen at the end of each.
 */
#include "presentation/TouchLineCamera.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::Vector3;

TEST(TouchLineCamera, HoldsTheBallAndTheUsersPlayer)
{
    engine::Engine engine;
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    TouchLineCamera view(camera);
    const struct {
        Vector3 ball, player;
    } cases[] = {{{0, 0.2f, 0}, {0, 0, 0}},       {{0, 0.2f, 0}, {-24, 0, 5}},   {{52, 0.2f, -32}, {40, 0, -20}},
                 {{-52, 0.2f, 32}, {-45, 0, 10}}, {{20, 0.2f, -30}, {20, 0, 8}}, {{10, 9, 10}, {5, 0, -12}}};
    // The view is kept between the cases, so each one starts from where the last ended. Ninety
    // pictures at 30 per second make the three seconds.
    for (const auto& [ball, player] : cases) { // one after the other: it gets there in three seconds
        for (int picture = 0; picture < 90; ++picture)
            view.Follow(ball, player, 1 / 30.0f);
        // The third point is 1.8 m above the feet, so the player has to be visible up to his head.
        for (const Vector3 point : {ball, player, player + Vector3{0, 1.8f, 0}}) {
            const Vector3 seen = camera.WorldToScreen(point);
            EXPECT_TRUE(seen.x > 10 && seen.x < 1270 && seen.y > 10 && seen.y < 710)
                << ball.x << " " << ball.z << ": " << point.x << " " << point.z << " at " << seen.x << " " << seen.y;
        }
    }
}
