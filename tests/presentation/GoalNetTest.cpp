/*
 * Pushes a ball into each goal net and compares the mesh before, during and after. Vertices on the
 * goal frame and on the ground must stay put, some others must move and come close to the ball,
 * and Rest must restore the first shape exactly.
 */
#include "presentation/GoalNet.h"
#include "data/GameDefines.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "presentation/Stadium.h"
#include "stage/MeshRenderer.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;
using engine::Vector3;

TEST(GoalNet, BulgesAroundTheBallAndFallsBack)
{
    engine::Engine engine;
    // The pitch size is static and has to be set before the stadium is built and the goal line is
    // read.
    GameDefines::SetPitchSize({});
    const engine::SceneObject& court = CreateStadium(engine.scene);
    const float line = SFix::ToFloat(GameDefines::pitchHalfW);
    const struct {
        const char* net;
        // Both balls are behind the goal line, by 2.2 m and by 1.6 m.
        Vector3 ball;
    } cases[] = {{"GoalNetL", {line + 2.2f, 0.9f, 1}}, {"GoalNetR", {-line - 1.6f, 1.2f, -3.9f}}};
    for (const auto& [name, ball] : cases) {
        engine::SceneObject& object = *court.Find(name);
        const auto places = [&] {
            std::vector<Vector3> list;
            for (const stage::Vertex& vertex : object.GetComponent<stage::MeshRenderer>()->mesh->Vertices())
                list.push_back(vertex.position);
            return list;
        };
        // These are copies, taken before the net changes the mesh.
        const std::vector<Vector3> rest = places();
        GoalNet net(object);
        net.Deform(ball);
        const std::vector<Vector3> bulged = places();
        float farthest = 0, nearest = 100;
        for (size_t i = 0; i < rest.size(); ++i) {
            const float movement = (bulged[i] - rest[i]).Length();
            farthest = std::max(farthest, movement);
            nearest = std::min(nearest, (bulged[i] - ball).Length());
            // Held vertices lie in the plane of the goal line or on the ground.
            const bool isHeld = std::abs(std::abs(rest[i].x) - line) < 0.001f || rest[i].y == 0;
            EXPECT_TRUE(!isHeld || movement < 0.001f) << name << " leaves its frame or the ground";
            // A vertex that comes nearer to the origin on all three axes at once has been pulled
            // towards the middle of the pitch instead of being pushed by the ball.
            const bool isInward = std::abs(bulged[i].x) < std::abs(rest[i].x) &&
                                  std::abs(bulged[i].y) < std::abs(rest[i].y) &&
                                  std::abs(bulged[i].z) < std::abs(rest[i].z);
            EXPECT_FALSE(isInward) << name;
        }
        EXPECT_GT(farthest, 0.1f) << name;
        EXPECT_LT(nearest, 0.2f) << name << " doesn't reach the ball";
        net.Rest();
        EXPECT_EQ(places(), rest) << name;
    }
}
