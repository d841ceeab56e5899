/*
 * Glides an object after its target in each late frame, covering a share of the remaining
 * distance, and jumps along when the target leaps.
 */
#include "presentation/BallAverage.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "presentation/CameraFollow.h"

#include <algorithm>
#include <utility>

namespace drevan {

using engine::Vector3;

void BallAverage::OnLateFrame()
{
    if (!target) return;
    const float seconds = GetEngine().clock.UnscaledFrameTime();
    const Vector3 movement = target->transform.Position() - std::exchange(last, target->transform.Position());
    if (IsLeap(movement, seconds)) Reset();
    if (rest > 0) {
        rest -= seconds;
        return;
    }
    const CameraFollow* camera = CameraFollow::Instance();
    const float speed = camera && camera->CameraMoveType() == CameraViewType::closeview ? 1 : 2;
    const Vector3 place = Object().transform.Position();
    // At speed 2, a frame of 0.02 s covers 4% of the way. The cap keeps a long frame from
    // overshooting the target.
    Object().transform.SetPosition(place + (target->transform.Position() - place) * std::min(speed * seconds, 1.0f));
}

void BallAverage::Follow(engine::SceneObject& object)
{
    if (target.Get() == &object) return;
    target = &object;
    // Without this, the distance between the old and the new target could count as a leap.
    last = object.transform.Position();
}

void BallAverage::Reset()
{
    rest = kRest;
    if (target) Object().transform.SetPosition(target->transform.Position());
}

void BallAverage::ResetPosition() { Object().transform.SetPosition({0, 0.16f, 0}); }

} // namespace drevan
