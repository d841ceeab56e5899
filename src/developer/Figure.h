/*
 * Declares the colours of a figure and the function that adds one to a mesh.
 */
#pragma once

#include "engine/Colour.h"
#include "engine/Figure.h"

namespace drevan {

namespace stage {
class MeshBuilder;
}

// Callers name the colours they want to change, in the order of declaration, and the others keep
// these defaults.
struct FigureColours {
    engine::Colour shirt{0.78f, 0.16f, 0.16f};
    engine::Colour shorts{0.95f, 0.95f, 0.95f};
    engine::Colour socks{0.78f, 0.16f, 0.16f};
    engine::Colour boots{0.12f, 0.12f, 0.14f};
    engine::Colour skin{0.87f, 0.67f, 0.53f};
    engine::Colour hair{0.25f, 0.17f, 0.11f};
};

/// Adds a posed person made of simple solids.
void AddFigure(stage::MeshBuilder& solids, const engine::FigurePose& pose, const FigureColours& colours);

} // namespace drevan
