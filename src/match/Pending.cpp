// What is still to come in this folder.

#include "match/Match.h"
#include "match/MatchConstants.h"
#include "match/MatchInputs.h"
#include "match/Outbox.h"
#include "match/Words.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void Match::SetPeriod(MatchPhase period) {}
uint64_t Match::JumpToMinute(int32_t minute) { return {}; }
void Match::StartSlowMotion(uint64_t until, SFix factor, bool flag) {}
void Match::StopSlowMotion() {}
bool Match::IsStoppedExceptThrowIn() const { return {}; }
bool Match::IsAwaitingRestart() const { return {}; }
void Match::CollectActivePlayers(PlayerList& list) const {}
void Match::SetForcedBallOwner(const MatchPlayer* player) {}
void Match::RecordPossessionChange(MatchPlayer& toucher) {}
void Match::RegisterTouch(int32_t side, TouchIntent intent) {}
void Match::SetAssistCandidate(const MatchPlayer* player) {}
void Match::BeginSetPiece(SetPieceType kind) {}
void Match::EndSetPiece() {}
void Match::ResetSituation(IntVector3 ballPosition) {}
void Match::StartSaveCredit(const MatchPlayer& shooter) {}
void Match::UpdateSaveCredit(const MatchPlayer* toucher, SetPieceType restart) {}
int32_t Match::GoalCount(int32_t side) const { return {}; }
SFix Match::TerritoryAverage() const { return {}; }
void Match::AttachUserInputs() {}
void Match::AttachInputDevice(int32_t side, int32_t device) {}
void Match::RetryAfterDefeat() {}
bool Match::TryPauseAtHalfTime() { return {}; }
void Match::GameOver(MatchEndType type) {}

} // namespace drevan
