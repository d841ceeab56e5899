#pragma once

#include "data/PlayerRole.h"
#include "match/ai/ActionCandidate.h"

namespace drevan {

class MatchPlayer;

/// How passes and shots are aimed. Lengths are in 0.1 mm.
namespace AiEvaluator {

/// Works out launch, strength and receiver of a kick from what is wanted of it; gives the point aimed at. A
/// receiver into whose run it goes starts that run.
IntVector3 BuildKick(const MatchPlayer& kicker, SpecialMove move, PlayerAction action, ActionTarget& target,
                     bool isUserKick, const MatchPlayer* suggestedReceiver);
/// Slows a pass down that would run past its target before the receiver is there.
IntVector3 AdjustPassTarget(IntVector3 ballVelocity, IntVector3 target, const MatchPlayer& kicker,
                            const MatchPlayer* receiver);
/// The direction of a shot.
IntVector3 ResolveShotTarget(const MatchPlayer& shooter, const ActionCandidate& shot);
/// 0 for the back of the side, 1 for its front.
SFix RoleAttackFactor(PlayerRole role);
/// Whether the way from one point to another leads into the goal at that end.
bool BallHeadingToGoal(IntVector3 from, IntVector3 to, int32_t side);

} // namespace AiEvaluator

} // namespace drevan
