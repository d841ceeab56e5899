#pragma once

#include <cstdint>

// Terms that the match settings and the simulation share.

namespace drevan {

/// The stage of a match that the application has reached. Normal stands for the menus, QuiteBattle for the way back to
/// them.
enum class MatchTag { None, Normal, PreGameing, Gameing, Stats, Result, QuiteBattle };

/// How a match ended.
enum class MatchEndType {
    None = -1,
    Pause,
    MatchEnd,          ///< the regular end
    MatchForceEnd,     ///< the user gave up
    MatchOppoForceEnd, ///< the rival gave up
    MatchLoseEnd,      ///< the user was away for too long
    MatchOppoLoseEnd,  ///< the rival was away for too long
};

enum class MatchWeather { None, Day, Cloudy, Night };

/// The rules of a match, as bit flags.
struct MatchRule {
    enum Bit : int32_t {
        None = 0,
        ThrowIn = 1,
        Corner = 2,
        Offside = 4,
        Penalty = 8,
        HalfCourt = 16,
        FoulCard = 32,
        Hurt = 64,
        Stamina = 128,
        Tired = 256,
        Overtime = 512,
        ShootOut = 1024,
        PauseRule = 2048,
    };
};

} // namespace drevan
