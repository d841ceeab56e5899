#pragma once

#include "data/PlayerAction.h"
#include "engine/Vector3.h"
#include "match/MatchTypes.h"

#include <array>
#include <cstdint>
#include <optional>

namespace drevan {

class Match;
class MatchPlayer;
class MatchTeam;

/// Returns the player whom the side's user steers, or the side's active player if it has no user.
const MatchPlayer& MainPlayerOf(const MatchTeam& team);

/// What cameras, effects and lines on the pitch need to know about a running match, copied at the last hand-over
/// because ticks run while frames are drawn.
struct MatchFacts {
    static MatchFacts Of(Match& match);

    int32_t userSide = 0;
    std::array<int32_t, 2> attackedEnds = {1, -1}; ///< for each side the sign of x at the goal that it attacks

    // The user
    /// The player whom the user steers, and the one to whom a switch would go.
    PlayerIndex userPlayer = kNobody, nextPlayer = kNobody;
    std::optional<engine::Vector3> aim{}; ///< direction of the user's set piece, as a unit vector
    float charge = -1;                    ///< of the user's kick, up to 1; below 0 if there is none
    /// The kick that the user's player is about to make, or None.
    PlayerAction plan = PlayerAction::None;
    /// The receiver of that kick or, while the user's player is pressing, the opponent whom he presses. kNobody if
    /// there is neither.
    PlayerIndex planPartner = kNobody;

    // The ball
    PlayerIndex ballOwner = kNobody;
    int32_t possessingSide = -1;
    int32_t touchLevel = 0; ///< above 0 while an ability makes the ball hard to win

    // The course of the match
    PlayerIndex scorer = kNobody; ///< who has just scored; kNobody again once the kick-off is set up
    int32_t scoringSide = -1;
    MatchPhase phase = MatchPhase::PreMatch;
    SetPieceType setPiece = SetPieceType::None;    ///< the set piece that is being taken
    bool isBallInPlay = false, isOpenPlay = false; ///< isOpenPlay is false during set pieces
    bool isGameOver = false;
    uint64_t time = 0, playingTime = 0; ///< in ms; playingTime stops while the ball is dead
};

} // namespace drevan
