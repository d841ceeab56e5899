#pragma once

#include "engine/Quaternion.h"
#include "engine/Transform.h"
#include "math/SFix.h"

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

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

/// How a body was drawn last. When it changes clips, it moves on from there, and the difference to the new clip fades
/// until that meets the ball.
class PoseMemory {
public:
    /// The next pose is of another clip, or of the same one from its start.
    void ChangeClip() { isChanging = !bones.empty(); }
    /// The body was put elsewhere.
    void Clear() { *this = {}; }

    // For ApplyPose: what comes next, and what to draw for each part of the clip's pose.
    void GoTo(const HumanoidAnimation& animation, float frame);
    engine::Quaternion Turn(const engine::Transform& transform, std::string_view name, engine::Quaternion rotation);
    float Raise(float rootHeight);

private:
    struct Bone {
        // The last two rotations that were drawn.
        engine::Quaternion last;
        engine::Quaternion before;
        engine::Quaternion off; ///< from the clip when that began
    };
    std::unordered_map<const engine::Transform*, Bone> bones;
    float height = 0;
    float heightOff = 0;

    bool isChanging = false; ///< with the next pose
    bool hasChanged = false; ///< with this one
    float start = 0;         ///< the frame with which this clip began
    float share = 0;         ///< of the differences that is still to be seen
};

/// A moment of a clip as it is to be drawn.
struct PoseMoment {
    int frame = 0;
    float subFrameMs = -1; ///< since the start of the frame; -1 for its middle
    SFix yaw{};
    engine::Vector3 offset{}; ///< of the root
    bool rootOnPath = false;  ///< the offset says where the root is on the ground, the clip only how high
    const BoneOverrides* overrides = nullptr;
    float elapsedMs = 10; ///< since the last pose was drawn
    float lagMs = 0;      ///< by which the root may follow later
};

/// Poses a displayed model. Without a memory it gets just the pose of the clip.
void ApplyPose(const HumanoidAnimation& animation, const PoseMoment& moment, const BoneTransforms& bones,
               PoseMemory* memory = nullptr);

} // namespace drevan
