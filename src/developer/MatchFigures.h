#pragma once

namespace drevan {

class Painter;
class Match;

/// Adds the ball and everybody on the pitch as they are now. Under each man lies a disc in the colour of his side that
/// is large enough to be seen from high above, with a line to where he will be in a second.
void AddMatch(Painter& painter, const Match& match);

} // namespace drevan
