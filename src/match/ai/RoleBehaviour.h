#pragma once

#include "data/PlayerRole.h"
#include "match/ai/Course.h"

namespace drevan {

class AiController;

/// How the outfield players of a line play without the ball: they keep to the formation, join in as their side gets on
/// top, and mark as it doesn't. Momentum lies between 0.5 and 1.5.
struct RoleBehaviour {
    SFix slotShare;               ///< how much of the slot of his number he takes over from another far from the ball
    SFix runFrom, runFull;        ///< the momentum above 0.5 from which on he joins in, and does nothing else
    SFix forwardRunFrom;          ///< how much of that allows a run behind the defence
    SFix markUntil, markExponent; ///< the momentum up to which somebody at the back marks
    bool keepsLine = true;        ///< doesn't leave the defensive line
    bool isDefender = false;

    static const RoleBehaviour& Of(PlayerRole role);
    Course ComputeMove(const AiController& mind) const;
};

} // namespace drevan
