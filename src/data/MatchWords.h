#pragma once

#include <cstdint>

// What the settings and a match call the same.

namespace drevan {

/// Where the application is on its way through a match.
enum class MatchTag { None, Normal, PreGameing, Gameing, Stats, Result, QuiteBattle };

/// How a match ended.
enum class MatchEndType {
    None = -1,
    Pause,
    MatchEnd,
    MatchForceEnd,
    MatchOppoForceEnd,
    MatchLoseEnd,
    MatchOppoLoseEnd
};

enum class MatchWeather { None, Day, Cloudy, Night };

/// The rules that a match is played by, as bits.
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
