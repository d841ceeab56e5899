/*
 * Builds a football pitch from strips and rods. AddPitch lays the grass first and the markings
 * after it, since later strips cover earlier ones. AddHalf is called once for each end and mirrors
 * everything along x with the sign of `side`, while the halfway line and the centre circle are
 * added once for both.
 */
#include "developer/Pitch.h"

#include "developer/Painter.h"
#include "presentation/PitchLines.h"

#include <cmath>
#include <numbers>

namespace drevan {

using engine::Colour;
using engine::Vector3;

namespace {

constexpr Colour kGrass{0.33f, 0.52f, 0.28f};
constexpr Colour kMownGrass{0.36f, 0.56f, 0.31f};
constexpr Colour kLineColour{0.94f, 0.95f, 0.94f};

// Grass beyond the lines, on all four sides.
constexpr float kMargin = 6;
constexpr float kGoalWidth = 7.32f;
constexpr float kGoalHeight = 2.44f;

/// Adds a part of a circle, between two angles. Its radius is that of the centre circle.
void AddArc(Painter& painter, Vector3 centre, float from, float to)
{
    constexpr float kStep = std::numbers::pi_v<float> / 24;
    const auto at = [&](float angle) {
        return centre + Vector3{std::cos(angle), 0, std::sin(angle)} * PitchLines::kCircle;
    };
    // Rounded up, so that no piece spans more than about 7.5 degrees. An arc of 106 degrees gets
    // 15 pieces of about 7.1 degrees each.
    const int pieces = int(std::ceil((to - from) / kStep));
    for (int i = 0; i < pieces; ++i)
        painter.AddStrip(at(from + (to - from) * i / pieces), at(from + (to - from) * (i + 1) / pieces),
                         PitchLines::kWidth, kLineColour);
}

// As long as it is wide, so the spot is a square of 22 cm around x.
void AddSpot(Painter& painter, float x) { painter.AddStrip({x - 0.11f, 0, 0}, {x + 0.11f, 0, 0}, 0.22f, kLineColour); }

/// Adds one half of the pitch: the one with positive x if `side` is 1, the other one if it is -1.
void AddHalf(Painter& painter, float length, float width, float side)
{
    // For a length of 105 this is 52.5 or -52.5. Subtracting `side` times a depth then moves
    // towards the middle at either end: with a depth of 16.5 the front is at 36 or -36.
    const float goalLine = side * length / 2;
    const auto line = [&](Vector3 from, Vector3 to) { painter.AddStrip(from, to, PitchLines::kWidth, kLineColour); };
    line({goalLine, 0, -width / 2}, {goalLine, 0, width / 2});
    for (const float z : {-width / 2, width / 2})
        line({0, 0, z}, {goalLine, 0, z});
    for (const auto& area : PitchLines::Areas()) {
        const float front = goalLine - side * area.depth;
        line({front, 0, -area.halfWidth}, {front, 0, area.halfWidth});
        for (const float z : {-area.halfWidth, area.halfWidth})
            line({front, 0, z}, {goalLine, 0, z});
    }

    const float spot = goalLine - side * PitchLines::SpotToGoal();
    AddSpot(painter, spot);
    const float halfAngle = PitchLines::ArcReach();
    // An angle of 0 points towards +x. The arc has to bulge towards the middle of the pitch, which
    // is -x for the goal at positive x.
    const float inward = side > 0 ? std::numbers::pi_v<float> : 0;
    AddArc(painter, {spot, 0, 0}, inward - halfAngle, inward + halfAngle);

    painter.solids.colour = kLineColour;
    // The posts stand half a goal width, 3.66 m, on either side of the middle, and the crossbar
    // joins their tops.
    for (const float z : {-kGoalWidth / 2, kGoalWidth / 2})
        painter.solids.AddRod({goalLine, 0, z}, {goalLine, kGoalHeight, z}, 0.06f);
    painter.solids.AddRod({goalLine, kGoalHeight, -kGoalWidth / 2}, {goalLine, kGoalHeight, kGoalWidth / 2}, 0.06f);
}

} // namespace

void AddPitch(Painter& painter, float length, float width)
{
    const float end = length / 2 + kMargin;
    // The strip runs along x, so its width covers z. A pitch of 105 by 68 gets grass of 117 by 80.
    painter.AddStrip({-end, 0, 0}, {end, 0, 0}, width + 2 * kMargin, kGrass);
    constexpr int kMownStrips = 9;
    // Nine mown strips alternate with nine gaps of the same size. For a length of 105 each is
    // about 5.83 wide: the first starts at -52.5, and the last ends at about 46.7, followed by a
    // gap up to the goal line.
    const float strip = length / (2 * kMownStrips);
    for (int i = 0; i < kMownStrips; ++i) {
        const float from = -length / 2 + 2 * strip * i;
        painter.AddStrip({from, 0, 0}, {from + strip, 0, 0}, width, kMownGrass);
    }
    for (const float side : {-1.0f, 1.0f})
        AddHalf(painter, length, width, side);
    painter.AddStrip({0, 0, -width / 2}, {0, 0, width / 2}, PitchLines::kWidth, kLineColour);
    AddSpot(painter, 0);
    AddArc(painter, {}, 0, 2 * std::numbers::pi_v<float>);
}

} // namespace drevan
