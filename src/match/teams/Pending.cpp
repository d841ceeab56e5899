// What is still to come in this folder.

#include "match/Match.h"
#include "match/teams/MatchTeam.h"
#include "match/teams/TeamAi.h"
#include "match/teams/TeamTacticRoutines.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

// The functions here have empty bodies and leave their arguments alone, so the unused-parameter
// warning is turned off above, and a call changes no state.
void TeamTacticRoutines::Tick() {}
void TeamTacticRoutines::ResetState() {}
void TeamTacticRoutines::ResetForRetry() {}
void TeamTacticRoutines::RecordPass(MatchPlayer& passer, PlayerAction action, MatchPlayer* receiver) {}
void TeamTacticRoutines::RecordBallAction(MatchPlayer& player, PlayerAction action, MatchPlayer* target) {}
void TeamTacticRoutines::RecordDeflect(MatchPlayer& keeper) {}
void TeamTacticRoutines::RecordSkillBehaviour(MatchPlayer& player, int32_t skill, SFix value) {}
void TeamTacticRoutines::ApplyRoutineBuff(int32_t buff, int32_t ms) {}
// The empty braces value-initialise the result, so the end time is 0 for any group.
uint64_t TeamTacticRoutines::GetRoutineCooldownEnd(int32_t group) const { return {}; }

} // namespace drevan
