#pragma once

#include "data/PlayerAction.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

namespace drevan {

/// A kick: what is wanted of it, and what becomes of it.
struct ActionTarget {
    IntVector3 aimDirection{}; ///< on the ground
    SFix kickPower{};          ///< 0 to 1
    // How far the game aims by itself, 0 to 1
    SFix autoDirection{};
    SFix autoPower{};
    IntVector3 launchDirection{}; ///< of the ball, with its elevation
    SFix kickStrength{};
    PlayerIndex receiver = kNobody;
    PlayerIndex suggestedReceiver = kNobody;
};

/// One thing that a mind wants of its body.
struct ActionCandidate {
    PlayerAction action = PlayerAction::Movement;
    bool hasDirection = false;
    IntVector3 desiredDirection{};
    TriState exactDirection = TriState::Dynamic; ///< of an Interfere: True keeps to the direction's sector
    SFix desiredSpeed{};                         ///< m/s
    bool hasTargetPosition = false;
    IntVector3 targetPosition{};
    ActionTarget target{};
    TouchQuality touchQuality = TouchQuality::Normal;
    bool hasTripLevel = false;
    int32_t tripLevel = 1;
    bool hasBumpDirection = false;
    SVector3 bumpDirection{};
    bool hasSpecialVar1 = false;
    int32_t specialVar1 = 0;
    bool hasSpecialVar2 = false;
    int32_t specialVar2 = 0;
    SpecialMove specialMove = SpecialMove::None;
    int32_t skillEvent = -1; ///< the player's record of what an ability adds to a kick
};

/// The wishes of a mind, the dearest first.
using ActionCandidateList = FixedList<ActionCandidate, 24>;

} // namespace drevan
