#pragma once

#include "data/PlayerRole.h"
#include "match/ai/ActionCandidate.h"

namespace drevan {

class MatchPlayer;

/// Aims passes and shots. Lengths are in 0.1 mm.
namespace AiEvaluator {

/// Works out the launch direction, strength and receiver of a kick from its aim, and returns the point that it goes to.
/// For a ball played into space, this also sends the receiver on a forward run.
IntVector3 BuildKick(const MatchPlayer& kicker, SpecialMove move, PlayerAction action, ActionTarget& target,
                     bool isUserKick, const MatchPlayer* suggestedReceiver);
/// Returns the velocity of a pass, reduced if the ball would otherwise pass its target before the receiver gets there.
IntVector3 AdjustPassTarget(IntVector3 ballVelocity, IntVector3 target, const MatchPlayer& kicker,
                            const MatchPlayer* receiver);
/// Returns the direction of a shot, with the aiming assistance applied.
IntVector3 ResolveShotTarget(const MatchPlayer& shooter, const ActionCandidate& shot);
/// How attacking a role is: 0 for central defenders, 1 for forwards.
SFix RoleAttackFactor(PlayerRole role);
/// True if the line through the two points leads into the goal at that end of the pitch.
bool BallHeadingToGoal(IntVector3 from, IntVector3 to, int32_t end);

} // namespace AiEvaluator

} // namespace drevan
