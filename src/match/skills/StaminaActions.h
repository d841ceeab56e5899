#pragma once

#include "match/skills/SkillContext.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

/// Actions of abilities that change stamina.
namespace StaminaActions {

/// Changes the stamina of the target, or of the players whom the action chooses.
void Change(const ActionContext& context);
/// Changes the stamina of the ability's player, as an effect of the target.
void ChangeByTarget(const ActionContext& context);
/// Changes stamina by the power of a tactic routine.
void ChangeByRoutine(const ActionContext& context);
// These only count losses: the goalkeeper's as KeeperDamage, those of others for matches that are scored by damage.
void Calculate(const ActionContext& context);
void CalculateByRoutine(const ActionContext& context);

} // namespace StaminaActions

/// Returns the targets that the list names from `first` on: by a side, a rule, and the rule's numbers.
PlayerList RuleTargets(const ActionContext& context, const std::vector<int32_t>& list, size_t first);

} // namespace drevan
