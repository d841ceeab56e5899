/*
 * Lays out a text in pixels of painted letters and draws it as textured quads, either inside the
 * rectangle of a widget or in the world, facing the camera. Draw works out how many pixels a unit
 * covers and hands this to Arrange, which builds a new layout only if something in `request` has
 * changed. The layout, `letterSize` and `request.scale` belong together, so lengths are turned
 * back into canvas units with the scale of the request. The measuring methods go through Arrange
 * too.
 */
#include "stage/Label.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/DrawList.h"
#include "stage/screen/Quads.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace drevan::stage {

using engine::Colour;
using engine::Matrix;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float kBelowBaseLine = 0.21f; ///< share of the font size that lies below the baseline
constexpr float kLargest = 500;         ///< largest font size in pixels; any letter of it fits on a page of Lettering

/// Rounds the font size of a text in the world to one of a few steps. Otherwise its letters would have to be painted
/// again whenever the camera moves.
float SizeInWorld(float pixels)
{
    float size = 12;
    // Two steps double the size: 30 pixels pass about 12, 17 and 24 and end at 34.
    while (size < pixels && size < 192)
        size *= std::numbers::sqrt2_v<float>;
    return size;
}

/// Moves a point to the nearest edge of a pixel, so that letters are sharp.
Vector2 OnPixel(const View& view, const Matrix& frame, Vector2 point, float scale)
{
    const Vector3 seen = view.fromWorld * (frame * Vector3{point.x, point.y, 0});
    const auto off = [&](float place, float half) {
        const float pixel = (place + half) * scale;
        return (std::round(pixel) - pixel) / scale;
    };
    // The offset is measured in the view, so it changes sign if the y axis of the frame points
    // down there.
    const float up = view.fromWorld.Direction(frame.y).y < 0 ? -1.0f : 1.0f;
    return point + Vector2{off(seen.x, view.halfWidth), off(seen.y, view.halfHeight) * up};
}

float Start(Align align, float room, float length)
{
    // A text longer than its room sticks out equally on both sides with Middle: room 60 and length
    // 100 give -20.
    return align == Align::Start ? 0 : align == Align::Middle ? (room - length) / 2 : room - length;
}

Colour Multiply(Colour a, Colour b) { return {a.red * b.red, a.green * b.green, a.blue * b.blue, a.alpha * b.alpha}; }

} // namespace

void Label::Draw(DrawList& list)
{
    const View& view = list.view;
    const auto* widget = Object().GetComponent<Widget>();
    Matrix frame = Object().transform.WorldMatrix();
    const float distance = (view.fromWorld * frame.origin).z;
    if (text.empty() || distance < view.near) return;
    if (!widget) { // turn the text towards the camera
        const Matrix camera = view.fromWorld.Inverse();
        // Only the position of the object is kept; its rotation and scale have no effect.
        frame = {camera.x, camera.y, camera.z, frame.origin};
    }
    const Rect area = widget ? widget->Area() : Rect();
    const float up = widget && widget->IsDownward() ? -1 : 1;
    const float scale = view.PixelsPerMetre(distance) * frame.x.Length();
    // In the world, the scale makes the font size hit a step: 0.5 metres at 60 pixels per metre
    // are 30 pixels, painted with about 34, so the scale is about 68.
    Arrange(view.isScreen ? scale : SizeInWorld(size * scale) / size, area.Size());

    const float unit = 1 / request.scale; // size of a pixel of the painted letters
    const float rowSize = rowHeight * letterSize * unit;
    const Align vertical = widget ? down : Align::End;
    const float height = rowSize * float(layout.rows.size());
    const float top = (up > 0 ? area.to.y : area.from.y) - up * Start(vertical, area.Size().y, height);

    Quads quads(frame);
    const size_t visible = letters < 0 ? SIZE_MAX : size_t(letters);
    size_t shown = 0; // letters drawn so far
    for (size_t i = 0; i < layout.rows.size(); ++i) {
        const TextLayout::Row& row = layout.rows[i];
        // Centres the part of the letters above the baseline in the row. With font size 20 and
        // rows of 24, that part is 15.8 high, which leaves 4.1 on either side, so the first
        // baseline is 19.9 below the top.
        const float baseLine = rowSize * float(i + 1) - (rowSize - letterSize * unit * (1 - kBelowBaseLine)) / 2;
        Vector2 start{area.from.x + Start(across, area.Size().x, row.width * unit), top - up * baseLine};
        if (view.isScreen && view.isFlat) start = OnPixel(view, frame, start, scale);
        const size_t before = shown;
        // The outlines of the whole row come first, so that they don't cover neighbouring letters.
        // Both passes count from `before` and thus show the same letters.
        for (const bool isOutline : {true, false}) {
            shown = before;
            for (const TextLayout::Run& run : row.runs) {
                const Colour upper = isOutline ? outlineColour : Multiply(colour, run.colours.upper);
                const Colour lower =
                    isOutline ? outlineColour : Multiply(colourBelow.value_or(colour), run.colours.lower);
                std::span<const TextRow::Letter> seen = isOutline ? run.outline.letters : run.letters.letters;
                // The inner minimum keeps the unsigned difference from wrapping. With 5 visible
                // letters and 3 shown, a run of 4 is cut to 2; with 8 shown, to none.
                seen = seen.first(std::min(seen.size(), visible - std::min(visible, shown)));
                AddLetters(quads, list, seen, start + Vector2{run.x * unit, 0}, up * unit, upper, lower);
                shown += run.letters.letters.size();
            }
        }
    }
}

