#pragma once

#include "math/IntVector3.h"

namespace drevan {

class Match;

/// Lets the ball bounce off players who are in its way, at most once in 150 ms.
void ResolveBallContacts(Match& match);

/// Returns the velocity with which a ball bounces off a body. `push` points away from the body, `strength` goes from 0
/// to 1.
IntVector3 DeflectedVelocity(IntVector3 velocity, IntVector3 push, SFix strength, bool bySliding);

} // namespace drevan
