#pragma once

#include "match/Match.h"

namespace drevan {

/// What conditions and actions can see while an event of an ability is checked and fires.
struct SkillContext {
    EventSkill& ability;
    AbilityState& state;
    const SkillEvent& event;
    const SkillEventRun& run;
    const MatchEvent& cause; ///< as the ability receives it
    Match& match;
    MatchTeam& team;
    MatchPlayer* owner; ///< null if he has left the pitch, or if a strategy has none

    uint64_t Now() const { return match.PlayingTime(); }
    /// The player whom the event is about, and the other player involved; null if there is none.
    MatchPlayer* Player() const { return match.PlayerByIndex(cause.player); }
    MatchPlayer* Other() const { return match.PlayerByIndex(cause.other); }
    const AbilityProfile& Profile() const { return ability.Profile(); }
};

/// What a condition can see.
struct ConditionContext : SkillContext {
    const SkillConditionRecord& condition;

    const std::vector<int32_t>& Values() const { return condition.Values; }
    int32_t Value(size_t i) const { return condition.Values[i]; }
};

/// What an action can see.
struct ActionContext : SkillContext {
    const SkillActionRecord& action;
    MatchPlayer* target; ///< the player who is hit; null if the action chooses its targets

    const std::vector<int32_t>& Values() const { return action.ActionValues; }
    int32_t Value(size_t i) const { return action.ActionValues[i]; }
    /// Returns the first number of Value1 to Value4, for `list` from 0 to 3.
    int32_t First(size_t list) const { return action.Values[list].empty() ? 0 : action.Values[list][0]; }
};

namespace SkillConditions {

/// Finds the function that checks the condition. Returns what is wrong with the condition; empty if it is valid.
std::string Prepare(SkillConditionRecord& condition);
bool AllHold(const SkillContext& context);

} // namespace SkillConditions

namespace SkillActions {

std::string Prepare(SkillActionRecord& action);
void Run(const SkillContext& context, MatchPlayer* target);

} // namespace SkillActions

} // namespace drevan
