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

/// A frame of a clip and where in the world its body stands.
struct PlacedFrame {
    const HumanoidAnimation* animation = nullptr;
    int frame = 0;
    SFix yaw{};
    std::optional<IntVector3> position{}; ///< of the root on the ground; without it the root moves with the clip
    IntVector3 scale = IntVector3::One;
    bool inPlace = false; ///< the root stays above the origin and the body upright, so limbs are seen from the body

    friend bool operator==(const PlacedFrame&, const PlacedFrame&) = default;
};

/// Where the bones of one body are, in fixed point, so that ball contacts come out the same on every machine. A bone is
/// worked out when it is first asked for and kept until another frame is asked for. The animation has to outlive this.
class SkeletonPose {
public:
    explicit SkeletonPose(const HumanoidRig& rig);

    /// The place of a bone, by its position in the rig's nodes.
    const SMatrix4x4& BoneMatrix(int node, const PlacedFrame& placed);
    /// All 0 when the rig has no such bone.
    const SMatrix4x4& BoneMatrix(std::string_view bone, const PlacedFrame& placed);
    IntVector3 BonePosition(int node, const PlacedFrame& placed);

    /// As seen from a body that stands upright at the origin and faces forward.
    IntVector3 AnklePosition(bool left, const HumanoidAnimation& animation, int frame);
    /// A third of the ankle's way over the two frames around this one; serves to compare poses.
    IntVector3 AnkleVelocity(bool left, const HumanoidAnimation& animation, int frame);

private:
    const SMatrix4x4& Bone(int node);
    SMatrix4x4 LocalMatrix(int node) const;

    const HumanoidRig& rig;
    PlacedFrame posed;
    std::vector<SMatrix4x4> matrices; ///< by node
    std::vector<uint8_t> known;       ///< by node: the matrix belongs to `posed`
};

} // namespace drevan
