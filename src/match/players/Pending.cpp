// What is still to come in this folder.

#include "match/players/BodyContests.h"
#include "match/players/MatchPlayer.h"
#include "match/players/MatchPlayerBase.h"
#include "match/players/PlayerEffects.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void ResolveBodyCollisions(Match& match) {}
void MatchPlayer::Tick() {}
void MatchPlayer::ResetSituation(IntVector3 pointToFace) {}
void MatchPlayer::ResetForRetry() {}
void MatchPlayer::LeavePitch() {}
void MatchPlayer::SetUserController(int32_t slot) {}
bool MatchPlayer::IsInOwnPenaltyArea() const { return {}; }
int64_t MatchPlayer::RecentAverageSpeed(int32_t seconds) const { return {}; }
void MatchPlayer::UpdateBallReach() {}
int64_t MatchPlayer::EffectiveBallReachTime() const { return {}; }
bool MatchPlayer::IsHighBallAtReach() const { return {}; }
bool MatchPlayer::IsLateForBall(bool useTeamRatio) const { return {}; }
void MatchPlayer::RegisterTouch(const AnimationPlan* plan, TouchIntent intent) {}
bool MatchPlayer::IsHeaderAnim() const { return {}; }
void MatchPlayer::StartBallPerceptionOffset(IntVector3 offset) {}
SFix MatchPlayer::SpeedFactor() const { return {}; }
SFix MatchPlayer::GetStat(PlayerStat stat, SFix staminaOffset, bool raw) const { return {}; }
SFix MatchPlayer::GetPropertyValue(int32_t property, bool raw) const { return {}; }
SFix MatchPlayer::ReceiveFactor() { return {}; }
SFix MatchPlayer::StrengthDuelFactor(bool needHeader) { return {}; }
SFix MatchPlayer::AgilityFactor() const { return {}; }
SFix MatchPlayer::StaminaFactor() const { return {}; }
SFix MatchPlayer::StaminaDrainFactor() const { return {}; }
int64_t MatchPlayer::NearestOpponentDistance() const { return {}; }
int32_t MatchPlayer::ResolveContest(IntVector3 direction, int32_t level, MatchPlayer& opponent) { return {}; }
void MatchPlayer::OnBodyCollision(MatchPlayer& other) {}
void MatchPlayer::GiveYellowCard(uint64_t sendOffTime) {}
void MatchPlayer::GiveRedCard(uint64_t leaveTime) {}
void MatchPlayer::RecordPass() {}
void MatchPlayer::RecordPassSuccess() {}
void MatchPlayer::RecordSteal() {}
void MatchPlayer::RecordSave() {}
void MatchPlayer::RecordShot() {}
void MatchPlayer::RecordShotOnGoal() {}
void MatchPlayer::RecordAssist() {}
void MatchPlayer::RecordGoal() {}
void MatchPlayer::SetDribbling(bool on) {}
void MatchPlayer::DribbleSucceeded() {}
void MatchPlayer::ConfirmShotOnGoal() {}
bool MatchPlayer::IsSkillAvailable(SkillInputKind input) const { return {}; }
ButtonFunction MatchPlayer::ActiveSkillButton() const { return {}; }
void MatchPlayer::SetSpecialMove(const SkillActionRecord* action, uint64_t ms) {}
SpecialMove MatchPlayer::ActiveSpecialMove() const { return {}; }
void MatchPlayer::ExtendSkillCooldown(uint64_t ms) {}
void MatchPlayer::TriggerTechnique(int32_t id) {}
void MatchPlayer::OnAnimStart(SpecialMove move) {}
void MatchPlayer::OnAnimEnd(SpecialMove move) {}
void MatchPlayer::OnAnimTouch(SpecialMove move) {}
void MatchPlayer::OnLineCollision(MatchPlayer& other) {}
int16_t MatchPlayer::ResolveTouchLevel(int16_t incoming, MatchPlayer* giver) { return {}; }
void MatchPlayer::SetTouchLevel(int16_t level, int32_t ms) {}
void MatchPlayer::SetPierceUntil(int32_t ms) {}
void MatchPlayer::SetModelPower(SFix power, uint64_t ms) {}
void MatchPlayer::ClearModelPower() {}
void MatchPlayer::QueueStaminaRecovery(SFix amount) {}
const SkillEventRecord* MatchPlayer::ActiveSkillEventRecord(PlayerAction action) const { return {}; }
std::vector<int32_t> MatchPlayer::TechniqueIds() const { return {}; }
void MatchPlayerBase::ResetSituation(IntVector3 pointToFace) {}
void MatchPlayerBase::LeavePitch() {}
SFix MatchPlayerBase::GaitSpeed() const { return {}; }
int64_t MatchPlayerBase::GaitBucketSpeed() const { return {}; }
SFix MatchPlayerBase::SpeedFactor() const { return {}; }
SFix MatchPlayerBase::TopSpeed() const { return {}; }
int64_t MatchPlayerBase::TopSpeedInt() const { return {}; }
SFix MatchPlayerBase::GetStat(PlayerStat stat, SFix staminaOffset, bool raw) const { return {}; }
SFix MatchPlayerBase::ChangeStamina(SFix delta) { return {}; }
SFix MatchPlayerBase::TouchRecency(int32_t windowMs, bool useControlTime, uint64_t at) const { return {}; }
int64_t MatchPlayerBase::TouchRecencyInt(int32_t windowMs, uint64_t at) const { return {}; }
bool MatchPlayerBase::IsCrossRunning() const { return {}; }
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
