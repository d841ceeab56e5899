// What is still to come in this folder.

#include "match/teams/MatchTeam.h"
#include "match/teams/TeamAi.h"
#include "match/teams/TeamTacticRoutines.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void MatchTeam::UpdateUserControl() {}
void MatchTeam::Tick() {}
void MatchTeam::ResetPlayerFrameFlags() {}
void MatchTeam::UpdateBallReach() {}
void MatchTeam::UpdateActivePlayer() {}
void MatchTeam::RegisterBallTouch(MatchPlayer& player, const AnimationPlan* plan, TouchIntent kind) {}
void MatchTeam::ResetState(IntVector3 point) {}
void MatchTeam::ResetForRetry() {}
void MatchTeam::RecoverStaminaAtHalfTime(SFix ratio) {}
void MatchTeam::AddKeeperCapacity() {}
bool MatchTeam::IsLocalTeam() const { return {}; }
MatchPlayer* MatchTeam::PlayerByDatabaseId(int32_t id) const { return {}; }
MatchPlayer* MatchTeam::Goalkeeper() const { return {}; }
void MatchTeam::CollectActivePlayers(PlayerList& list) const {}
void MatchTeam::CollectByRole(PlayerList& list, PlayerRole role) const {}
void MatchTeam::CollectByRoleDefine(PlayerList& list, PlayerRoleDefine line) const {}
void MatchTeam::CollectByLeague(PlayerList& list, int32_t league) const {}
MatchPlayer* MatchTeam::ChooseSetPieceTaker(SetPieceType kind) const { return {}; }
MatchPlayer* MatchTeam::BallPartner(const MatchPlayer* player) const { return {}; }
void MatchTeam::SetMomentum(SFix value) {}
MatchPlayer* MatchTeam::LastToucher() const { return {}; }
MatchPlayer* MatchTeam::LastToucherOfIntent(TouchIntent intent) const { return {}; }
SFix MatchTeam::LastTouchRecency(int32_t windowMs, bool useControlTime, uint64_t at) const { return {}; }
MatchPlayer* MatchTeam::ShortPassTarget() const { return {}; }
void MatchTeam::SetShortPassTarget(MatchPlayer* player) {}
void MatchTeam::SetPassReceiver(const MatchPlayer* player) {}
void MatchTeam::AddUserControl(int32_t device, UserSlotColor color) {}
void MatchTeam::ReleaseUserControl(bool removeSlots) {}
void MatchTeam::SetInputDevice(int32_t device) {}
void MatchTeam::PassUserControlAway(MatchPlayer& player) {}
void MatchTeam::SetActivePlayer(MatchPlayer& player) {}
bool MatchTeam::IsUserControlled(PlayerIndex player) const { return {}; }
UserSlotColor MatchTeam::UserSlotOf(PlayerIndex player) const { return {}; }
MatchPlayer* MatchTeam::CurrentUserPlayer() const { return {}; }
MatchPlayer* MatchTeam::SwitchCandidate() const { return {}; }
void MatchTeam::SetFocus(TeamFocus focus, int32_t level) {}
void MatchTeam::SetTacticStyle(TeamTacticFocus style) {}
MatchPlayer* MatchTeam::CoachSelectedPlayer() const { return {}; }
void MatchTeam::SetCoachSelectedPlayer(const MatchPlayer* player) {}
void MatchTeam::AddKeeperDamage(SFix value) {}
void MatchTeam::SetKeeperTacticDamage(SFix value, const MatchPlayer& source) {}
void MatchTeam::ClearKeeperTacticDamage() {}
void MatchTeam::ExpireKeeperDamage() {}
void MatchTeam::ResolveKeeperDamageOnTouch(PlayerAction action, MatchPlayer* toucher) {}
SFix MatchTeam::KeeperDamage() const { return {}; }
void MatchTeam::RequestPause(bool forced) {}
void TeamAi::Tick() {}
void TeamAi::Reset() {}
void TeamAi::RefreshTacticParams() {}
SFix TeamAi::TacticParam(PlayerRole role, TeamTacticParam param) const { return {}; }
IntVector3 TeamAi::FormationTarget(const MatchPlayer& player, bool useOwnEntry) const { return {}; }
void TeamAi::LimitToDefensiveLine(IntVector3& target) const {}
void TeamAi::ReassignSlots() {}
void TeamAi::AssignMarkers() {}
void TeamAi::RequestTeamPressure() {}
void TeamAi::StartForwardRun(MatchPlayer* runner) {}
void TeamAi::PlaceForSetPiece(SetPieceType kind, int32_t side) {}
MatchPlayer* TeamAi::SetPieceTaker() const { return {}; }
void TeamAi::SetSetPieceTakerById(int32_t databaseId) {}
void TeamTacticRoutines::Tick() {}
void TeamTacticRoutines::ResetState() {}
void TeamTacticRoutines::ResetForRetry() {}
void TeamTacticRoutines::RecordPass(MatchPlayer& passer, PlayerAction action, MatchPlayer* receiver) {}
void TeamTacticRoutines::RecordBallAction(MatchPlayer& player, PlayerAction action, MatchPlayer* target) {}
void TeamTacticRoutines::RecordDeflect(MatchPlayer& keeper) {}
void TeamTacticRoutines::RecordSkillBehaviour(MatchPlayer& player, int32_t skill, SFix value) {}
void TeamTacticRoutines::ApplyRoutineBuff(int32_t buff, int32_t ms) {}
uint64_t TeamTacticRoutines::GetRoutineCooldownEnd(int32_t group) const { return {}; }

} // namespace drevan
