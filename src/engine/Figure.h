#pragma once

#include "engine/Painter.h"
#include "engine/Quaternion.h"

#include <array>
#include <cstddef>

namespace drevan::engine {

/// The joints of a person, in the order in which models list them.
enum class Joint {
    Player, // the point on the ground that is moved about
    Body,   // the pelvis
    Middle,
    Spine,
    Neck,
    LeftShoulder,
    LeftElbow,
    LeftThigh,
    LeftKnee,
    LeftAnkle,
    RightShoulder,
    RightElbow,
    RightThigh,
    RightKnee,
    RightAnkle,
    Count
};

/// Where a joint is in the world. A person at rest faces -z with limbs hanging down.
struct JointPose {
    Vector3 position;
    Quaternion rotation;
};

using FigurePose = std::array<JointPose, std::size_t(Joint::Count)>;

struct FigureColours {
    Colour shirt{0.78f, 0.16f, 0.16f};
    Colour shorts{0.95f, 0.95f, 0.95f};
    Colour socks{0.78f, 0.16f, 0.16f};
    Colour boots{0.12f, 0.12f, 0.14f};
    Colour skin{0.87f, 0.67f, 0.53f};
    Colour hair{0.25f, 0.17f, 0.11f};
};

/// Adds a posed person as simple solid limbs.
void AddFigure(Painter& painter, const FigurePose& pose, const FigureColours& colours);

} // namespace drevan::engine
