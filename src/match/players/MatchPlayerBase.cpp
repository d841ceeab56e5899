#include "match/players/MatchPlayerBase.h"

#include "match/Match.h"

namespace drevan {

MatchPlayerBase::MatchPlayerBase(Match& match, PlayerIndex index, PlayerData& data)
    : match(match), index(index), data(data)
{
}

void MatchPlayerBase::Think(ActionCandidateList& list)
{
    const auto& drill = match.inputs.drill;
    if (!drill || !drill(*this, list)) Controller().Think(list);
}

} // namespace drevan
