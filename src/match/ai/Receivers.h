#pragma once

#include "data/PlayerAction.h"
#include "match/ai/PerceptionFrame.h"

namespace drevan {

class MatchPlayer;

/// Chooses the receiver of a pass, and rates how safe the pass is. Lengths are in 0.1 mm.
namespace AiEvaluator {

/// The pass that a kicker has in mind.
struct PassRequest {
    PlayerAction action = PlayerAction::None;
    SpecialMove move = SpecialMove::None;
    IntVector3 from;      ///< where the ball is kicked
    IntVector3 target;    ///< where it should go
    IntVector3 direction; ///< the direction of the aim
    bool isUserKick = false;
};
/// Returns the team-mate who best suits the intended pass; null if the kicker has no team-mate on the pitch.
MatchPlayer* ChooseReceiver(const MatchPlayer& kicker, const PassRequest& request);
/// Returns the point where the receiver meets a ball that is passed to him now.
IntVector3 MeetingPoint(const MatchPlayer& kicker, IntVector3 from, const MatchPlayer& receiver);

/// Rates how safe a pass is from interception, 0 to 1. The pass counts as lost if an opponent is more than `margin`
/// metres nearer to where it ends than the receiver.
SFix PassLaneSafety(const MatchPlayer& kicker, IntVector3 receiver, IntVector3 target, PlayerAction action,
                    const RoleSpots& opponents, SFix margin);

/// Rates how likely a kick gets past the opponents, 0 to 1, as its kicker judges it. With a greater scale, opponents
/// count less.
SFix TargetPassSafety(const MatchPlayer& kicker, IntVector3 target, PlayerAction action, const RoleSpots& opponents,
                      SFix scale);

} // namespace AiEvaluator

} // namespace drevan
