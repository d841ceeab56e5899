#pragma once

#include "data/PlayerRole.h"
#include "match/ai/FormationMap.h"
#include "match/Words.h"

namespace drevan {

/// A restart as one of the two sides sees it.
struct Restart {
    SetPieceType kind = SetPieceType::None;
    bool isOurs = false;
    IntVector3 ball;         ///< on the ground
    int32_t ownGoalSide = 1; ///< the sign of x at the own goal

    /// The block in which the side's outfield players wait. For all kinds but the kick-off and recorded situations.
    AiEvaluator::FormationBlock BlockFor(PlayerRole role) const;
};

} // namespace drevan
