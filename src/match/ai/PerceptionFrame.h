#pragma once

#include "data/PlayerRole.h"
#include "match/ball/Ball.h"
#include "match/Words.h"
#include "math/FixedList.h"

namespace drevan {

class Match;

/// What others see of a player.
struct PlayerImage {
    PlayerIndex playerIndex = kNobody;
    int32_t teamIndex = 0;
    IntVector3 position, velocity;
    PlayerRole role = {};    ///< of his number's slot; nothing reads it yet
    PlayerRole ownRole = {}; ///< of the slot that he fills now

    IntVector3 PositionIn(int32_t ms) const { return position + velocity * ms / 1000; }
};

/// Little more than where an opponent is.
struct RoleSpot {
    PlayerIndex playerIndex = kNobody;
    IntVector3 position, velocity;
    PlayerRole role = {};

    IntVector3 PositionIn(int32_t ms) const { return position + velocity * ms / 1000; }
};
using RoleSpots = FixedList<RoleSpot, 11>;
using PlayerImages = FixedList<PlayerImage, 11>;

/// How the pitch looked in one tick. Minds see it some time later, and guess how it went on.
struct PerceptionRecord {
    FixedList<PlayerImage, kMostPlayers> images; ///< of those on the pitch, side 0 first
    std::array<IntVector3, BallState::kSteps> ballPrediction = {};

    void Capture(const Match& match);
};

/// A record seen with its age. Looking changes nothing.
class PerceptionFrame {
public:
    PerceptionFrame(const Match& match, const PerceptionRecord& record, int32_t ageMs)
        : match(&match), record(&record), ageMs(ageMs)
    {
    }

    /// Where the viewer believes the ball to be in that time. Keepers aren't mistaken; nobody sees it as it is.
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
