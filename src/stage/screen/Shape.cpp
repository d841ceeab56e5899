/*
 * Builds a filled polygon as a single fan, or a line as one rectangle for each stretch between two
 * points, with discs on top that close the gaps at the bends. All pieces go through the same Quads
 * and so are drawn with one material.
 */
#include "stage/screen/Shape.h"

#include "engine/SceneObject.h"
#include "stage/DrawList.h"
#include "stage/screen/Quads.h"

#include <cmath>
#include <numbers>

namespace drevan::stage {

using engine::Vector2;

namespace {

Vertex At(Vector2 place, Bytes4 colour) { return {{place.x, place.y, 0}, {}, 0, 0, colour}; }

} // namespace

void Shape::Draw(DrawList& list)
{
    const auto colour = [&](size_t i) {
        return colours.empty() ? Bytes4{255, 255, 255, 255} : ToBytes(colours[std::min(i, colours.size() - 1)]);
    };
    Quads quads(Object().transform.WorldMatrix());
    if (line <= 0) {
        std::vector<Vertex> fan;
        for (size_t i = 0; i < points.size(); ++i)
            fan.push_back(At(points[i], colour(i)));
        quads.AddFan(fan);
    }
    for (size_t i = 0; line > 0 && i + 1 < points.size(); ++i) {
        const Vector2 a = points[i], b = points[i + 1], along = b - a;
        const float length = std::hypot(along.x, along.y);
        // Two equal points have no direction, and the division below would be by zero.
        if (length <= 0) continue;
        // Points across the line and is half its width long: with a width of 4 and a stretch of
        // (10, 0), it is (0, 2).
        const Vector2 side = Vector2{-along.y, along.x} * (line / 2 / length);
        quads.AddFan(std::array{At(a - side, colour(i)), At(b - side, colour(i + 1)), At(b + side, colour(i + 1)),
                                At(a + side, colour(i))});
    }
    for (size_t i = 0; line > 0 && i < points.size(); ++i) { // round corners, and round ends if wanted
        if (!hasRoundEnds && (i == 0 || i + 1 == points.size())) continue;
        std::vector<Vertex> disc;
        // Twelve corners, 30 degrees apart, stand in for a circle.
        for (int k = 0; k < 12; ++k) {
            const float angle = float(k) * std::numbers::pi_v<float> / 6;
            disc.push_back(At(points[i] + Vector2{std::cos(angle), std::sin(angle)} * (line / 2), colour(i)));
        }
        quads.AddFan(disc);
    }
    quads.Draw(list, Material::kPlain);
}

} // namespace drevan::stage
