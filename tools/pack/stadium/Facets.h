#pragma once

#include "stage/Mesh.h"

#include <array>
#include <cstdint>

namespace drevan::stadium {

using Vec = engine::Vector3;
using engine::Colour;

/// Darkens or brightens a colour. Its alpha stays: that is the share of light which reaches the surface, or 0 if it
/// glows.
constexpr Colour Shaded(Colour c, float by) { return {c.red * by, c.green * by, c.blue * by, c.alpha}; }

/// The part of a picture that a face shows: its left, top, right and bottom edge.
struct Window {
    float left = 0, top = 0, right = 1, bottom = 1;
};

/// A mesh of flat faces, each with vertices of its own.
class Facets {
public:
    /// Adds a face: its two lower vertices, then the upper ones, going round. The face looks `out`, whatever the order
    /// of its vertices, and its colour changes from `low` to `high`.
    void Add(const std::array<Vec, 4>& places, Vec out, Colour low, Colour high, const Window& window = {});
    void Add(const std::array<Vec, 4>& places, Vec out, Colour colour) { Add(places, out, colour, colour); }
    /// Adds a box without a floor.
    void AddBox(Vec least, Vec most, Colour colour);
    void AddRod(Vec from, Vec to, float radius, int sides, Colour colour);

    std::string Write() const { return stage::Mesh(vertices, triangles).Write(); }

    std::vector<stage::Vertex> vertices;
    std::vector<uint32_t> triangles;
};

/// Returns a random number from 0 to 1, which is always the same for the same arguments.
float Chance(int a, int b = 0, int c = 0);
/// Returns smooth noise from 0 to 1 at a place, in cells. It repeats after `period` cells, and each `kind` has its own
/// pattern.
float Noise(float x, float y, int period, int kind);

} // namespace drevan::stadium
