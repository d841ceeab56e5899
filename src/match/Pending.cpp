// What is still to come in this folder.

#include "match/Match.h"
#include "match/MatchConstants.h"
#include "match/MatchInputs.h"
#include "match/Outbox.h"
#include "match/Words.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void Match::RetryAfterDefeat() {}

} // namespace drevan
