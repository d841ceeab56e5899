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
    View view;
    view.fromWorld = engine::Matrix::From(place.Position(), place.Rotation()).Inverse();
    view.halfHeight = std::tan(fieldOfView / 2 / engine::kDegrees);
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
    const View view = GetView(graphics.ScreenWidth(), graphics.ScreenHeight());
    const Vector3 seen = view.fromWorld * point;
    const float distance = std::max(std::abs(seen.z), 1e-6f);
    return {(seen.x / distance / view.halfWidth + 1) / 2 * float(view.pixelWidth),
            (seen.y / distance / view.halfHeight + 1) / 2 * float(view.pixelHeight), seen.z};
}

void Camera::OnEnable() { GetEngine().Get<Graphics>().cameras.push_back(this); }
void Camera::OnDisable() { std::erase(GetEngine().Get<Graphics>().cameras, this); }

} // namespace drevan::stage
