#pragma once

#include <cstdint>

namespace drevan {

class MatchData;
class MatchDataManager;

/// Lets the computer play both sides of the match that the scripts prepare, as fast as possible. Prints the result of a
/// single match, or statistics over several. Match n, counted from 0, has the seed `seed` + n. Returns false if there
/// is nothing to play with or the report can't be written; the log has the reason.
bool ReportMatches(MatchDataManager& manager, uint32_t seed, int32_t matches);

/// Prints the result of a finished match.
void PrintResult(const MatchData& data);

} // namespace drevan
