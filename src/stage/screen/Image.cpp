#include "stage/screen/Image.h"

#include "engine/SceneObject.h"
#include "stage/screen/Quads.h"
#include "stage/screen/Widget.h"

#include <cmath>
#include <numbers>

namespace drevan::stage {

using engine::Vector2;

namespace {

/// Returns the filled part of an area, in fractions of its size.
Rect Filled(float fill, FillFrom from, bool isDownward)
{
    const bool isFromStart = from == FillFrom::Left || from == (isDownward ? FillFrom::Top : FillFrom::Bottom);
    const bool isAcross = from == FillFrom::Left || from == FillFrom::Right;
    const float start = isFromStart ? 0 : 1 - fill, end = isFromStart ? fill : 1;
    return isAcross ? Rect{{start, 0}, {end, 1}} : Rect{{0, start}, {1, end}};
}

/// Returns the corners of the part of a square that the hand of a clock has passed, beginning with the centre. The hand
/// starts at the top.
std::vector<Vector2> FanOf(float fill, bool isReversed, bool isDownward)
{
    const float end = std::clamp(fill, 0.0f, 1.0f) * 8; // in eighths of a turn
    std::vector<Vector2> fan{{0.5f, 0.5f}};
    const auto add = [&](float eighths) {
        const float angle = eighths * std::numbers::pi_v<float> / 4;
        const Vector2 hand{std::sin(angle) * (isReversed ? -1.0f : 1.0f),
                           std::cos(angle) * (isDownward ? -1.0f : 1.0f)};
        fan.push_back(Vector2{0.5f, 0.5f} + hand * (0.5f / std::max(std::abs(hand.x), std::abs(hand.y))));
    };
    add(0);
    for (const float corner : {1.0f, 3.0f, 5.0f, 7.0f})
        if (corner < end) add(corner);
    add(end);
    return fan;
}

} // namespace

void Image::Draw(DrawList& list)
{
    const auto* widget = Object().GetComponent<Widget>();
    if (!widget || fill <= 0 || sprite.IsUnloaded() || (sprite && !sprite->material)) return;
    const bool isDownward = widget->IsDownward();
    const Rect whole = sprite ? sprite->part : Rect{{0, 0}, {1, 1}};
    const bool isWhole = from == Vector2{0, 0} && to == Vector2{1, 1};
    Rect part{whole.At(from), whole.At(to)};
    if (!isDownward) std::swap(part.from.y, part.to.y); // textures start at the top

    Quads quads(Object().transform.WorldMatrix());
    const Bytes4 tint = ToBytes(colour);
    if (fill < 1 && fillFrom >= FillFrom::Clockwise) {
        std::vector<Vertex> fan;
        for (const Vector2 at : FanOf(fill, fillFrom == FillFrom::CounterClockwise, isDownward)) {
            const Vector2 place = widget->Area().At(at), texturePoint = part.At(at);
            fan.push_back({{place.x, place.y, 0}, {}, texturePoint.x, texturePoint.y, tint});
        }
        quads.AddFan(fan);
    } else if (fill < 1) {
        const Rect share = Filled(fill, fillFrom, isDownward);
        quads.Add({widget->Area().At(share.from), widget->Area().At(share.to)},
                  {part.At(share.from), part.At(share.to)}, tint);
    } else if (sprite && isWhole) {
        AddSliced(quads, widget->Area(), part, isDownward);
    } else {
        quads.Add(widget->Area(), part, tint);
    }
    quads.Draw(list, sprite ? *sprite->material : Material::kPlain);
}

/// Adds the picture in up to nine pieces, so that the borders keep their thickness.
void Image::AddSliced(Quads& quads, const Rect& area, const Rect& part, bool isDownward) const
{
    const auto& [left, top, right, bottom] = sprite->border;
    // Returns the four positions that separate a row or column of pieces, on the widget or in the texture.
    const auto edges = [](float from, float to, float first, float last, float length, bool isTexture) {
        const float room = std::abs(to - from);
        const float scale = isTexture ? room / length : std::min(1.0f, room / std::max(first + last, 1e-3f));
        const float sign = to < from ? -1.0f : 1.0f;
        return std::array{from, from + sign * first * scale, to - sign * last * scale, to};
    };
    const float lower = isDownward ? top : bottom, upper = isDownward ? bottom : top;
    const auto xs = edges(area.from.x, area.to.x, left, right, 0, false);
    const auto ys = edges(area.from.y, area.to.y, lower, upper, 0, false);
    const auto us = edges(part.from.x, part.to.x, left, right, sprite->size.x, true);
    const auto vs = edges(part.from.y, part.to.y, lower, upper, sprite->size.y, true);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            if (xs[column] < xs[column + 1] && ys[row] < ys[row + 1])
                quads.Add({{xs[column], ys[row]}, {xs[column + 1], ys[row + 1]}},
                          {{us[column], vs[row]}, {us[column + 1], vs[row + 1]}}, ToBytes(colour));
}

} // namespace drevan::stage
