#pragma once

#include "Facets.h"

namespace drevan::stadium {

/// Where a group of spectators sits.
struct Seats {
    int section = 0, row = 0;
    Vec place;
    float turned = 0; ///< in degrees, toward the pitch
};

/// What stands around the pitch, sorted by what it is painted with.
struct Buildings {
    Facets solid;
    // With the picture "Boards"
    Facets letters;               ///< on the walls
    Facets banner;                ///< a ribbon along the upper stands
    std::array<Facets, 4> boards; ///< at each side of the pitch
    // With the picture "FarCrowd"
    Facets farCrowd;  ///< the upper stands
    Facets picPeople; ///< the lower ones, where nobody moves
    std::vector<Seats> seats;
    Facets trees;
    Facets glow; ///< around the lamps
};

/// Half of what the stands leave free. Smaller pitches lie in the middle.
constexpr float kHalfLength = 55, kHalfWidth = 35;

constexpr int kSections = 26; ///< of all lower stands
void AddStands(Buildings& buildings);
/// Six neighbours, each a card of its own, as Crowd.glsl wants them.
Facets MakeSpectators();
/// The tunnel and the benches at the far side.
void AddTunnel(Buildings& buildings);
/// What shows through the open corners: walls, masts with lamps, trees.
void AddSurroundings(Buildings& buildings);

} // namespace drevan::stadium
