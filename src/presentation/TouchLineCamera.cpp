#include "presentation/TouchLineCamera.h"

#include "engine/SceneObject.h"
#include "stage/Camera.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Vector3;

namespace {

constexpr Vector3 kBase{0, 20, -51};
constexpr float kDown = 22, kFieldOfView = 22; // degrees

Vector3 PlaceFor(Vector3 ball)
{
    constexpr float kMostX = 46, kMostZ = 25;
    return kBase + Vector3{std::clamp(ball.x, -kMostX, kMostX), std::clamp(ball.z, -kMostZ, kMostZ) * 0.16f,
                           std::clamp(ball.z, -kMostZ - 4, kMostZ) * 0.24f};
}

/// Wider where the play is near, narrower where it is far away.
float FieldOfViewFor(Vector3 ball)
{
    constexpr float kMiddle = 5, kFull = 21;
    const float share = std::clamp((std::abs(ball.z) - kMiddle) / kFull, 0.0f, 1.0f);
    return kFieldOfView + share * (ball.z < 0 ? 6 : -5);
}

/// Half way to the player, but not too far from the ball.
Vector3 Between(Vector3 ball, Vector3 player)
{
    constexpr float kMost = 10;
    const Vector3 way = (player - ball) * 0.5f;
    return ball + (way.Length() > kMost ? way.Normalized() * kMost : way);
}

} // namespace

void TouchLineCamera::Follow(Vector3 ball, std::optional<Vector3> player, float seconds, float size)
{
    const auto share = [&](float aSecond) { return isThere ? std::min(aSecond * seconds, 1.0f) : 1.0f; };
    const Vector3 middle = player ? Between(ball, *player) : ball;
    followed = followed + (middle - followed) * share(4);
    place = place + (PlaceFor(followed) - place) * share(4);
    const engine::Quaternion turned = engine::Quaternion::FromEuler({kDown, 0, 0});

    // It looks as wide as it takes to see both. If it went back instead, it would meet the roof of the stand.
    constexpr float kEdge = 0.85f, kWide = 16.0f / 9, kWidest = 36;
    float needed = 0; // tangent of half the angle
    for (const std::optional<Vector3>& point : {std::optional(ball), player}) {
        if (!point) continue;
        const Vector3 seen = Inverse(turned) * (*point - place);
        needed = std::max({needed, std::abs(seen.x) / seen.z / kWide, std::abs(seen.y) / seen.z});
    }
    const float least = FieldOfViewFor(followed) / size;
    const float wanted = std::clamp(2 * std::atan(needed / kEdge) * engine::kDegrees, least, std::max(least, kWidest));
    camera.fieldOfView += (wanted - camera.fieldOfView) * share(wanted > camera.fieldOfView ? 3 : 1.2f);

    camera.Object().transform.SetLocalPosition(place);
    camera.Object().transform.SetLocalRotation(turned);
    isThere = true;
}

} // namespace drevan
