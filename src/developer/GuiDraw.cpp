/*
 * Turns axis lines, free lines and Bézier curves into plain lines on the debug screen. Curves are
 * split into short pieces that go through DrawLine, so they share its soft edges and its lower
 * limit for length.
 */
#include "developer/GuiDraw.h"

#include "engine/Engine.h"
#include "stage/screen/DebugScreen.h"

namespace drevan {

using engine::Colour;
using engine::Vector2;

void GuiDraw::DrawAxisLine(Vector2 from, Vector2 to, Colour colour) const
{
    // Any line that isn't horizontal is drawn vertically. The line fills the row or column of pixels that begins at
    // `from`, so its middle is half a pixel further.
    const bool isVertical = from.y != to.y;
    const Vector2 middle = isVertical ? Vector2{0.5f, 0} : Vector2{0, 0.5f};
    // From (10, 5) to (12, 20) the x of `to` is dropped, and the line runs from (10.5, 5) to
    // (10.5, 20).
    const Vector2 end = isVertical ? Vector2{from.x, to.y} : to;
    engine.Get<stage::DebugScreen>().Line(from + middle, end + middle, colour);
}

void GuiDraw::DrawLine(Vector2 from, Vector2 to, Colour colour, float width, bool antiAlias) const
{
    constexpr float kShortest = 0.01f;
    const Vector2 offset = to - from;
    // Comparing squares avoids a root. Lines of up to a hundredth of a pixel are skipped.
    if (offset.x * offset.x + offset.y * offset.y <= kShortest * kShortest) return;
    auto& screen = engine.Get<stage::DebugScreen>();
    if (antiAlias) { // soft edges
        Colour edge = colour;
        edge.alpha /= 2;
        // Drawn first, at twice the width and half the alpha, so that the actual line lies on top
        // of it.
        screen.Line(from, to, edge, 2 * width);
    }
    screen.Line(from, to, colour, width);
}

void GuiDraw::DrawBezier(Vector2 start, Vector2 startTangent, Vector2 end, Vector2 endTangent, Colour colour,
                         float width, bool antiAlias, int segments) const
{
    Vector2 last = start;
    // With fewer than one segment nothing is drawn, and the division by `segments` isn't reached.
    for (int i = 1; i <= segments; ++i) {
        const Vector2 next = CubicBezierPoint(start, startTangent, end, endTangent, float(i) / float(segments));
        DrawLine(last, next, colour, width, antiAlias);
        last = next;
    }
}

Vector2 GuiDraw::CubicBezierPoint(Vector2 start, Vector2 startTangent, Vector2 end, Vector2 endTangent, float t)
{
    // The tangents are positions, not offsets, because the four weights add up to 1. At t = 0.5
    // they are 1/8, 3/8, 3/8 and 1/8.
    const float u = 1 - t;
    return start * (u * u * u) + startTangent * (3 * u * u * t) + endTangent * (3 * u * t * t) + end * (t * t * t);
}

} // namespace drevan
