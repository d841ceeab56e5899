#pragma once

#include "driver/InputFrame.h"
#include "match/MatchTypes.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A recorded situation of a match, and one side's input from there on. Replayed in a match that Launch::BeginAnew has
/// started, it always leads to the same play.
struct InputRecord {
    uint32_t seed = 1;
    SFix difficulty = SFix::kHalf;
    IntVector3 ball{}; ///< the ball's position on the ground
    int32_t side = 0;  ///< the side whose input is recorded
    int32_t owner = 0; ///< DatabaseID of the player with the ball
    uint64_t time = 0; ///< shown clock in ms; 0 is the kick-off, which needs neither `restart` nor `places`
    SetPieceType restart = SetPieceType::None;       ///< the set piece that `owner` takes; None in open play
    std::array<IntVector3, kMaxPlayers> places = {}; ///< positions of all players, side 0 first
    std::vector<InputFrame> steps = {};

    /// Reads a record. If it is truncated or has impossible values, the log says where, and the result is empty.
    static std::optional<InputRecord> Read(std::string_view bytes, std::string_view name);
    std::string Write() const;

    /// Returns a record that begins with the match's current situation, for the input of its user. The player with the
    /// ball is placed right next to it.
    static InputRecord Of(const Match& match);
    /// Puts a new match into the recorded situation and lets the given device control the side.
    void Begin(Match& match, int32_t device, bool isCoached) const;

    /// Returns a recorded step as a match gets it: a swipe down becomes a swipe up, and a high pass gets one, too. The
    /// match also gets the steps like this while the record is made, so that its replay leads to the same play.
    static InputFrame AsPlayed(InputFrame step);
};

} // namespace drevan
