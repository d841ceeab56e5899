/*
 * Moves or adjusts cameras in four independent ways: circling a fixed point, following over a flat
 * picture, following from behind, and copying a field of view. The two followers work in the late
 * part of the frame and do nothing without a target. One eases its movement with a spring whose
 * velocity is kept between frames, the other covers a share of the remaining way in each frame.
 */
#include "developer/ViewerCameras.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Graphics.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

/// Returns the direction in which an object looks, in degrees about the vertical axis.
float HeadingOf(const engine::Transform& place)
{
    // Turns the forward axis and measures it from +z towards +x: looking along +z gives 0 degrees,
    // along +x 90.
    const Vector3 ahead = place.Rotation() * Vector3{0, 0, 1};
    return std::atan2(ahead.x, ahead.z) * engine::kDegrees;
}

} // namespace

// MainCamera

void MainCamera::OnStart()
{
    // Without this, the first frame would take the whole mouse position for a movement.
    lastMouse = GetEngine().input.mouse;
    orbitDistance = 20;
    heading = HeadingOf(Object().transform);
    Turn();
}

void MainCamera::OnFrame()
{
    constexpr float kZoomStep = 0.5f; // in metres
    constexpr float kPerPixel = 0.1f; // turnSpeed is in degrees per ten pixels
    const engine::Input& input = GetEngine().input;
    if (input.wheel != 0) orbitDistance += input.wheel < 0 ? kZoomStep : -kZoomStep;
    // 100 pixels at a `turnSpeed` of 4 turn the camera by 40 degrees.
    const Vector2 turn = (input.mouse - lastMouse) * (turnSpeed * kPerPixel);
    // Updated even while the button is up, so that the view doesn't jump when it's pressed.
    lastMouse = input.mouse;
    if (input.IsHeld("Mouse right")) {
        pitch = std::clamp(pitch + turn.y, minTurnAngle, maxTurnAngle);
        heading += turn.x;
        Turn();
    }
    engine::Transform& place = Object().transform;
    // Steps back from the point against the direction of view, so the rotation must be set first.
    // At a pitch of -30 and a distance of 20, the camera is 1 + 20 * sin 30° = 11 metres high.
    // Runs in every frame, since the wheel works without the button.
    place.SetPosition(Vector3{0, 1, 0} - place.Rotation() * Vector3{0, 0, orbitDistance});
}

// The sign changes because a positive angle about the x axis looks down, while `pitch` is negative
// above the point.
void MainCamera::Turn() { Object().transform.SetRotation(Quaternion::FromEuler({-pitch, heading, 0})); }

// FollowPlayer

namespace {

/// Returns a position for the view that follows the target but shows nothing beyond the edges.
float Within(float target, float halfView, float size)
{
    // With a size of 100 and half a view of 20, a target at 45 gives 30, and one at -45 gives -30.
    // The picture is centred on 0.
    if (halfView + std::abs(target) <= size / 2) return target;
    return std::copysign(size / 2 - halfView, target);
}

/// Returns the next position of a critically damped spring that pulls towards `to`: the movement starts and ends
/// gently, and covers about 60 % of the distance in `time` seconds.
float Approach(float from, float to, float& velocity, float time, float seconds)
{
    constexpr float kShortestTime = 0.0001f;
    // The lower limit prevents a division by zero. With a time of 0.2 the rate is 10; starting at
    // rest, (1 + 2) * e^-2, or about 41 %, of the distance is left after 0.2 seconds. The formula
    // is exact for any frame time, so the movement doesn't depend on the frame rate.
    const float rate = 2 / std::max(time, kShortestTime), off = from - to;
    const float fade = std::exp(-rate * seconds), push = (velocity + rate * off) * seconds;
    velocity = (velocity - rate * push) * fade;
    return to + (off + push) * fade;
}

} // namespace

void FollowPlayer::OnStart()
{
    viewCamera = Object().GetComponent<stage::Camera>();
    // At 45 degrees the camera looks at a point as far ahead as the camera is high, so it has to
    // stay back by its height: at a height of 10, by 10.
    depthOffset = -Object().transform.Position().y;
    if (!bgBounds || !bgBounds->sprite) return;
    const Vector3 scale = bgBounds->Object().transform.LocalScale();
    backgroundWidth = bgBounds->sprite->size.x * scale.x;
    backgroundDepth = bgBounds->sprite->size.y * scale.y;
}

void FollowPlayer::OnLateFrame()
{
    if (!target || !viewCamera) return;
    constexpr float kSlope = 0.70710677f; // the ground is seen at 45 degrees, which shortens it
    const auto& graphics = GetEngine().Get<stage::Graphics>();
    const float halfHeight = viewCamera->flatHeight / 2;
    const float halfWidth = halfHeight * float(graphics.ScreenWidth()) / float(graphics.ScreenHeight());
    const Vector3 targetPosition = target->transform.Position();
    const float x = Within(targetPosition.x, halfWidth, backgroundWidth);
    // The slope lets the view cover more ground in depth: half a height of 5 covers about 7.07.
    // The offset is added last, because the limits apply to the point in view and not to the
    // camera.
    const float z = Within(targetPosition.z, halfHeight / kSlope, backgroundDepth) + depthOffset;

    Vector3 place = Object().transform.Position();
    const float seconds = GetEngine().clock.FrameTime();
    place.x = Approach(place.x, x, velocity.x, smoothTime, seconds);
    place.z = Approach(place.z, z, velocity.z, smoothTime, seconds);
    Object().transform.SetPosition(place);
}

// SmoothFollowNative

void SmoothFollowNative::OnLateFrame()
{
    if (!target) return;
    const float seconds = GetEngine().clock.FrameTime();
    // Limited to 1, so that a long frame reaches the goal but doesn't overshoot it: a damping of 3
    // gives 0.06 after 0.02 seconds, and 1 instead of 1.5 after 0.5 seconds.
    const auto share = [&](float damping) { return std::clamp(damping * seconds, 0.0f, 1.0f); };
    const engine::Transform& leader = target->transform;
    engine::Transform& own = Object().transform;

    // `remainder` picks the shorter way round: from 170 to -170 degrees the difference of -340
    // becomes a turn of 20.
    const float from = HeadingOf(own), turn = std::remainder(HeadingOf(leader) - from, 360.0f);
    const Quaternion heading = Quaternion::FromEuler({0, from + turn * share(rotationDamping), 0});
    const float ownHeight = own.Position().y;

    Vector3 place = leader.Position() - heading * Vector3{0, 0, distance};
    // Replaces the height from the line above, so `distance` is measured along the ground only.
    place.y = ownHeight + (leader.Position().y + height - ownHeight) * share(heightDamping);
    own.SetPosition(place);
    // Uses the new place, so the target stays in the centre even while height and heading lag
    // behind.
    own.SetRotation(Quaternion::LookRotation(leader.Position() - place));
}

// SyncTargetParam

void SyncTargetParam::OnFrame()
{
    // Looked up in each frame; if either camera is missing, nothing changes.
    auto* ownCamera = Object().GetComponent<stage::Camera>();
    if (ownCamera && srcCamera) ownCamera->fieldOfView = srcCamera->fieldOfView;
}

} // namespace drevan
