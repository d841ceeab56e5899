#include "presentation/ReplayEffectPosRotHold.h"

#include "engine/SceneObject.h"

#include <cmath>

namespace drevan {

void ReplayEffectPosRotHold::Show(bool on)
{
    isActive = on;
    if (on && !body && Object().Parent()) body = Object().Parent()->Find("body");
}

void ReplayEffectPosRotHold::OnLateFrame()
{
    EffectPosHold::OnLateFrame();
    if (!isActive || !body) return;
    const engine::Vector3 ahead = body->transform.LocalRotation() * engine::Vector3{0, 0, 1};
    const float yaw = std::atan2(ahead.x, ahead.z) * engine::kDegrees;
    Object().transform.SetLocalRotation(engine::Quaternion::FromEuler({0, yaw + 90, 0}));
}

} // namespace drevan
