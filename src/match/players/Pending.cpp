// What is still to come in this folder.

#include "match/players/MatchPlayer.h"
#include "match/players/PlayerEffects.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

// Holds bodies that ignore their arguments and change no state. Those that return something give a
// fixed answer: a default value, null or an empty list, except for IsSkillAvailable, which says
// yes.
void MatchPlayer::BuildAbilities() {}
// True for every input, so this check alone holds no skill back.
bool MatchPlayer::IsSkillAvailable(SkillInputKind input) const { return true; }
ButtonFunction MatchPlayer::ActiveSkillButton() const { return {}; }
void MatchPlayer::SetSpecialMove(const SkillActionRecord* action, uint64_t ms) {}
SpecialMove MatchPlayer::ActiveSpecialMove() const { return {}; }
void MatchPlayer::ExtendSkillCooldown(uint64_t ms) {}
void MatchPlayer::TriggerTechnique(int32_t id) {}
void MatchPlayer::OnAnimStart(SpecialMove move) {}
void MatchPlayer::OnAnimEnd(SpecialMove move) {}
void MatchPlayer::OnAnimTouch(SpecialMove move) {}
void MatchPlayer::OnLineCollision(MatchPlayer& other) {}
// Returns 0 whatever level comes in, so an incoming 2 isn't passed on. ExpireRights treats levels
// below 1 as having nothing to expire.
int16_t MatchPlayer::ResolveTouchLevel(int16_t incoming, MatchPlayer* giver) { return {}; }
void MatchPlayer::SetTouchLevel(int16_t level, int32_t ms) {}
void MatchPlayer::SetPierceUntil(int32_t ms) {}
void MatchPlayer::SetModelPower(SFix power, uint64_t ms) {}
void MatchPlayer::ClearModelPower() {}
// The result is null for every action, so callers have to test it before reading a record.
const SkillEventRecord* MatchPlayer::ActiveSkillEventRecord(PlayerAction action) const { return {}; }
std::vector<int32_t> MatchPlayer::TechniqueIds() const { return {}; }
void PlayerEffects::Tick() {}
void PlayerEffects::AddBuff(int32_t buff, MatchPlayer* source, int32_t skill, SFix value) {}
void PlayerEffects::RemoveBuff(int32_t buff) {}
bool PlayerEffects::HasBuff(int32_t buff) const { return {}; }
void PlayerEffects::CleanseAndImmunize(uint64_t ms) {}
void PlayerEffects::AddTeammateLinkEffect(int32_t ms, MatchPlayer* teammate) {}
void PlayerEffects::AddOpponentLinkEffect(int32_t ms, MatchPlayer* opponent) {}
void PlayerEffects::ResetSituation() {}
void PlayerEffects::ResetForRecording() {}

} // namespace drevan
