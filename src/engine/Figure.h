#pragma once

#include "engine/Quaternion.h"

#include <array>
#include <cstddef>

namespace drevan::engine {

/// The joints of a person, in the order in which models list them.
enum class Joint {
    Player, // the point on the ground by which the person is moved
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

/// A joint's position and rotation in the world. A person at rest faces -z with hanging arms.
struct JointPose {
    Vector3 position;
    Quaternion rotation;
};

using FigurePose = std::array<JointPose, std::size_t(Joint::Count)>;

} // namespace drevan::engine
