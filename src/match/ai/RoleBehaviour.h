#pragma once

#include "data/PlayerRole.h"
#include "match/ai/Course.h"

namespace drevan {

class AiController;

/// How defenders, midfielders or forwards play without the ball. They keep to the formation, join the attack while
/// their team is on top, and mark opponents while it isn't. Momentum ranges from 0.5 to 1.5.
struct RoleBehaviour {
    SFix slotShare;               ///< 0 to 1: how far players return to their home slots when the ball is far away
    SFix runFrom, runFull;        ///< momentum, less 0.5, at which players begin to join the attack, and join it fully
    SFix forwardRunFrom;          ///< how fully players have to join the attack to run behind the defence, 0 to 1
    SFix markUntil, markExponent; ///< momentum up to which players mark; lower in attacking roles
    bool keepsLine = true;        ///< never falls back behind the defensive line
    bool isDefender = false;

    static const RoleBehaviour& Of(PlayerRole role);
    Course ComputeMove(const AiController& ai) const;
};

} // namespace drevan
