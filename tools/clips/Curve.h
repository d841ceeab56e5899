#pragma once

#include "clips/Score.h"

#include <span>

namespace drevan::clips {

/// From a to b in `span` frames, leaving and arriving with velocities a frame; t goes from 0 to 1.
Vec Hermite(Vec a, Vec leaving, Vec b, Vec arriving, float span, float t);

struct Keyed {
    Vec value;
    float weight = 0; // how much it counts against the run that goes on beneath it
};

/// The keys set in over some frames before the first one and let go behind the last one, in time for the clip's end.
Keyed ValueAt(std::span<const Key> keys, float frame, float clipEnd);

} // namespace drevan::clips
