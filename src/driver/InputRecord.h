#pragma once

#include "driver/InputFrame.h"
#include "match/Words.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A situation of a match, and what one side's hands do from there on. In a match that begins anew it always brings the
/// same play.
struct InputRecord {
    uint32_t seed = 1;
    SFix difficulty = SFix::kHalf;
    IntVector3 ball{}; ///< on the ground
    int32_t side = 0;  ///< whose hands they are
    int32_t owner = 0; ///< of the ball, by his DatabaseID
    uint64_t time = 0; ///< on the shown clock, in ms; 0 is the kick-off, which needs none of what follows
    SetPieceType restart = SetPieceType::None;        ///< that he takes; none in open play
    std::array<IntVector3, kMostPlayers> places = {}; ///< of all players, side 0 first
    std::vector<InputFrame> steps = {};

    /// None, with an error line that says where, when the file is cut or no match can be like that.
    static std::optional<InputRecord> Read(std::string_view bytes, std::string_view name);
    std::string Write() const;

    /// The match as it stands, from which it goes on with the hands of its user. The ball's owner steps up to the ball.
    static InputRecord Of(const Match& match);
    /// Brings a new match into the situation, where the hands on that device steer the side.
    void Begin(Match& match, int32_t device, bool isCoached) const;

    /// What a match is given of a step. Also while a record is made, so that it plays as it was made.
    static InputFrame AsPlayed(InputFrame step);
};

} // namespace drevan
