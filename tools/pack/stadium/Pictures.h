#pragma once

#include "engine/Picture.h"

namespace drevan::stadium {

/// Patches in red and blades in green; both are 0.5 on average.
engine::Picture PaintGrass();
/// 16 groups of six spectators: 8 of the home side, 4 guests, 4 in plain clothes.
engine::Picture PaintCrowd();
/// A far stand of 24 by 8 spectators that repeats in both directions.
engine::Picture PaintFarCrowd();
/// A row of trees that repeats.
engine::Picture PaintTrees();
/// One mesh of a goal's net.
engine::Picture PaintNet();

} // namespace drevan::stadium
