#pragma once

#include "Facets.h"

namespace drevan::stadium {

/// The place of a group of spectators, who face the pitch.
struct Seats {
    int section = 0, row = 0;
    Vec position;
    float yaw = 0; ///< degrees
};

/// Everything that stands around the pitch, sorted by material.
struct Buildings {
    Facets solid;
    // Drawn with the texture "Boards"
    Facets letters;               ///< lettering on the walls behind the open corners
    Facets banner;                ///< a ribbon along the upper stands
    std::array<Facets, 4> boards; ///< at each side of the pitch
    // Drawn with the texture "FarCrowd"
    Facets farCrowd;  ///< the spectators on the upper stands
    Facets picPeople; ///< those on the lower stands, shown if there are no moving spectators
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
