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

/// The bones of a displayed model, by the names of the clip tracks that move them.
using BoneTransforms = std::map<std::string, engine::Transform*, std::less<>>;

/// A rotation that replaces a bone's own or is added to it.
struct BoneOverride {
    float weight = 0;
    engine::Quaternion rotation;
    bool additive = false;
};
using BoneOverrides = std::map<std::string, BoneOverride, std::less<>>;

/// Remembers how a body was drawn last. After a change of clips the body moves on from there, and the difference to the
/// new clip fades out by the time the new clip touches the ball.
class PoseMemory {
public:
    /// To be called before the first pose of another clip, or of the same clip when it starts again.
    void ChangeClip() { isChanging = !bones.empty(); }
    /// Forgets the last poses. To be called when the body jumps to another place.
    void Clear() { *this = {}; }

    // For ApplyPose: BeginPose comes first, and the others blend each rotation and the root's height into it.
    void BeginPose(const HumanoidAnimation& animation, float frame);
    engine::Quaternion BlendRotation(const engine::Transform& transform, std::string_view name,
                                     engine::Quaternion rotation);
    float BlendHeight(float rootHeight);

private:
    struct Bone {
        // The last two rotations that were drawn.
        engine::Quaternion last;
        engine::Quaternion before;
        engine::Quaternion offset; ///< from the current clip's first pose to where the last movement would have led
    };
    std::unordered_map<const engine::Transform*, Bone> bones;
    float height = 0;
    float heightOffset = 0;

    bool isChanging = false; ///< the next pose starts a clip
    bool hasChanged = false; ///< the current pose starts a clip
    float start = 0;         ///< the frame of the current clip that was drawn first
    float share = 0;         ///< weight of the offsets, from 1 down to 0
};

/// Which moment of a clip to draw, and where.
struct PoseMoment {
    int frame = 0;
    float subFrameMs = -1; ///< ms since the start of the frame; -1 for its middle
    SFix yaw{};
    engine::Vector3 offset{}; ///< added to the root's position
    bool rootOnPath = false;  ///< the offset is the root's place on the ground; the clip only gives its height
    const BoneOverrides* overrides = nullptr;
    float elapsedMs = 10; ///< time since the last pose was drawn
    float lagMs = 0;      ///< time constant with which the root follows; 0 for no delay
};

/// Poses a displayed model. Without a memory the model gets the clip's pose unblended.
void ApplyPose(const HumanoidAnimation& animation, const PoseMoment& moment, const BoneTransforms& bones,
               PoseMemory* memory = nullptr);

} // namespace drevan
