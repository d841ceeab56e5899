#pragma once

#include "math/SFix.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace drevan {

/// The state of one of a coach's tactic routines, which scripts hand over before a match. The match itself reads only
/// IsPerfectActived; everything else is for scripts.
struct CoachTacticRoutineInfo {
    std::vector<int32_t> PlayerIDs = {0, 0}; ///< players who take part in the routine
    bool isActived = false;
    bool IsPerfectActived = false;
    int32_t AddPropID = 0, SkillAddPropID = 0;
    /// One value per step; absent if the scripts have set it to nil.
    template <class T>
    using Steps = std::optional<std::vector<T>>;
    Steps<bool> SkillActived{std::in_place, 4};
    Steps<SFix> AddPerkValue{std::in_place, 4};
    Steps<int32_t> SkillAddPerkPower{std::in_place, 4};
    Steps<SFix> AddGreenPropValue{std::in_place, 4};
    Steps<int32_t> SkillAddGreenPropPower{std::in_place, 4};

    void ReInit() { *this = {}; }
    /// Replaces PlayerIDs with `count` zeros.
    const std::vector<int32_t>& InitPlayerIDsArray(int32_t count);

    // The values as integers; 0 for a missing step. A total is truncated to an integer after each step.
    int32_t GetAddPerkValue(int32_t step) const;
    int32_t GetAddGreenPropValue(int32_t step) const;
    int32_t GetTotalAddPerkValue() const;
    int32_t GetTotalAddGreenPropValue() const;
    int32_t GetTotalSkillAddPerkValue() const;
    int32_t GetTotalSkillAddGreenPropValue() const;
};

} // namespace drevan
