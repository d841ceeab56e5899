#pragma once

namespace drevan {

class Match;

/// Lets the ball bounce off the bodies that stand in its way, at most once in 150 ms.
void ResolveBallContacts(Match& match);

} // namespace drevan
