#pragma once

#include <array>
#include <string_view>

namespace drevan {

/// The points of a person to which effects can be attached. Ability files contain the numbers.
enum class EffectAttachPoint {
    root = 0,
    body = 1,
    middle = 2,
    spine = 3,
    neck = 4,
    left_shoulder = 5,
    left_elbow = 6,
    left_thigh = 7,
    left_knee = 8,
    left_ankle = 9,
    right_shoulder = 10,
    right_elbow = 11,
    right_thigh = 12,
    right_knee = 13,
    right_ankle = 14,
    wings_root = 15,
    screen = 16,
};

/// The names of a person's bones in all files, in the order of engine::Joint. From "body" on, the index of a bone is
/// also its attach point.
inline constexpr std::array<std::string_view, 15> kBoneNames = {
    "player",         "body",        "middle",      "spine",      "neck",
    "left_shoulder",  "left_elbow",  "left_thigh",  "left_knee",  "left_ankle",
    "right_shoulder", "right_elbow", "right_thigh", "right_knee", "right_ankle"};

} // namespace drevan
