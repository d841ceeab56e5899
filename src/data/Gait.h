#pragma once

namespace drevan {

/// The speed class of a body or of an animation.
enum class Gait { Idle = 0, Dribble = 1, Walk = 2, Sprint = 3 };

/// A foot, and the side of the body it stands for.
enum class FootSide { Left = 0, Right = 1 };

} // namespace drevan
