/*
 * Bends the mesh of a goal net around the ball in world space and puts it back. Each deformation
 * starts from the vertex places stored at construction, so repeated calls don't add up. Signs are
 * mirrored where needed, which lets the same code serve both goals.
 */
#include "presentation/GoalNet.h"

#include "data/GameDefines.h"
#include "engine/SceneObject.h"
#include "stage/MeshRenderer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace drevan {

using engine::Vector3;

// The mesh must hang still at this moment, since its places now become the rest pose.
GoalNet::GoalNet(engine::SceneObject& net) : net(net)
{
    for (const stage::Vertex& vertex : net.GetComponent<stage::MeshRenderer>()->mesh->Vertices())
        rest.push_back(vertex.position);
}

void GoalNet::Deform(Vector3 ball)
{
    const float line = SFix::ToFloat(GameDefines::pitchHalfW), width = SFix::ToFloat(GameDefines::goalHalfWidth);
    const Vector3 corner{line + SFix::ToFloat(GameDefines::goalDepth), SFix::ToFloat(GameDefines::goalHeight), width};
    const auto share = [](float value) { return std::clamp(value, 0.0f, 1.0f); };
    const engine::Transform& place = net.transform;
    // The net is pulled to the far side of the ball, not to its centre.
    const Vector3 middle{std::copysign(line + corner.x, ball.x) / 2, corner.y / 2, 0};
    const float radius = SFix::ToFloat(GameDefines::kBallRadius), wide = radius * 2;
    const Vector3 pull = ball + (ball - middle).Normalized() * radius;

    // The distance of the closest vertex scales the falloff below, so that vertex gets the full
    // share however far away the ball is.
    float nearest = 100000;
    for (const Vector3 point : rest)
        nearest = std::min(nearest, (place.ToWorld(point) - ball).Length());

    const auto vertices = net.GetComponent<stage::MeshRenderer>()->mesh->EditVertices();
    for (size_t i = 0; i < rest.size(); ++i) {
        const Vector3 from = place.ToWorld(rest[i]);
        constexpr float kTiny = 0.00001f;
        // The closest vertex gets 1.1^1.5 = 1.15, one twice as far away 0.6^1.5 = 0.46. kTiny
        // prevents 0 / 0 when the ball is exactly on a vertex.
        const float near = std::pow(share((nearest + kTiny) / ((from - ball).Length() + kTiny)) + 0.1f, 1.5f);
        // 0 on the goal line and before it, 1 from half a unit behind it.
        const float behindLine = share((std::abs(from.x) - line) * 2);
        const Vector3 mirrored{std::abs(from.x), from.y, std::abs(from.z)}; // so that one corner stands for all
        const float fromCorner = share((mirrored - corner).Length());
        const float aboveGround = share(std::sqrt(std::abs(from.y)));
        // A soft step: a product of 0 gives 0, 0.5 gives 0.5 and 1 gives 1.
        const float give =
            std::sin((near * fromCorner * behindLine * aboveGround - 0.5f) * std::numbers::pi_v<float>) * 0.5f + 0.5f;
        Vector3 to = from * (1 - give) + pull * give;
        // A vertex that would come no further out on any axis stays at rest, because the ball only
        // pushes the net outwards.
        const bool isInward = std::abs(to.x) <= std::abs(from.x) && std::abs(to.y) <= std::abs(from.y) &&
                              std::abs(to.z) <= std::abs(from.z);
        if (isInward) to = from;
        // Keep the ball from showing through the net.
        const float apart = std::hypot(to.y - ball.y, to.z - ball.z);
        if (apart < wide && std::abs(from.x) > corner.x - 0.1f && from.y > 0) {
            // The bulge is deepest straight behind the ball, 1.1 radii from its centre, and
            // shrinks to none at two radii to the side.
            const float least = std::abs(ball.x) + radius * 1.1f * std::sqrt(1 - apart * apart / (wide * wide));
            if (std::abs(to.x) < least) to.x = std::copysign(least, ball.x);
        }
        vertices[i].position = place.ToLocal(to);
    }
    isDeformed = true;
}

void GoalNet::Rest()
{
    if (!isDeformed) return;
    const auto vertices = net.GetComponent<stage::MeshRenderer>()->mesh->EditVertices();
    for (size_t i = 0; i < rest.size(); ++i)
        vertices[i].position = rest[i];
    isDeformed = false;
}

} // namespace drevan
