#pragma once

#include "match/skills/SkillMoment.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

/// Actions of abilities that change stamina.
namespace StaminaActions {

/// Changes the stamina of the target, or of the players whom the action chooses.
void Change(const SkillDeed& deed);
/// Changes the stamina of the ability's player, as an effect of the target.
void ChangeByTarget(const SkillDeed& deed);
/// Changes stamina by the power of a tactic routine.
void ChangeByRoutine(const SkillDeed& deed);
// These only count losses: the goalkeeper's as KeeperDamage, those of others for matches that are scored by damage.
void Calculate(const SkillDeed& deed);
void CalculateByRoutine(const SkillDeed& deed);

} // namespace StaminaActions

/// Returns the targets that the list names from `first` on: by a side, a rule, and the rule's numbers.
PlayerList RuleTargets(const SkillDeed& deed, const std::vector<int32_t>& list, size_t first);

} // namespace drevan
