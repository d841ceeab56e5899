#pragma once

#include "match/Words.h"
#include "math/SFix.h"

namespace drevan {

/// The damage that a team's abilities do to the opponents' goalkeeper. It doesn't cost him stamina, but makes his saves
/// harder. The pool lasts for two intended touches of the ball. The damage of a tactic routine is cleared by the next
/// touch, unless that is the goalkeeper's own.
struct KeeperDamage {
    SFix pool = 0;
    bool isExpiring = false; ///< the next intended touch empties the pool
    SFix tactic = 0;
    bool isTacticFresh = false; ///< nobody has touched the ball since then
    PlayerIndex keeper = kNobody;

    SFix Total() const { return tactic + pool; }
    void SetTactic(SFix value, PlayerIndex whose)
    {
        const bool isLoss = value < 0;
        tactic = isLoss ? value : SFix(0);
        isTacticFresh = isLoss;
        keeper = isLoss ? whose : kNobody;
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
