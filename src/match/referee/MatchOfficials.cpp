#include "match/referee/MatchOfficials.h"

#include "match/Match.h"

namespace drevan {

MatchOfficial::MatchOfficial(Match& match, PlayerIndex index, PlayerData& data, OfficialType kind)
    : MatchPlayerBase(match, index, data), body(match, *this), behaviour(match, kind)
{
    behaviour.Attach(*this);
}

MatchOfficials::MatchOfficials(Match& match)
    : match(match), data(1), officials{{{match, kFirstIndex, data, OfficialType::e_OfficialType_Referee},
                                        {match, kFirstIndex + 1, data, OfficialType::e_OfficialType_Linesman},
                                        {match, kFirstIndex + 2, data, OfficialType::e_OfficialType_Linesman}}}
{
}

} // namespace drevan
