#pragma once

#include "clips/Movements.h"

#include <span>

namespace drevan::clips {

/// Returns a place on the curve from a to b, which takes `span` frames. Velocities are per frame; t goes from 0 to 1.
Vec Hermite(Vec a, Vec leaving, Vec b, Vec arriving, float span, float t);

struct Keyed {
    Vec value;
    float weight = 0; // share of the value; the rest comes from the movement without keys
};

/// Returns the keys' value at a frame. Its weight grows over some frames before the first key and falls after the last
/// one, to 0 by the clip's end.
Keyed ValueAt(std::span<const Key> keys, float frame, float clipEnd);

} // namespace drevan::clips
