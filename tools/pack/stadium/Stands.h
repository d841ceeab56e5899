#pragma once

#include "Facets.h"

namespace drevan::stadium {

/// What stands around the pitch, sorted by what it is painted with.
struct Buildings {
    Facets solid;
    Facets boards;    ///< with the picture "Boards"
    Facets farCrowd;  ///< the upper stands, a picture
    Facets nearCrowd; ///< spectators of their own, as Crowd.glsl wants them
    Facets trees;
    Facets glow; ///< around the lamps
};

/// Half of what the stands leave free. Smaller pitches lie in the middle.
constexpr float kHalfLength = 55, kHalfWidth = 35;

void AddStands(Buildings& buildings);
/// The tunnel and the benches at the far side.
void AddTunnel(Buildings& buildings);
/// What shows through the open corners: walls, masts with lamps, trees.
void AddSurroundings(Buildings& buildings);

} // namespace drevan::stadium
