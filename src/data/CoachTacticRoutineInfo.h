#pragma once

#include "math/SFix.h"

#include <array>
#include <cstdint>
#include <vector>

namespace drevan {

/// What the scripts say about one of a coach's tactic routines before a match.
struct CoachTacticRoutineInfo {
    std::vector<int32_t> PlayerIDs = {0, 0}; ///< who plays it
    bool isActived = false;
    bool IsPerfectActived = false;
    int32_t AddPropID = 0, SkillAddPropID = 0;
    // Of each step
    std::array<bool, 4> SkillActived = {};
    std::array<SFix, 4> AddPerkValue;
    std::array<int32_t, 4> SkillAddPerkPower = {};
    std::array<SFix, 4> AddGreenPropValue;
    std::array<int32_t, 4> SkillAddGreenPropPower = {};

    void ReInit() { *this = {}; }
    /// Makes room for that many players.
    const std::vector<int32_t>& InitPlayerIDsArray(int32_t count);

    // As whole numbers; 0 for a step that there is none of. A total is cut to a whole number after each step.
    int32_t GetAddPerkValue(int32_t step) const;
    int32_t GetAddGreenPropValue(int32_t step) const;
    int32_t GetTotalAddPerkValue() const;
    int32_t GetTotalAddGreenPropValue() const;
    int32_t GetTotalSkillAddPerkValue() const;
    int32_t GetTotalSkillAddGreenPropValue() const;
};

} // namespace drevan
