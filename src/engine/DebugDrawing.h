#pragma once

#include "engine/Colour.h"
#include "engine/Vector3.h"

#include <string>
#include <vector>

namespace drevan::engine {

/// Lines and texts that developers draw over the game to see what it computes. They last for one frame.
struct DebugDrawing {
    struct Line {
        Vector3 from;
        Vector3 to;
        Colour colour;
    };
    /// Text in a rectangle of the screen, in pixels from the top left.
    struct Label {
        std::string text;
        float x, y, width, height;
    };

    std::vector<Line> lines;
    std::vector<Label> labels;
};

} // namespace drevan::engine
