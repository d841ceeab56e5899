#pragma once

#include "data/Gait.h"
#include "data/PlayerAction.h"
#include "math/IntVector3.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan {

/// The conditions for a body's next clip. Directions are relative to the body's heading: the direction in which it
/// moves or, at rest, faces. A value after a "use" flag only counts if the flag is set.
struct AnimationQuery {
    /// Directions count as the same if the angle between them is no larger than this, in 1/10000 rad.
    static constexpr int64_t kSameDirection = 1884;

    bool useAction = false;
    PlayerAction action = PlayerAction::None;
    bool useFootPreference = false;
    FootSide preferredFoot = FootSide::Right;
    bool useTargetDirection = false;
    IntVector3 targetDirection{};
    bool allowLastDitch = false;

    // The gait in which the clip starts, and how far it may differ from `gait`.
    bool useGait = false;
    bool strictGait = false;        ///< the clip has to start in exactly that gait
    bool idleStartOnlyIdle = false; ///< clips that start at rest fit only Idle, not Dribble
    bool noSprintStartFromDribble = false;
    bool endSpeedBetween = false; ///< the clip's start speed has to lie between that of `gait` and the clip's end speed
    Gait gait = Gait::Idle;
    bool useEndGait = false;
    Gait endGait = Gait::Idle;

    TouchQuality touchQuality = TouchQuality::Normal;

    bool useDirection = false;
    IntVector3 relativeDirection{};    ///< where the body faces now; a clip has to start facing about the same way
    bool strictStartDirection = false; ///< the same way within kSameDirection
    bool checkStartFacing = false;     ///< leaves out clips that turn the body farther than necessary

    bool useIncomingBallDirection = false;
    IntVector3 incomingBallDirection{};
    bool useOutgoingBallDirection = false;
    IntVector3 outgoingBallDirection{};

    bool useTripLevel = false;
    int tripLevel = 0;
    bool noSprintEnd = false;

    // The state in which the current clip leaves the body.
    std::string retainState{};
    std::string specialState{};

    int specialVar1 = -1; ///< -1 for any
    int specialVar2 = -1;

    void Reset() { *this = {}; }
};

/// Returns the query for a person who stands still. `holdingBone` is the bone that holds the ball, or empty.
inline AnimationQuery StandingQuery(std::string_view holdingBone)
{
    return {.useAction = true,
            .action = PlayerAction::Movement,
            .useGait = true,
            .gait = Gait::Idle,
            .useEndGait = true,
            .endGait = Gait::Idle,
            .retainState = std::string(holdingBone)};
}

} // namespace drevan
