#include "match/teams/TeamAi.h"

#include "match/Match.h"

namespace drevan {

TeamAi::TeamAi(MatchTeam& team) : team(team) {}

} // namespace drevan
