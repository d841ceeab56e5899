// What is still to come in this folder.

#include "match/Match.h"
#include "match/referee/MatchOfficials.h"
#include "match/referee/Referee.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void Referee::StartRecordedSituation(IntVector3 ball, int32_t taker, uint64_t time, int32_t userSide, bool coachMode) {}

} // namespace drevan
