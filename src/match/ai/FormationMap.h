#pragma once

#include "math/IntVector3.h"

namespace drevan {

class MatchPlayer;
class MatchTeam;

/// Places the players of a formation on the pitch.
namespace AiEvaluator {

/// The rectangle of the pitch that a formation is stretched over, and the points in it that attract players.
struct FormationBlock {
    int64_t xMin = 0, xMax = 0, yMin = 0, yMax = 0; ///< xMin is the end near the team's own goal
    int64_t focusX = 0;
    SFix focusXStrength = 0;
    int64_t focusY = 0;
    SFix focusYStrength = 0;
    IntVector3 microFocus{}; ///< a point near the ball, which attracts the players around it
    SFix microStrength = 0;
    SFix midfieldFocus = 0; ///< where midfielders gather: 0 at the back of the block, 1 at its front
    SFix midfieldFocusStrength = 0;
    bool useCoveredSlot = false; ///< use the slot that a player covers now instead of his home slot
};
/// Returns the point in the block that belongs to the player's slot in the formation.
IntVector3 MapFormationSlot(const MatchPlayer& player, const FormationBlock& block);
/// Returns the crossing zone in which the team's active player stands: 1, 2, or 0 if he is in neither.
int32_t ClassifyCrossZone(const MatchTeam& team);

} // namespace AiEvaluator

} // namespace drevan
