// What is still to come in this folder.

#include "match/Match.h"
#include "match/teams/MatchTeam.h"
#include "match/teams/TeamAi.h"
#include "match/teams/TeamTacticRoutines.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void TeamAi::Tick() {}
void TeamAi::Reset() {}
void TeamAi::OnPlayerLeft(PlayerIndex player) {}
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
