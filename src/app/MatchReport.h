#pragma once

#include <cstdint>

namespace drevan {

class MatchData;
class MatchDataManager;

/// Lets the computer play the match that the scripts prepare against itself, as fast as it goes, and prints what came
/// of it: of one match the result, of several the figures over all. Match n has the seed `seed` + n. False, with an
/// error line, when there is nothing to play with or the report can't be written.
bool ReportMatches(MatchDataManager& manager, uint32_t seed, int32_t matches);

/// The result of a match that is over.
void PrintResult(const MatchData& data);

} // namespace drevan
