#pragma once

namespace drevan {

class Match;

/// Parts the players who have run into each other, and brings some of them down.
void ResolveBodyCollisions(Match& match);

} // namespace drevan
