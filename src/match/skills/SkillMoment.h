#pragma once

#include "match/Match.h"

namespace drevan {

/// The moment in which an event of an ability is tried, and then fires.
struct SkillMoment {
    EventSkill& ability;
    AbilityState& state;
    const SkillEvent& event;
    const SkillEventRun& run;
    const MatchEvent& cause; ///< as the ability hears of it
    Match& match;
    MatchTeam& team;
    MatchPlayer* owner; ///< null for a strategy without one, and when he has left the pitch

    uint64_t Now() const { return match.PlayingTime(); }
    /// Whom the event is about, and whom else; null for nobody.
    MatchPlayer* Player() const { return match.PlayerByIndex(cause.player); }
    MatchPlayer* Other() const { return match.PlayerByIndex(cause.other); }
    const AbilityProfile& Profile() const { return ability.Profile(); }
};

/// What a condition gets to see.
struct SkillCheck : SkillMoment {
    const SkillConditionRecord& condition;

    const std::vector<int32_t>& Values() const { return condition.Values; }
    int32_t Value(size_t i) const { return condition.Values[i]; }
};

/// What an action gets to see.
struct SkillDeed : SkillMoment {
    const SkillActionRecord& action;
    MatchPlayer* target; ///< the very player whom the event is about; null lets the action choose

    const std::vector<int32_t>& Values() const { return action.ActionValues; }
    int32_t Value(size_t i) const { return action.ActionValues[i]; }
    /// The first number of Value1 to Value4, by 0 to 3.
    int32_t First(size_t list) const { return action.Values[list].empty() ? 0 : action.Values[list][0]; }
};

namespace SkillConditions {

/// Finds what tests the condition. Gives what is wrong with it; empty when nothing is.
std::string Prepare(SkillConditionRecord& condition);
bool AllHold(const SkillMoment& moment);

} // namespace SkillConditions

namespace SkillActions {

std::string Prepare(SkillActionRecord& action);
void Run(const SkillMoment& moment, MatchPlayer* target);

} // namespace SkillActions

} // namespace drevan
