#pragma once

#include "data/Gait.h"
#include "data/PlayerAction.h"
#include "math/IntVector3.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan {

/// What a body needs of its next clip. Directions are seen from the body. A value behind a "use" flag only counts while
/// the flag is set.
struct AnimationQuery {
    /// Directions that are no further apart count as the same; in 1/10000 rad.
    static constexpr int64_t kSameDirection = 1884;

    bool useAction = false;
    PlayerAction action = PlayerAction::None;
    bool useFootPreference = false;
    FootSide preferredFoot = FootSide::Right;
    bool useTargetDirection = false;
    IntVector3 targetDirection{};
    bool allowLastDitch = false;

    // The gait in which the clip starts, and how far it may differ from the wanted one.
    bool useGait = false;
    bool strictGait = false;
    bool idleStartOnlyIdle = false;
    bool noSprintStartFromDribble = false;
    bool endSpeedBetween = false; ///< the start speed has to lie between the gait's and the end speed
    Gait gait = Gait::Idle;
    bool useEndGait = false;
    Gait endGait = Gait::Idle;

    TouchQuality touchQuality = TouchQuality::Normal;

    bool useDirection = false;
    IntVector3 relativeDirection{};
    bool strictStartDirection = false;
    bool checkStartFacing = false;

    bool useIncomingBallDirection = false;
    IntVector3 incomingBallDirection{};
    bool useOutgoingBallDirection = false;
    IntVector3 outgoingBallDirection{};

    bool useTripLevel = false;
    int tripLevel = 0;
    bool noSprintEnd = false;

    // How the clip that plays now leaves the body.
    std::string retainState{};
    std::string specialState{};

    int specialVar1 = -1; ///< -1 for any
    int specialVar2 = -1;

    void Reset() { *this = {}; }
};

/// For somebody who stands; with a ball in the hand when the bone that holds it is named.
inline AnimationQuery StandingQuery(std::string_view heldWith)
{
    return {.useAction = true,
            .action = PlayerAction::Movement,
            .useGait = true,
            .gait = Gait::Idle,
            .useEndGait = true,
            .endGait = Gait::Idle,
            .retainState = std::string(heldWith)};
}

} // namespace drevan
