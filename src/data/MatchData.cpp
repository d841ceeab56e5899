#include "data/MatchData.h"

namespace drevan {

MatchData::MatchData(int32_t homeTeamId, int32_t awayTeamId)
    : teams{std::make_shared<TeamData>(homeTeamId), std::make_shared<TeamData>(awayTeamId)}
{
}

} // namespace drevan
