#pragma once

#include "engine/Colour.h"
#include "skills/SkillKinds.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// One step of an event. Its lists stand as text and as numbers: some of them are names.
struct SkillActionRecord {
    SkillAction Kind = SkillAction::None;
    std::string Name, Comment;
    std::string ActionValueText;
    std::vector<int32_t> ActionValues;
    std::array<std::string, 4> ValueTexts;
    std::array<std::vector<int32_t>, 4> Values;
    int32_t DoCount = 0; ///< the firing of its event that it is for; 0 for every one

    // For the editor of abilities
    int32_t Row = 0;
    engine::Colour EditorColor;
};

struct SkillConditionRecord {
    SkillCondition Kind = SkillCondition::None;
    std::string Name, Comment;
    std::string StrValueText;
    std::vector<int32_t> Values;
    /// The pitch areas of an InArea condition, as either side sees them; made when they are first needed.
    std::optional<std::array<uint64_t, 2>> AreaMasks;

    // For the editor of abilities
    int32_t Row = 0;
    engine::Colour EditorColor;
};

/// How often and when an event has fired. Times are in ms of playing time, 0 for never.
struct SkillEventRun {
    bool Armed = true; ///< it may fire
    int32_t FireCount = 0;
    uint64_t FirstFireTime = 0, LastFireTime = 0;
};

/// What an ability does when something happens: if all conditions hold, the actions run in their order.
struct SkillEvent : SkillEventRun {
    SkillTrigger Trigger = SkillTrigger::None;
    std::string Name, Comment;
    int32_t OrderIndex = 0; ///< its place in the file
    /// An event without one is never armed.
    SkillTrigger PreEvent = SkillTrigger::None;
    /// The trigger that it sets off when it is done.
    SkillTrigger OutEvent = SkillTrigger::None;
    int32_t DoCountLimit = 1;
    bool NeedsActive = false; ///< only while the ability is active
    int32_t KeepTime = 0;     ///< ms from its first firing for which it goes on
    std::vector<SkillConditionRecord> Conditions;
    std::vector<SkillActionRecord> Actions;

    void ResetRunState() { static_cast<SkillEventRun&>(*this) = {}; }
};

} // namespace drevan
