/*
 * Adds up an angle in every frame and sets it as the object's whole rotation, which replaces any
 * tilt.
 */
#include "stage/motion/AutoRotation.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"

namespace drevan::stage {

void AutoRotation::OnFrame()
{
    if (spinAngle >= 360) spinAngle = 0;
    spinAngle += degreesPerSecond * GetEngine().clock.FrameTime();
    Object().transform.SetRotation(engine::Quaternion::FromEuler({0, spinAngle, 0}));
}

} // namespace drevan::stage
