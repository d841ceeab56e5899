/*
 * Checks that TransformSync carries a position and rotation of the simulation over to an engine
 * transform. The two sides order their axes differently, so a rotation is judged by what it does
 * to points, not by its components.
 */
#include "presentation/TransformSync.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "math/SQuaternion.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(TransformSync, ConvertsPositionAndRotation)
{
    engine::Engine engine;
    engine::Transform& ball = engine.scene.Create("Ball").transform;
    const TransformSync sync(ball, "ball");
    const SVector3 place(3, -2, SFix::kHalf);
    // Turns about one axis each come first. The last one mixes all three, which also reveals a
    // wrong order of the turns.
    for (const SVector3& angles :
         {SVector3(1, 0, 0), SVector3(0, 1, 0), SVector3(0, 0, 1), SVector3(-2, SFix::kHalf, 3)}) {
        SQuaternion rotation;
        rotation.SetEuler(angles.x, angles.y, angles.z);
        sync.Apply(place, rotation);
        // The second and third coordinates change places: (3, -2, 0.5) becomes (3, 0.5, -2).
        EXPECT_EQ(sync.EnginePosition(), (engine::Vector3{3, 0.5f, -2}));
        for (const SVector3& point : {SVector3(1, 0, 0), SVector3(0, 1, 0), SVector3(0, 0, 1)}) {
            // Converting first and turning in the engine must give the same as turning first and
            // converting. The three unit vectors together determine a rotation completely.
            const engine::Vector3 shown = ball.Rotation() * point.RevertToVec3();
            const engine::Vector3 meant = (rotation * point).RevertToVec3();
            EXPECT_LT((shown - meant).Length(), 0.01f);
        }
    }
}
