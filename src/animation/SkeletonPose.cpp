/*
 * Calculates where the bones of a rig are in one placed frame of a clip. A request for another
 * frame only marks the cached matrices as outdated. Bone then builds the requested matrix from
 * those of its parents, which stay cached for the next bone. The ankle functions share this cache
 * and so replace the current frame too.
 */
#include "animation/SkeletonPose.h"

#include "animation/HumanoidAnimation.h"
#include "animation/HumanoidRig.h"
#include "math/SQuaternion.h"

#include <algorithm>

namespace drevan {

SkeletonPose::SkeletonPose(const HumanoidRig& rig)
    : rig(rig), matrices(rig.Nodes().size()), isCalculated(matrices.size())
{
}

const SMatrix4x4& SkeletonPose::BoneMatrix(int node, const PlacedFrame& placed)
{
    // Clips are compared by address, so a clip must keep its keys while it is the current one.
    // Matrices returned by reference are overwritten once their bone is calculated for another
    // frame.
    if (placed != current) {
        current = placed;
        std::ranges::fill(isCalculated, false);
    }
    return Bone(node);
}

const SMatrix4x4& SkeletonPose::BoneMatrix(std::string_view bone, const PlacedFrame& placed)
{
    const int node = rig.FindNode(bone);
    return node < 0 ? SMatrix4x4::Zero : BoneMatrix(node, placed);
}

IntVector3 SkeletonPose::BonePosition(int node, const PlacedFrame& placed)
{
    return IntVector3::FromSVector3(SVector3::zero * BoneMatrix(node, placed));
}

IntVector3 SkeletonPose::AnklePosition(bool left, const HumanoidAnimation& animation, int frame)
{
    const int ankle = rig.FindNode(left ? "left_ankle" : "right_ankle");
    if (ankle < 0) return {};
    return BonePosition(ankle, {.animation = &animation, .frame = frame, .inPlace = true});
}

IntVector3 SkeletonPose::AnkleVelocity(bool left, const HumanoidAnimation& animation, int frame)
{
    const int last = animation.FrameCount() - 1;
    // Frame 5 uses frames 4 and 6. At both ends of the clip the pair moves inwards, which takes at
    // least three frames.
    const int to = frame == 0 ? 2 : std::min(frame + 1, last);
    return (AnklePosition(left, animation, to) - AnklePosition(left, animation, to - 2)) / 3;
}

const SMatrix4x4& SkeletonPose::Bone(int node)
{
    SMatrix4x4& matrix = matrices[node];
    if (isCalculated[node]) return matrix;
    const int parent = rig.Nodes()[node].parent;
    matrix = LocalMatrix(node);
    // The recursion ends at the root, whose parent is -1.
    if (parent >= 0) matrix = Bone(parent) * matrix;
    isCalculated[node] = true;
    return matrix;
}

SMatrix4x4 SkeletonPose::LocalMatrix(int node) const
{
    const BodyPartRef& bone = rig.Nodes()[node];
    IntVector3 position = bone.localPosition;
    SVector3 scale = SVector3::SVOne;
    BonePose pose;
    // The result is ignored because it is also false between keys. Without a track, the bone isn't
    // rotated.
    current.animation->SampleBone(bone.name, current.frame, pose);
    if (bone.name == "body") {
        if (current.inPlace) pose.rotation = IntQuaternion::Identity;
        pose.rotation = (IntQuaternion::FromAngleAxis(current.yaw, SVector3::SV001) * pose.rotation).Normalized();
    } else if (bone.name == "player") {
        // Only the place on the ground can be overridden; the height comes from the clip in each
        // case.
        const IntVector3 ground = current.inPlace ? IntVector3::Zero : current.position.value_or(pose.position);
        position = {ground.x, ground.y, pose.position.z};
        scale = current.scale.ToSVector3();
    }
    SMatrix4x4 matrix;
    matrix.SetTRS(position.ToSVector3(), scale, pose.rotation.ToSQuaternion());
    return matrix;
}

} // namespace drevan
