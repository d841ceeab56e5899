#pragma once

#include "Facets.h"

namespace drevan::stadium {

/// The place of a group of spectators.
struct Seats {
    int section = 0, row = 0;
    Vec position;
    float turned = 0; ///< degrees, so that they look at the pitch
};

/// Everything that stands around the pitch, sorted by material.
struct Buildings {
    Facets solid;
    // With the picture "Boards"
    Facets letters;               ///< on the walls
    Facets banner;                ///< a ribbon along the upper stands
    std::array<Facets, 4> boards; ///< at each side of the pitch
    // With the picture "FarCrowd"
    Facets farCrowd;  ///< the upper stands
    Facets picPeople; ///< the lower stands, if no spectators move
    std::vector<Seats> seats;
    Facets trees;
    Facets glow; ///< around the lamps
};

/// Half the size of a full pitch, in metres. Smaller pitches lie in its middle.
constexpr float kHalfLength = 55, kHalfWidth = 35;

constexpr int kSections = 26; ///< number of sections in all lower stands
void AddStands(Buildings& buildings);
/// Makes a group of six spectators, each on a card of its own, as Crowd.glsl needs them.
Facets MakeSpectators();
/// Adds the tunnel and the benches at the far side.
void AddTunnel(Buildings& buildings);
/// Adds what can be seen through the open corners: walls, floodlights and trees.
void AddSurroundings(Buildings& buildings);

} // namespace drevan::stadium
