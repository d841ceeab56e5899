#pragma once

#include "data/PlayerAction.h"
#include "match/MatchTypes.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

namespace drevan {

/// The aim of a kick, and the launch that follows from it.
struct ActionTarget {
    IntVector3 aimDirection{}; ///< on the ground
    SFix kickPower{};          ///< how hard the kicker wants to kick, 0 to 1
    // Aiming assistance, 0 to 1
    SFix autoDirection{};
    SFix autoPower{};
    IntVector3 launchDirection{}; ///< of the ball, including its elevation
    SFix kickStrength{};          ///< of the launch; depends on the distance and the kind of kick
    PlayerIndex receiver = kNobody;
    PlayerIndex suggestedReceiver = kNobody; ///< the computer's choice; nothing reads it yet
};

/// An action that a controller proposes to the body of its player or official.
struct ActionCandidate {
    PlayerAction action = PlayerAction::Movement;
    bool hasDirection = false;
    IntVector3 desiredDirection{};
    TriState exactDirection = TriState::Dynamic; ///< for Interfere: True allows only clips nearest to this direction
    SFix desiredSpeed{};                         ///< m/s
    bool hasTargetPosition = false;
    IntVector3 targetPosition{}; ///< the point that the player faces at the end of the clip
    ActionTarget target{};
    TouchQuality touchQuality = TouchQuality::Normal;
    bool hasTripLevel = false;
    int32_t tripLevel = 1; ///< 1 for a stumble, 2 and 3 for falls
    bool hasBumpDirection = false;
    SVector3 bumpDirection{}; ///< in which the body is knocked over
    // The values that a clip must have, for actions with several special clips
    bool hasSpecialVar1 = false;
    int32_t specialVar1 = 0;
    bool hasSpecialVar2 = false;
    int32_t specialVar2 = 0;
    SpecialMove specialMove = SpecialMove::None;
    int32_t skillEvent = -1; ///< index in the player's SkillEventRecords of an ability that affects the action
};

/// The actions that a controller proposes, in order of preference. The body plays the first one that it has a clip for.
using ActionCandidateList = FixedList<ActionCandidate, 24>;

} // namespace drevan
