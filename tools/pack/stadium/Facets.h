#pragma once

#include "stage/Mesh.h"

#include <array>
#include <cstdint>

namespace drevan::stadium {

using Vec = engine::Vector3;
using engine::Colour;

/// The share of light that reaches a surface is in the colour's alpha; with 0 it glows by itself.
constexpr Colour Shaded(Colour c, float by) { return {c.red * by, c.green * by, c.blue * by, c.alpha}; }

/// The part of a picture that a face shows: its left, top, right and bottom edge.
struct Window {
    float left = 0, top = 0, right = 1, bottom = 1;
};

/// A mesh of flat faces, each with corners of its own.
class Facets {
public:
    /// Two lower corners, then the upper ones above them in turn. The face looks `out`, whatever their order, and
    /// shades from one colour to the other.
    void Add(const std::array<Vec, 4>& places, Vec out, Colour low, Colour high, const Window& window = {});
    void Add(const std::array<Vec, 4>& places, Vec out, Colour colour) { Add(places, out, colour, colour); }
    /// Without its floor.
    void AddBox(Vec least, Vec most, Colour colour);
    void AddRod(Vec from, Vec to, float radius, int sides, Colour colour);

    std::string Write() const { return stage::Mesh(corners, triangles).Write(); }

    std::vector<stage::Corner> corners;
    std::vector<uint32_t> triangles;
};

/// Always the same number from 0 to 1 for the same arguments.
float Chance(int a, int b = 0, int c = 0);
/// Smooth chance that repeats after that many cells.
float Noise(float x, float y, int period, int kind);

} // namespace drevan::stadium
