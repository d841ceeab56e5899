#include "presentation/EffectPosHold.h"

#include "engine/SceneObject.h"

namespace drevan {

void EffectPosHold::OnLateFrame()
{
    if (!isActive) return;
    engine::Transform& place = Object().transform;
    if (const engine::SceneObject* parent = Object().Parent()) {
        const engine::Vector3 above = parent->transform.Position();
        place.SetPosition({above.x, height, above.z});
    } else {
        place.SetLocalPosition({});
    }
}

} // namespace drevan
