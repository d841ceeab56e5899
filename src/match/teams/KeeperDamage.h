#pragma once

#include "match/MatchTypes.h"
#include "math/SFix.h"

namespace drevan {

/// The damage that a team's abilities do to the opponents' goalkeeper, as negative numbers. It doesn't cost him
/// stamina, but makes his saves harder. The pool lasts for two intended touches of the ball. The damage of a tactic
/// routine is cleared by the next touch, unless that is the goalkeeper's own.
struct KeeperDamage {
    SFix pool = 0;                ///< from all abilities that aren't part of a tactic routine
    bool isExpiring = false;      ///< the next intended touch empties the pool
    SFix tactic = 0;              ///< from a tactic routine
    bool isTacticFresh = false;   ///< nobody has touched the ball since the routine
    PlayerIndex keeper = kNobody; ///< the goalkeeper whom the routine has damaged

    SFix Total() const { return tactic + pool; }
    void SetTactic(SFix value, PlayerIndex goalkeeper)
    {
        const bool isLoss = value < 0;
        tactic = isLoss ? value : SFix(0);
        isTacticFresh = isLoss;
        keeper = isLoss ? goalkeeper : kNobody;
    }
    void OnTouch(PlayerIndex toucher)
    {
        if (!isTacticFresh) return;
        if (toucher == keeper)
            isTacticFresh = false;
        else
            SetTactic(0, kNobody);
    }
    void OnIntendedTouch()
    {
        if (pool == 0) return;
        if (isExpiring) pool = 0;
        isExpiring = !isExpiring;
    }
};

} // namespace drevan
