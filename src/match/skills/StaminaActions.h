#pragma once

#include "match/skills/SkillContext.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

/// Actions of abilities that change stamina.
namespace StaminaActions {

/// Changes the stamina of the target, or of the players whom the action chooses.
void Change(const ActionContext& context);
/// Changes the stamina of the ability's player, as if the target had caused the change.
void ChangeByTarget(const ActionContext& context);
/// Changes stamina by the power of a tactic routine.
void ChangeByRoutine(const ActionContext& context);
// These change no stamina but count the loss: as KeeperDamage for goalkeepers, as score damage for all others.
void Calculate(const ActionContext& context);
void CalculateByRoutine(const ActionContext& context);

} // namespace StaminaActions

/// Returns the targets of the rule in the list: from `first` on it holds a side, a rule, and the rule's numbers.
PlayerList RuleTargets(const ActionContext& context, const std::vector<int32_t>& list, size_t first);

} // namespace drevan
