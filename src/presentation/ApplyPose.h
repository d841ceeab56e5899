#pragma once

#include "engine/Quaternion.h"
#include "engine/Transform.h"
#include "math/SFix.h"

#include <array>
#include <map>
#include <string>

namespace drevan {

class HumanoidAnimation;

/// The bones of a displayed model by the names of a clip's tracks.
using BoneTransforms = std::map<std::string, engine::Transform*, std::less<>>;

/// A rotation that takes the place of a bone's own, or is added to it.
struct BoneOverride {
    float weight = 0;
    engine::Quaternion rotation;
    bool additive = false;
};
using BoneOverrides = std::map<std::string, BoneOverride, std::less<>>;

/// What a body was last drawn like, so that it moves on from there without a jerk.
struct PoseMemory {
    struct Bone {
        bool isDrawn = false;
        engine::Quaternion drawn;
        // The last two rotations on the way of this clip, and of the clip before it when the way goes on from there.
        std::array<engine::Quaternion, 2> way;
        std::array<engine::Quaternion, 2> formerWay;
        bool goesOn = false;
    };
    std::map<std::string, Bone, std::less<>> bones;
    engine::Vector3 root;

    /// The next pose is of another clip.
    void ChangeClip();
    /// The body was put elsewhere.
    void Clear() { *this = {}; }
};

/// A moment of a clip as it is to be drawn.
struct PoseMoment {
    int frame = 0;
    float subFrameMs = -1; ///< since the start of the frame; -1 for its middle
    SFix yaw{};
    engine::Vector3 offset{}; ///< of the root
    bool rootOnPath = false;  ///< the offset says where the root is on the ground, the clip only how high
    const BoneOverrides* overrides = nullptr;

    // Only with a memory.
    bool smooth = false;  ///< limit how fast bones turn and the root rises
    int startFrame = 0;   ///< in which the clip was entered
    float elapsedMs = 10; ///< since the last pose was drawn
    float lagMs = 0;      ///< by which the root may follow later
    float blend = 1;      ///< how much the last pose counts at the start of a clip
};

/// Poses a displayed model. Without a memory it gets just the pose of the clip.
void ApplyPose(const HumanoidAnimation& animation, const PoseMoment& moment, const BoneTransforms& bones,
               PoseMemory* memory = nullptr);

} // namespace drevan
