#pragma once

namespace drevan {

class Painter;

/// Adds the grass, the lines and the two goals of a football pitch: its middle at the origin, its length along x. All
/// in metres.
void AddPitch(Painter& painter, float length, float width);

} // namespace drevan
