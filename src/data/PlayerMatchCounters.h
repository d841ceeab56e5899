#pragma once

#include "data/PlayerStat.h"
#include "math/SFix.h"

#include <array>
#include <cstdint>

namespace drevan {

/// A player's form on the day of the match.
enum class PlayerStateKind { None = 0, VeryGood = 1, Good = 2, Normal = 3, Bad = 4, VeryBad = 5 };

/// The part of a player's data that changes during a match and that a rollback restores.
struct PlayerMatchCounters {
    /// Values of a player's white attributes (single skills) and green attributes (ratings).
    using WhiteStats = std::array<SFix, static_cast<size_t>(PlayerStat::Num)>;
    using GreenStats = std::array<SFix, static_cast<size_t>(StatKind::Num)>;

    SFix ExcitedAddValue = 0;          ///< only kept for scripts; always 0
    WhiteStats whiteSpecialStats = {}; ///< bonuses from abilities, for the rest of the match
    WhiteStats whiteAddStats = {};     ///< temporary bonuses from buffs
    GreenStats greenAddStats = {};
    PlayerStateKind PlayerState = PlayerStateKind::None;
    SFix FatigueFactorInv = 1;  ///< current stamina
    int32_t PreYellowCards = 0; ///< only for scripts
    int32_t YellowCards = 0;
    int32_t RedCards = 0;
    int32_t InjuryState = 0; ///< 0 fit, 1 injured, 2 has to leave the pitch (only scripts set it)
    bool SendOff = false;
    int32_t GoalCount = 0;
    uint64_t LastGoalTime = 0;
    int32_t OwnGoalCount = 0;
    int32_t Passs = 0;
    int32_t PassSuccess = 0;
    int32_t Dribble = 0;
    int32_t DribbleSuccess = 0;
    int32_t Shots = 0;
    int32_t ShotsForGoal = 0;
    int32_t Fouls = 0;
    int32_t Offsides = 0;
    int32_t Corners = 0;
    int32_t Freekicks = 0;
    int32_t Assists = 0;
    int32_t PassFails = 0;
    int32_t Steals = 0;
    int32_t Saves = 0;
    int32_t SaveFails = 0;
    int32_t LoseGoalCount = 0; ///< goals against the team; only counted for goalkeepers and defenders
    int32_t LoseGoalCountGK = 0;
    uint32_t Minutes = 0; ///< time on the pitch in seconds of the match clock; set when he leaves it

    friend bool operator==(const PlayerMatchCounters&, const PlayerMatchCounters&) = default;
};

} // namespace drevan
