#pragma once

#include "engine/Transform.h"

namespace drevan {

struct Leg {
    engine::Transform* thigh;
    engine::Transform* knee;
    engine::Transform* ankle;
};

/// Turns thigh and knee so that the ankle gets to the target, or as near as the leg reaches. The foot keeps its
/// rotation in the world.
void BendLeg(const Leg& leg, engine::Vector3 target);

} // namespace drevan
