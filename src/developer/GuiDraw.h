#pragma once

#include "engine/Colour.h"
#include "engine/Matrix.h"
#include "engine/Vector2.h"

namespace drevan {

namespace engine {
class Engine;
}

/// Draws lines over everything on the screen, for one frame. Positions are in pixels from the top left corner.
class GuiDraw {
public:
    explicit GuiDraw(engine::Engine& engine) : engine(engine) {}

    /// Draws a horizontal or vertical line, one pixel wide.
    void DrawAxisLine(engine::Vector2 from, engine::Vector2 to, engine::Colour colour) const;
    void DrawLine(engine::Vector2 from, engine::Vector2 to, engine::Colour colour, float width, bool antiAlias) const;
    void DrawBezier(engine::Vector2 start, engine::Vector2 startTangent, engine::Vector2 end,
                    engine::Vector2 endTangent, engine::Colour colour, float width, bool antiAlias, int segments) const;
    static engine::Vector2 CubicBezierPoint(engine::Vector2 start, engine::Vector2 startTangent, engine::Vector2 end,
                                            engine::Vector2 endTangent, float t);
    static engine::Matrix TranslationMatrix(engine::Vector3 offset) { return {.origin = offset}; }

private:
    engine::Engine& engine;
};

} // namespace drevan
