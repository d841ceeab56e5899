#pragma once

namespace drevan {

class Painter;

/// Adds the grass, lines and goals of a football pitch. Its centre is at the origin, and its length runs along x. Sizes
/// are in metres.
void AddPitch(Painter& painter, float length, float width);

} // namespace drevan
