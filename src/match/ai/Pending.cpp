// What is still to come in this folder.

#include "match/ai/ActionCandidate.h"
#include "match/ai/AiController.h"
#include "match/ai/ControllerBase.h"
#include "match/ai/Evaluation.h"
#include "match/ai/PerceptionFrame.h"
#include "match/ai/PlayerController.h"
#include "match/ai/UserControlSlot.h"
#include "match/ai/UserController.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void AiController::Tick() {}
void AiController::Think(ActionCandidateList& list) {}
void AiController::Reset() {}
void AiController::OnActiveChanged() {}
SFix AiController::WishedSpeed() const { return {}; }
void AiController::ClearTeamFocus() {}
int32_t ControllerBase::ReactionDelayMs() const { return {}; }
AiEvaluator::InterceptTimes AiEvaluator::InterceptTime(IntVector3 runner, IntVector3 velocity, IntVector3 point, int64_t topSpeed, bool wide, int32_t limit) { return {}; }
bool AiEvaluator::BallInReach(const Ball& ball, const MatchPlayer& player) { return {}; }
AiEvaluator::Steering AiEvaluator::InterceptSteer(const PerceptionFrame& frame, const MatchPlayer& player, IntVector3 direction, SFix speed, SFix baseWeight) { return {}; }
AiEvaluator::Steering AiEvaluator::DribbleTouchSteer(const PerceptionFrame& frame, const MatchPlayer& player, IntVector3 direction, SFix speed) { return {}; }
void AiEvaluator::DribbleDirection(const MatchPlayer& carrier, const PerceptionFrame& frame, IntVector3& direction, int64_t& speed) {}
IntVector3 AiEvaluator::BuildKick(MatchPlayer& kicker, SpecialMove move, PlayerAction action, ActionTarget& target, bool isUserKick, const MatchPlayer* suggestedReceiver) { return {}; }
IntVector3 AiEvaluator::AdjustPassTarget(IntVector3 ballVelocity, IntVector3 target, const MatchPlayer& kicker, const MatchPlayer* receiver) { return {}; }
IntVector3 AiEvaluator::ResolveShotTarget(const MatchPlayer& shooter, const ActionCandidate& shot) { return {}; }
SFix AiEvaluator::PassLaneSafety(const MatchPlayer& kicker, IntVector3 receiver, IntVector3 target, PlayerAction action, const RoleSpots& opponents, SFix margin) { return {}; }
SFix AiEvaluator::RoleAttackFactor(PlayerRole role) { return {}; }
void AiEvaluator::PlayersWithin(PlayerList& result, const MatchTeam& team, IntVector3 point, int64_t radius) {}
MatchPlayer* AiEvaluator::NearestTeammate(const MatchTeam& team, IntVector3 point, bool skipUserControlled, const MatchPlayer* except) { return {}; }
void AiEvaluator::NearestTeamPlayers(PlayerList& result, const MatchTeam& team, IntVector3 point, bool skipUserControlled, int32_t maxCount, int64_t maxDistance, PlayerRole except) {}
void AiEvaluator::PlayersNearestToLine(PlayerList& result, const MatchTeam& team, int64_t xInMetres, bool skipUserControlled, int32_t maxCount) {}
int64_t AiEvaluator::OffsideLine(const Match& match, const PerceptionFrame& frame, int32_t defendingTeam, int32_t lookAheadMs) { return {}; }
MatchPlayer* AiEvaluator::LastDefender(const MatchTeam& team, const Ball& ball) { return {}; }
bool AiEvaluator::BallHeadingToGoal(IntVector3 from, IntVector3 to, int32_t side) { return {}; }
IntVector3 AiEvaluator::SumInfluences(std::span<const FieldInfluence> influences, IntVector3 point, int64_t nearDistance) { return {}; }
SFix AiEvaluator::OpponentPressureAt(const Match& match, const PerceptionFrame& frame, int32_t team, IntVector3 point, SFix radius, SFix time, bool includeKeeper) { return {}; }
IntVector3 AiEvaluator::MapFormationSlot(const MatchPlayer& player, const FormationBlock& block) { return {}; }
int32_t AiEvaluator::ClassifyCrossZone(const MatchTeam& team) { return {}; }
MatchPlayer* AiEvaluator::SwitchTargetDefender(const MatchTeam& team, bool skipUserControlled) { return {}; }
void PerceptionRecord::Capture(const Match& match) {}
IntVector3 PerceptionFrame::PredictedBall(int32_t ms, const class MatchPlayerBase* viewer) const { return {}; }
PlayerImage PerceptionFrame::Image(PlayerIndex player) const { return {}; }
PlayerImages PerceptionFrame::TeamImages(int32_t team, PlayerIndex except) const { return {}; }
RoleSpots PerceptionFrame::TeamRoleSpots(int32_t team, PlayerIndex except) const { return {}; }
void PlayerController::Tick() {}
void PlayerController::Attach(MatchPlayerBase& person) {}
void PlayerController::Reset() {}
TouchQuality PlayerController::SaveQuality() { return {}; }
IntVector3 PlayerController::MarkingPosition(const MatchPlayer& opponent, int64_t distance) const { return {}; }
void PlayerController::PullTowardMark(IntVector3& target, SFix weight, PlayerIndex mark) const {}
bool PlayerController::OpponentShooting() const { return {}; }
void UserControlSlot::SwitchTo(PlayerIndex player) {}
void UserControlSlot::Unbind() {}
MatchPlayer* UserControlSlot::ControlledPlayer() const { return {}; }
void UserController::Tick() {}
void UserController::Think(ActionCandidateList& list) {}
void UserController::Attach(MatchPlayerBase& person) {}
void UserController::Reset() {}
void UserController::OnActiveChanged() {}
IntVector3 UserController::AimPoint() const { return {}; }
SFix UserController::WishedSpeed() const { return {}; }
SFix UserController::ShownCharge() const { return {}; }
bool UserController::RewriteSnap(int32_t i) { return {}; }

} // namespace drevan
