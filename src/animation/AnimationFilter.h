#pragma once

#include "math/IntVector3.h"

#include <cstdint>

namespace drevan {

class HumanoidAnimation;
struct AnimationQuery;

/// Checks single clips for the conditions of a query that the index doesn't cover. The query has to outlive this.
class AnimationFilter {
public:
    explicit AnimationFilter(const AnimationQuery& query);

    bool Accepts(const HumanoidAnimation& animation) const;

private:
    bool EndGaitFits(const HumanoidAnimation& animation) const;
    bool FootFits(const HumanoidAnimation& animation) const;
    bool TurnsBackOnTarget(const HumanoidAnimation& animation) const;
    bool MakesNeedlessTurn(const HumanoidAnimation& animation) const;
    bool IncomingBallFits(const HumanoidAnimation& animation) const;
    bool OutgoingBallFits(const HumanoidAnimation& animation) const;
    bool StatesFit(const HumanoidAnimation& animation) const;

    const AnimationQuery& query;
    IntVector3 awayFromTarget;
    int64_t currentTurn;     ///< angle from where the body faces now to awayFromTarget
    IntVector3 incomingBall; ///< flattened for comparison
};

} // namespace drevan
