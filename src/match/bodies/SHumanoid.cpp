#include "match/bodies/SHumanoid.h"

#include "match/Match.h"

namespace drevan {

SHumanoid::SHumanoid(Match& match, MatchPlayer& player) : SHumanoidBase(match, player), player(player) {}

} // namespace drevan
