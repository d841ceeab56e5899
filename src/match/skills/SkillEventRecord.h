#pragma once

#include "match/MatchTypes.h"

namespace drevan {

/// The kind of action that an ability changes.
enum class SkillRecordKind {
    None = 0,
    Pass = 1,
    HighPass = 2,
    CrossPass = 3,
    Header = 4,
    Through = 5,
    Shot = 6,
    HeadShot = 7,
    Dribble = 8,
    Move = 9,
    Steal = 10,
    Sliding = 11,
    Clear = 12,
    Deflect = 13,
    Attack = 14,
    FreeShot = 15,
    FressPass = 16,
    PenaltyShot = 17,
    CornerCrossPass = 18,
    SidePass = 19,
    Direct = 20,
};

/// How the player performs an action that an ability changes.
enum class SkillMoveKind {
    None = 0,
    highpass = 1,
    chippass = 2,
    groundcross = 3,
    longthroughpass = 4,
    diagonalcross = 5,
    backpass = 6,
    squarepass = 7,
    highspeedpass = 8,
    groundshot = 9,
    powershot = 10,
    dashdribble = 11,
    superpass = 12,
    supershot = 13,
    powershot_s = 14,
    diagonalshot_s = 15,
    supersave = 16,
    solidhand = 17,
    screwcross = 18,
    diagonalshot = 19,
    interfereshot = 20,
    powersliding = 21,
    powerhandpass = 22,
    hurt = 23,
    positionforward = 24,
    runforward = 25,
    calldefender = 26,
    holdposition = 27,
    sidechippass = 28,
    shadowdash = 29,
    faircharge = 30,
    powerdash = 31,
    dash = 32,
};

/// A change that an ability makes to one kind of a player's actions for a while.
struct SkillEventRecord {
    SkillRecordKind kind = SkillRecordKind::None;
    int32_t priority = 0; ///< the lowest wins
    SkillMoveKind move = SkillMoveKind::None;
    bool enabled = false;
    uint64_t startTime = 0, endTime = 0; ///< playing time
};

} // namespace drevan
