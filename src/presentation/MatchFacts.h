#pragma once

#include "data/PlayerAction.h"
#include "engine/Vector3.h"
#include "match/Words.h"

#include <array>
#include <cstdint>
#include <optional>

namespace drevan {

class Match;
class MatchPlayer;
class MatchTeam;

/// Whom that side's user steers or, without one, who acts for it.
const MatchPlayer& LeaderOf(const MatchTeam& team);

/// What cameras, effects and signs on the grass want to know of a running match, as it was at the last hand-over: the
/// ticks go on while pictures are made.
struct MatchFacts {
    static MatchFacts Of(Match& match);

    int32_t userSide = 0;
    std::array<int32_t, 2> attackSides = {1, -1}; ///< for each side the sign of x at the goal that it attacks

    // The user
    PlayerIndex userPlayer = kNobody, nextPlayer = kNobody; ///< whom he steers, and whom he would get now
    std::optional<engine::Vector3> aim{};                   ///< where his restart goes, at length 1
    float charge = -1;                                      ///< of his kick, up to 1; below 0 for none
    /// What his player does next, and with whom: a pass on its way to the foot, or None while he presses an opponent.
    PlayerAction plan = PlayerAction::None;
    PlayerIndex planPartner = kNobody; ///< nobody when there is no such plan

    // The ball
    PlayerIndex ballOwner = kNobody;
    int32_t possessingSide = -1;
    int32_t touchLevel = 0; ///< above 0 while an ability makes it hard to take

    // The course of the match
    PlayerIndex scorer = kNobody; ///< of the last goal
    int32_t scoringSide = -1;
    MatchPhase phase = MatchPhase::PreMatch;
    SetPieceType setPiece = SetPieceType::None;    ///< the one that runs now
    bool isBallInPlay = false, isOpenPlay = false; ///< the second not while a set piece is taken
    bool isGameOver = false;
    uint64_t time = 0, playingTime = 0; ///< in ms; the second stands still while the ball is dead
};

} // namespace drevan
