#pragma once

namespace drevan {

class Painter;
class Match;

/// Adds the ball and all players on the pitch in their current poses. Under each player there is a disc in the colour
/// of his shirt, which is large enough to be seen from high above. A line leads to where he will be in a second.
void AddMatch(Painter& painter, const Match& match);

} // namespace drevan
