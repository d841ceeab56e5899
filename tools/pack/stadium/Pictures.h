#pragma once

#include "engine/Picture.h"
#include "Facets.h"

namespace drevan::stadium {

/// Paints the structure of grass: patches in the red channel and blades in the green one, both 0.5 on average.
engine::Picture PaintGrass();
/// Paints four groups of six spectators, one below the other, each first sitting and then cheering. `share` of them
/// wear the two colours. Each `kind` has other people.
engine::Picture PaintCrowd(int kind, Colour first, Colour second, float share);
/// Paints a distant stand of 24 by 8 spectators, which repeats in both directions.
engine::Picture PaintFarCrowd(Colour first, Colour second);
/// Paints a row of trees, which repeats.
engine::Picture PaintTrees();
/// Paints one mesh of a goal net.
engine::Picture PaintNet();

} // namespace drevan::stadium