void Label::ArrangeAgain()
{
    const auto* widget = Object().GetComponent<Widget>();
    Arrange(request.scale > 0 ? request.scale : 1, widget ? widget->Area().Size() : Vector2());
}

int Label::LetterCount()
{
    ArrangeAgain();
    // Counts painted glyphs, as Draw does for `letters`, so a ligature is one letter.
    size_t count = 0;
    for (const TextLayout::Row& row : layout.rows)
        for (const TextLayout::Run& run : row.runs)
            count += run.letters.letters.size();
    return int(count);
}

Vector2 Label::TextSize()
{
    ArrangeAgain();
    return Vector2{layout.width, rowHeight * letterSize * float(layout.rows.size())} * (1 / request.scale);
}

void Label::Arrange(float scale, Vector2 room)
{
    auto& lettering = GetEngine().Get<Lettering>();
    Request newRequest{text, font,  size,    smallest,           scale, outline, rowHeight,
                       room, wraps, isPlain, lettering.Edition()};
    // Draw gets here each time, so this saves the layout work. The edition is compared too,
    // because the old layout points to pages that Lettering may have dropped.
    if (newRequest == request) return;
    request = std::move(newRequest);

    const float width = room.x * scale, height = room.y * scale;
    const auto arrange = [&](float pixels, bool isBroken) {
        letterSize = std::min(std::max(1.0f, std::round(pixels)), kLargest);
        // The small deduction keeps a rounding error from adding a pixel: 3.001 gives 3, but 3.2
        // gives 4.
        const Lettering::Look look{font.empty() ? lettering.defaultFont : font, int(letterSize),
                                   int(std::ceil(outline * scale - 0.01f))};
        layout = TextLayout(lettering, text, look, isBroken ? width : 0, isPlain);
        return layout.width <= width && float(layout.rows.size()) * rowHeight * letterSize <= height;
    };
    if (arrange(size * scale, wraps) || smallest <= 0) return;
    const float least = std::min(smallest, size) * scale;
    for (float pixels = std::min(size * scale, kLargest); pixels > least;) {
        // Each try is smaller by 7% and half a pixel, such as 40, 36.7, 33.6. The last one is
        // exactly `least`, which ends the loop.
        pixels = std::max(pixels * 0.93f - 0.5f, least);
        if (arrange(pixels, wraps)) return;
    }
    // If lines were broken all along, the layout at `least` stays, even if it doesn't fit.
    if (!wraps) arrange(least, true);
}

void Label::AddLetters(Quads& quads, DrawList& list, std::span<const TextRow::Letter> row, Vector2 start, float up,
                       Colour upper, Colour lower) const
{
    const Bytes4 high = ToBytes(upper), low = ToBytes(lower);
    const bool isDownward = up < 0;
    for (size_t i = 0; i < row.size(); ++i) {
        const auto& [page, x, y, width, height, u, v, uWidth, vHeight] = row[i];
        const float left = start.x + x * std::abs(up), right = left + width * std::abs(up);
        // A negative `up` mirrors the letter: with start.y 100, y -4, height 20 and up -0.5, the
        // bottom is at 102 and the top at 92.
        const float bottom = start.y + y * up, top = start.y + (y + height) * up;
        if (isDownward)
            quads.Add({{left, top}, {right, bottom}}, {{u, v}, {u + uWidth, v + vHeight}}, {high, high, low, low});
        else
            quads.Add({{left, bottom}, {right, top}}, {{u, v + vHeight}, {u + uWidth, v}}, {low, low, high, high});
        // One draw uses one texture, so the quads gathered so far are drawn before the page
        // changes.
        if (i + 1 == row.size() || row[i + 1].page != page) quads.Draw(list, *page);
    }
}

} // namespace drevan::stage
