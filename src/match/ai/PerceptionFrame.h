#pragma once

#include "data/PlayerRole.h"
#include "match/ball/Ball.h"
#include "match/MatchTypes.h"
#include "math/FixedList.h"

namespace drevan {

class Match;

/// A player as the others see him.
struct PlayerImage {
    PlayerIndex playerIndex = kNobody;
    int32_t teamIndex = 0;
    IntVector3 position, velocity;
    PlayerRole role = {};    ///< of the player's home slot in the formation; not read yet
    PlayerRole ownRole = {}; ///< of the slot that the player covers now

    IntVector3 PositionIn(int32_t ms) const { return position + velocity * ms / 1000; }
};

/// A player's position, velocity and role: all that ratings of passes and space need.
struct RoleSpot {
    PlayerIndex playerIndex = kNobody;
    IntVector3 position, velocity;
    PlayerRole role = {};

    IntVector3 PositionIn(int32_t ms) const { return position + velocity * ms / 1000; }
};
using RoleSpots = FixedList<RoleSpot, 11>;
using PlayerImages = FixedList<PlayerImage, 11>;

/// What the pitch looked like in one tick. Players see it with a delay, and extrapolate from it.
struct PerceptionRecord {
    FixedList<PlayerImage, kMaxPlayers> images; ///< the players on the pitch, side 0 first
    std::array<IntVector3, BallState::kSteps> ballPrediction = {};

    void Capture(const Match& match);
};

/// A perception record together with its age. Extrapolates what was seen then to the present.
class PerceptionFrame {
public:
    PerceptionFrame(const Match& match, const PerceptionRecord& record, int32_t ageMs)
        : match(&match), record(&record), ageMs(ageMs)
    {
    }

    /// Returns where the viewer expects the ball to be in `ms`. Goalkeepers rely on the record alone. For others the
    /// error is limited, but feints can mislead them. Without a viewer, feints don't count.
    IntVector3 PredictedBall(int32_t ms, const class MatchPlayerBase* viewer) const;
    PlayerImage Image(PlayerIndex player) const;
    PlayerImages TeamImages(int32_t team, PlayerIndex except = kNobody) const;
    RoleSpots TeamRoleSpots(int32_t team, PlayerIndex except = kNobody) const;

private:
    const Match* match;
    const PerceptionRecord* record;
    int32_t ageMs;
};

} // namespace drevan
