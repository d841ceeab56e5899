/*
 * Converts between the world, the camera's viewport and the pixels of the screen. The projections
 * start from GetView, which shrinks the given size to the viewport and describes what the camera
 * sees. WorldToScreen builds on WorldToView, and Through goes the opposite way. While enabled, a
 * camera is listed in Graphics, whose current screen size these conversions use.
 */
#include "stage/Camera.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Graphics.h"

#include <cmath>

namespace drevan::stage {

using engine::Vector3;

View Camera::GetView(int pixelWidth, int pixelHeight) const
{
    const engine::Transform& place = Object().transform;
    const engine::Vector2 part = viewport.Size();
    pixelWidth = int(std::lround(float(pixelWidth) * part.x));
    pixelHeight = int(std::lround(float(pixelHeight) * part.y));
    View view;
    view.fromWorld = engine::Matrix::From(place.Position(), place.Rotation()).Inverse();
    view.isFlat = flatHeight > 0;
    // Half of the visible height: in metres if flat, otherwise as seen at distance 1. For 60
    // degrees that's tan(30 degrees), about 0.577.
    view.halfHeight = view.isFlat ? flatHeight / 2 : std::tan(fieldOfView / 2 / engine::kDegrees);
    view.halfWidth = view.halfHeight * float(pixelWidth) / float(pixelHeight);
    view.near = near;
    view.far = far;
    view.pixelWidth = pixelWidth;
    view.pixelHeight = pixelHeight;
    return view;
}

Vector3 Camera::WorldToScreen(Vector3 point) const
{
    const auto& graphics = GetEngine().Get<Graphics>();
    const Vector3 seen = WorldToView(point);
    const engine::Vector2 place = viewport.At({seen.x, seen.y});
    return {place.x * float(graphics.ScreenWidth()), place.y * float(graphics.ScreenHeight()), seen.z};
}

Vector3 Camera::WorldToView(Vector3 point) const
{
    const auto& graphics = GetEngine().Get<Graphics>();
    const View view = GetView(graphics.ScreenWidth(), graphics.ScreenHeight());
    const Vector3 seen = view.fromWorld * point;
    // The half sizes of a perspective view hold for distance 1, so x and y are divided by the
    // depth. The minimum prevents a division by zero.
    const float distance = view.isFlat ? 1 : std::max(std::abs(seen.z), 1e-6f);
    return {(seen.x / distance / view.halfWidth + 1) / 2, (seen.y / distance / view.halfHeight + 1) / 2, seen.z};
}

Ray Camera::Through(engine::Vector2 place) const
{
    const auto& graphics = GetEngine().Get<Graphics>();
    const engine::Vector2 screen{float(graphics.ScreenWidth()), float(graphics.ScreenHeight())};
    // Makes the place relative to the viewport's corner: with `from.x` 0.5 on a screen 1600 pixels
    // wide, 1000 becomes 200.
    return GetView(graphics.ScreenWidth(), graphics.ScreenHeight()).Through(place - viewport.from * screen);
}

void Camera::OnEnable() { GetEngine().Get<Graphics>().cameras.push_back(this); }
void Camera::OnDisable() { std::erase(GetEngine().Get<Graphics>().cameras, this); }

} // namespace drevan::stage
