/*
 * Late in each frame, puts the object at its parent's x and z but at a fixed world height; without
 * a parent, at the origin.
 */
#include "presentation/EffectPosHold.h"

#include "engine/SceneObject.h"

namespace drevan {

void EffectPosHold::OnLateFrame()
{
    if (!isActive) return;
    engine::Transform& place = Object().transform;
    if (const engine::SceneObject* parent = Object().Parent()) {
        const engine::Vector3 parentPosition = parent->transform.Position();
        place.SetPosition({parentPosition.x, height, parentPosition.z});
    } else {
        place.SetLocalPosition({});
    }
}

} // namespace drevan
