#pragma once

#include "match/skills/SkillMoment.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

/// What abilities do to stamina.
namespace StaminaActions {

/// Of the target, or of those whom the action chooses.
void Change(const SkillDeed& deed);
/// The target changes the stamina of the ability's player.
void ChangeByTarget(const SkillDeed& deed);
/// The same by the power of a tactic routine.
void ChangeByRoutine(const SkillDeed& deed);
// Losses that wait for the keeper until he faces the ball; those of others are only counted.
void Calculate(const SkillDeed& deed);
void CalculateByRoutine(const SkillDeed& deed);

} // namespace StaminaActions

/// Those whom a side, a rule and its numbers name, from the first of them on.
PlayerList RuleTargets(const SkillDeed& deed, const std::vector<int32_t>& list, size_t first);

} // namespace drevan
