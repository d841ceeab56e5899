#pragma once

namespace drevan {

/// The speed class of a body or of an animation.
enum class Gait { Idle = 0, Dribble = 1, Walk = 2, Sprint = 3 };

/// A foot, or the side of the body that it belongs to.
enum class FootSide { Left = 0, Right = 1 };

} // namespace drevan
