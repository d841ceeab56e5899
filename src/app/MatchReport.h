#pragma once

#include <cstdint>

namespace drevan {

class MatchDataManager;

/// Lets the computer play the match that the scripts have prepared against itself, as fast as it goes, and prints what
/// came of it: of one match the result, of several the figures over all. Match n has the seed `seed` + n. False when
/// there is nothing to play with.
bool ReportMatches(const MatchDataManager& manager, uint32_t seed, int32_t matches);

} // namespace drevan
