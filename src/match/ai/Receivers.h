#pragma once

#include "data/PlayerAction.h"
#include "match/ai/PerceptionFrame.h"

namespace drevan {

class MatchPlayer;

/// Who gets a pass, where he meets it, and how safe it is. Lengths are in 0.1 mm.
namespace AiEvaluator {

/// What a kicker wants of a pass.
struct PassWish {
    PlayerAction action = PlayerAction::None;
    SpecialMove move = SpecialMove::None;
    IntVector3 from;      ///< where the ball is kicked
    IntVector3 target;    ///< where it should go
    IntVector3 direction; ///< in which he aims
    bool isUserKick = false;
};
/// The team-mate who fits the wish best; null for somebody alone.
MatchPlayer* ChooseReceiver(const MatchPlayer& kicker, const PassWish& wish);
/// Where a receiver meets a ball that is kicked to him now.
IntVector3 MeetingPoint(const MatchPlayer& kicker, IntVector3 from, const MatchPlayer& receiver);

/// How free the way of a pass is, 0 to 1. The receiver may lose the margin, in metres, to an opponent.
SFix PassLaneSafety(const MatchPlayer& kicker, IntVector3 receiver, IntVector3 target, PlayerAction action,
                    const RoleSpots& opponents, SFix margin);

/// How likely a kick gets past the opponents, 0 to 1, as somebody with the ball sees it. The greater the scale, the
/// less they count.
SFix TargetPassSafety(const MatchPlayer& kicker, IntVector3 target, PlayerAction action, const RoleSpots& opponents,
                      SFix scale);

} // namespace AiEvaluator

} // namespace drevan
