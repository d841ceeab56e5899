#pragma once

#include "math/IntVector3.h"

namespace drevan {

class MatchPlayer;
class MatchTeam;

/// Where the men of a formation stand on the pitch.
namespace AiEvaluator {

/// A rectangle of the pitch into which a formation is mapped, with points that draw players toward them.
struct FormationBlock {
    int64_t xMin = 0, xMax = 0, yMin = 0, yMax = 0; ///< xMin is the end toward the own goal
    int64_t focusX = 0;
    SFix focusXStrength = 0;
    int64_t focusY = 0;
    SFix focusYStrength = 0;
    IntVector3 microFocus{};
    SFix microStrength = 0;
    SFix midfieldFocus = 0, midfieldFocusStrength = 0;
    bool useOwnEntry = false; ///< the slot that he fills now, not that of his number
};
IntVector3 MapFormationSlot(const MatchPlayer& player, const FormationBlock& block);
/// The crossing zone in which the side has the ball: 1, 2, or 0 for none.
int32_t ClassifyCrossZone(const MatchTeam& team);

} // namespace AiEvaluator

} // namespace drevan
