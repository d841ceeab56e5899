#pragma once

#include "math/IntVector3.h"
#include "math/SFix.h"
#include "math/SMatrix4x4.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace drevan {

class HumanoidAnimation;
class HumanoidRig;

/// A frame of a clip, with the place of its body in the world.
struct PlacedFrame {
    const HumanoidAnimation* animation = nullptr;
    int frame = 0;
    SFix yaw{};
    std::optional<IntVector3> position{}; ///< the root's place on the ground; if absent, the root moves with the clip
    IntVector3 scale = IntVector3::One;
    bool inPlace = false; ///< keeps the body upright above the origin, so that limbs are relative to it

    friend bool operator==(const PlacedFrame&, const PlacedFrame&) = default;
};

/// The positions of one body's bones, in fixed point, so that ball contacts are identical on every machine. Bones are
/// calculated on demand and cached until another frame is requested. The animation has to outlive this object.
class SkeletonPose {
public:
    explicit SkeletonPose(const HumanoidRig& rig);

    /// Returns the world transform of a bone, given by its index in the rig's nodes.
    const SMatrix4x4& BoneMatrix(int node, const PlacedFrame& placed);
    /// Returns a matrix of zeros if the rig has no such bone.
    const SMatrix4x4& BoneMatrix(std::string_view bone, const PlacedFrame& placed);
    IntVector3 BonePosition(int node, const PlacedFrame& placed);

    /// Returns an ankle's position relative to the body, as if it stood upright at the origin and faced forward.
    IntVector3 AnklePosition(bool left, const HumanoidAnimation& animation, int frame);
    /// Returns a third of an ankle's movement over the two frames around this one. Only useful for comparing poses.
    IntVector3 AnkleVelocity(bool left, const HumanoidAnimation& animation, int frame);

private:
    const SMatrix4x4& Bone(int node);
    SMatrix4x4 LocalMatrix(int node) const;

    const HumanoidRig& rig;
    PlacedFrame current;
    std::vector<SMatrix4x4> matrices;  ///< by node
    std::vector<uint8_t> isCalculated; ///< by node: whether the matrix is that of the current frame
};

} // namespace drevan
