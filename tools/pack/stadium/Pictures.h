#pragma once

#include "engine/Picture.h"
#include "Facets.h"

namespace drevan::stadium {

/// Patches in red and blades in green; both are 0.5 on average.
engine::Picture PaintGrass();
/// Four groups of six spectators, one below the other, each once as they sit and once as they cheer. That share of them
/// wears the two colours.
engine::Picture PaintCrowd(int kind, Colour first, Colour second, float share);
/// A far stand of 24 by 8 spectators that repeats in both directions.
engine::Picture PaintFarCrowd(Colour first, Colour second);
/// A row of trees that repeats.
engine::Picture PaintTrees();
/// One mesh of a goal's net.
engine::Picture PaintNet();

} // namespace drevan::stadium
