#pragma once

#include "engine/Painter.h"

namespace drevan {

/// Adds the grass, the lines and the two goals of a football pitch: its middle at the origin, its length along x. All
/// in metres.
void AddPitch(engine::Painter& painter, float length, float width);

} // namespace drevan
