// What is still to come in this folder.

#include "match/skills/EventSkill.h"
#include "match/skills/MatchEventCenter.h"
#include "match/skills/SkillEventRecord.h"
#include "match/skills/SkillKinds.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void EventSkill::Tick() {}
void EventSkill::OnActive() {}
// The empty braces value-initialize the result, so this and the other bool queries here answer
// false, and the ratio is 0, whatever the ability's state holds. A caller can't tell such an
// answer from a computed one.
bool EventSkill::IsReady() const { return {}; }
float EventSkill::CooldownRemainingRatio() const { return {}; }
bool EventSkill::IsActiveTimeRunning() const { return {}; }
bool EventSkill::IsInputLocked(SkillInputKind input) const { return {}; }
void EventSkill::ResetSituation() {}
void EventSkill::ResetForRecording() {}
void TeamStrategySkill::ActivateWith(MatchPlayer& finisher, SFix power) {}
void MatchEventCenter::Tick() {}
void MatchEventCenter::Dispatch(const MatchEvent& event) {}
void MatchEventCenter::RaiseClickButton() {}

} // namespace drevan
