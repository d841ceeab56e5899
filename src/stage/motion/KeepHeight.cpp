/*
 * Overwrites the height after clips have moved the object, and keeps x and z.
 */
#include "stage/motion/KeepHeight.h"

#include "engine/SceneObject.h"

namespace drevan::stage {

void KeepHeight::OnLateFrame()
{
    const engine::Vector3 place = Object().transform.Position();
    Object().transform.SetPosition({place.x, height, place.z});
}

} // namespace drevan::stage
