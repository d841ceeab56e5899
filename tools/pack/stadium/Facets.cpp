/*
 * Builds meshes from flat faces and supplies repeatable randomness. AddBox and AddRod break their
 * shapes into faces for Add, which appends four vertices and six indices to the shared arrays.
 * Noise blends the Chance values at the corners of a grid cell, and neither keeps state between
 * calls.
 */
#include "Facets.h"

#include <cmath>
#include <numbers>

namespace drevan::stadium {

void Facets::Add(const std::array<Vec, 4>& places, Vec out, Colour low, Colour high, const Window& window)
{
    const auto first = uint32_t(vertices.size());
    for (int i = 0; i < 4; ++i)
        vertices.push_back({places[i], out.Normalized(), i == 0 || i == 3 ? window.left : window.right,
                            i < 2 ? window.bottom : window.top, stage::ToBytes(i < 2 ? low : high)});
    // The triangles wind so that the cross product of their edges points against `out`. Corners
    // (0,0,0), (1,0,0), (1,1,0) give +z, so with `out` +z the order is swapped and with -z it
    // stays.
    const bool isReversed = Dot(Cross(places[1] - places[0], places[2] - places[0]), out) > 0;
    for (const uint32_t vertex : isReversed ? std::array{0, 2, 1, 0, 3, 2} : std::array{0, 1, 2, 0, 2, 3})
        triangles.push_back(first + vertex);
}

void Facets::AddBox(Vec a, Vec b, Colour colour)
{
    // Heights come from a.y and b.y; the y of `from` and `to` is ignored. The fixed directions
    // need `a` to be the lesser corner.
    const auto wall = [&](Vec from, Vec to, Vec out) {
        Add({Vec{from.x, a.y, from.z}, {to.x, a.y, to.z}, {to.x, b.y, to.z}, {from.x, b.y, from.z}}, out, colour);
    };
    wall({a.x, 0, a.z}, {b.x, 0, a.z}, {0, 0, -1});
    wall({a.x, 0, b.z}, {b.x, 0, b.z}, {0, 0, 1});
    wall({a.x, 0, a.z}, {a.x, 0, b.z}, {-1, 0, 0});
    wall({b.x, 0, a.z}, {b.x, 0, b.z}, {1, 0, 0});
    Add({Vec{a.x, b.y, a.z}, {b.x, b.y, a.z}, {b.x, b.y, b.z}, {a.x, b.y, b.z}}, {0, 1, 0}, colour);
}

void Facets::AddRod(Vec from, Vec to, float radius, int sides, Colour colour)
{
    const Vec along = (to - from).Normalized();
    // For a nearly upright rod, the cross product with the y axis would almost vanish, so the x
    // axis replaces it.
    const Vec right = Cross(along, std::abs(along.y) > 0.9f ? Vec{1, 0, 0} : Vec{0, 1, 0}).Normalized();
    const Vec ahead = Cross(along, right);
    const auto out = [&](float side) {
        const float angle = side * 2 * std::numbers::pi_v<float> / float(sides);
        return right * std::cos(angle) + ahead * std::sin(angle);
    };
    for (int i = 0; i < sides; ++i) {
        const Vec a = out(float(i)) * radius, b = out(float(i) + 1) * radius;
        Add({from + a, from + b, to + b, to + a}, out(float(i) + 0.5f), colour);
    }
}

float Chance(int a, int b, int c)
{
    // Unsigned arithmetic wraps around, so negative and large arguments are fine.
    uint32_t hash = uint32_t(a) * 374761393u + uint32_t(b) * 668265263u + uint32_t(c) * 2246822519u;
    hash = (hash ^ (hash >> 13)) * 1274126177u;
    return float((hash ^ (hash >> 16)) & 0xffff) / 65535;
}

float Noise(float x, float y, int period, int kind)
{
    const int column = int(std::floor(x)), row = int(std::floor(y));
    const auto smooth = [](float t) { return t * t * (3 - 2 * t); };
    const float right = smooth(x - std::floor(x)), down = smooth(y - std::floor(y));
    const auto at = [&](int i, int j) {
        // The second remainder brings negative cells into range: with period 4, -1 becomes 3.
        return Chance(((i % period) + period) % period, ((j % period) + period) % period, kind);
    };
    return std::lerp(std::lerp(at(column, row), at(column + 1, row), right),
                     std::lerp(at(column, row + 1), at(column + 1, row + 1), right), down);
}

} // namespace drevan::stadium
