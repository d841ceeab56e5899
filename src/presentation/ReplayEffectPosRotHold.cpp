/*
 * Turns replay effects to a player's heading after the base class's late update, once Show(true)
 * has found the bone through the parent object.
 */
#include "presentation/ReplayEffectPosRotHold.h"

#include "engine/SceneObject.h"

#include <cmath>

namespace drevan {

engine::Quaternion HeadingOf(const engine::SceneObject& body)
{
    const engine::Vector3 ahead = body.transform.LocalRotation() * engine::Vector3{0, 0, 1};
    // Dropping ahead.y keeps a leaning body from tilting the effects; facing +z gives 0 + 90 = 90
    // degrees.
    return engine::Quaternion::FromEuler({0, std::atan2(ahead.x, ahead.z) * engine::kDegrees + 90, 0});
}

void ReplayEffectPosRotHold::Show(bool on)
{
    isActive = on;
    if (on && !body && Object().Parent()) body = Object().Parent()->Find("body");
}

void ReplayEffectPosRotHold::OnLateFrame()
{
    EffectPosHold::OnLateFrame();
    if (!isActive || !body) return;
    Object().transform.SetLocalRotation(HeadingOf(*body));
}

} // namespace drevan
