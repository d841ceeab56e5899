#pragma once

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

} // namespace drevan::engine
