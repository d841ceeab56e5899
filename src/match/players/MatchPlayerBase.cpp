#include "match/players/MatchPlayerBase.h"

#include "match/Match.h"

namespace drevan {

MatchPlayerBase::MatchPlayerBase(Match& match, PlayerIndex index, PlayerData& data)
    : match(match), index(index), data(data)
{
}

} // namespace drevan
