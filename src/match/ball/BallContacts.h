#pragma once

#include "math/IntVector3.h"

namespace drevan {

class Match;

/// Lets the ball bounce off the bodies that stand in its way, at most once in 150 ms.
void ResolveBallContacts(Match& match);

/// How a ball leaves a body that pushes it that way, with a strength from 0 to 1.
IntVector3 DeflectedVelocity(IntVector3 velocity, IntVector3 push, SFix strength, bool bySliding);

} // namespace drevan
