// What is still to come in this folder.

#include "match/referee/MatchOfficials.h"
#include "match/referee/Referee.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void OfficialBehaviour::Think(ActionCandidateList& list) {}
IntVector3 OfficialBehaviour::AimPoint() const { return {}; }
SFix OfficialBehaviour::WishedSpeed() const { return {}; }
void MatchOfficial::Tick() {}
void MatchOfficials::Tick() {}
void Referee::Tick() {}
void Referee::NextPhase(bool quick) {}
void Referee::EndSetPiece() {}
bool Referee::IsPhaseTimeUp() const { return {}; }
void Referee::ShowRestartMask(bool allowPause, bool skipPauseAfterGoal, bool skipMask, bool maskFlag) {}
ButtonFunction Referee::ForcedRestartButton(int32_t side) { return {}; }
void Referee::StartStoryMatch(const StoryMatchDefine& story) {}
void Referee::PlaceForTutorial(TutorialPlacement placement) {}
void Referee::StartRecordedSituation(IntVector3 ball, int32_t taker, uint64_t time, int32_t userSide, bool coachMode) {}
MatchPlayer* Referee::Taker() const { return {}; }
void Referee::JudgeContact(MatchPlayer& victim, MatchPlayer& offender, int32_t contactLevel, int32_t injuryResult) {}
MatchPlayer* Referee::FoulOffender() const { return {}; }
void Referee::CheckOffside() {}

} // namespace drevan
