#pragma once

#include "math/SFix.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace drevan {

/// What the scripts say about one of a coach's tactic routines before a match.
struct CoachTacticRoutineInfo {
    std::vector<int32_t> PlayerIDs = {0, 0}; ///< who plays it
    bool isActived = false;
    bool IsPerfectActived = false;
    int32_t AddPropID = 0, SkillAddPropID = 0;
    /// Of each step; none when the scripts have nothing to say.
    template <class T>
    using Steps = std::optional<std::vector<T>>;
    Steps<bool> SkillActived{std::in_place, 4};
    Steps<SFix> AddPerkValue{std::in_place, 4};
    Steps<int32_t> SkillAddPerkPower{std::in_place, 4};
    Steps<SFix> AddGreenPropValue{std::in_place, 4};
    Steps<int32_t> SkillAddGreenPropPower{std::in_place, 4};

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
