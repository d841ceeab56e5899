// What is still to come in this folder.

#include "match/ball/Ball.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

bool Ball::ResolveQueuedSkills(MatchPlayer& player) { return true; }
bool Ball::ResolveModelPower(MatchPlayer& player) { return true; }

} // namespace drevan
