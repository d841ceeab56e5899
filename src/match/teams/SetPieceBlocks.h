#pragma once

#include "data/PlayerRole.h"
#include "match/ai/FormationMap.h"
#include "match/MatchTypes.h"

namespace drevan {

/// A restart from the view of one of the teams.
struct Restart {
    SetPieceType kind = SetPieceType::None;
    bool isOurs = false;
    IntVector3 ball;         ///< on the ground
    int32_t ownGoalSide = 1; ///< the sign of x at the team's own goal

    /// Returns the block in which the team's outfield players wait. Kick-offs, tutorials and recordings have none.
    AiEvaluator::FormationBlock BlockFor(PlayerRole role) const;
};

} // namespace drevan
