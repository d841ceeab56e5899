#pragma once

#include "match/Words.h"
#include "math/SFix.h"

namespace drevan {

/// What a side's abilities do to the other side's keeper. It doesn't hurt him at once but waits until he faces the
/// ball: a pool that lasts for two touches, and the damage of a team tactic, which lasts until somebody else touches
/// the ball.
struct KeeperDamage {
    SFix pool = 0;
    bool isExpiring = false; ///< the next touch that somebody means empties the pool
    SFix tactic = 0;
    bool isTacticFresh = false; ///< nobody has touched the ball since
    PlayerIndex keeper = kNobody;

    SFix Total() const { return tactic + pool; }
    void SetTactic(SFix value, PlayerIndex whose)
    {
        const bool isLoss = value < 0;
        tactic = isLoss ? value : SFix(0);
        isTacticFresh = isLoss;
        keeper = isLoss ? whose : kNobody;
    }
    /// His own touch lets it stay counted.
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
