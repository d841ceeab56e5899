#pragma once

#include "engine/Painter.h"

namespace drevan {

class Match;

/// Adds the ball and everybody on the pitch as they are now. Under each man lies a disc in the colour of his side that
/// is large enough to be seen from high above, with a line to where he will be in a second.
void AddMatch(engine::Painter& painter, const Match& match);

} // namespace drevan
