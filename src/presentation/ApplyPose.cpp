/*
 * Turns one moment of a clip into bone rotations and a root position. Each track that has a bone
 * is sampled between its keys, passed through the optional PoseMemory and then, except for the
 * root, overridden. PoseMemory keeps what was drawn last, so the order of calls matters: BeginPose
 * settles the weight once per pose, and the blending calls then use it.
 */
#include "presentation/ApplyPose.h"

#include "animation/HumanoidAnimation.h"
#include "data/GameDefines.h"
#include "math/FixMath.h"

#include <algorithm>
#include <utility>

namespace drevan {

using engine::Quaternion;
using engine::Vector3;

namespace {

struct ShownPose {
    Vector3 position;
    Quaternion rotation;
};

/// Returns the bone's pose between two keys, or extrapolates beyond the last key once the clip is over. The simulation
/// does the same in fixed point, but its steps would be visible as jitter.
ShownPose Sample(const PoseTrack& track, float frame, int lastFrame)
{
    const auto& keys = track.keys;
    if (keys.empty()) return {};
    const auto at = std::ranges::lower_bound(keys, frame, {}, [](const PoseKey& key) { return float(key.frame); });
    const bool isPastEnd = at == keys.end();
    const PoseKey& to = isPastEnd ? keys.back() : *at;
    // The first key has no predecessor for the [-1] below, so its pose is held. Otherwise, with
    // keys at frames 4 and 8, frame 5 gives part 0.25, and frame 10 of a clip that ended at 8
    // gives 1.5.
    const bool isStill = at == keys.begin() || (isPastEnd && (keys.size() == 1 || frame <= lastFrame));
    const PoseKey& from = isStill ? to : (&to)[-1];
    const float part = isStill ? 0 : (frame - from.frame) / (to.frame - from.frame);
    const Vector3 start = from.pose.position.ToEngineVector();
    return {start + (to.pose.position.ToEngineVector() - start) * part,
            Slerp(from.pose.rotation.ToEngineQuaternion(), to.pose.rotation.ToEngineQuaternion(), part)};
}

// Swapping y and z mirrors the space, so the simulation's yaw changes its sign here.
Quaternion Facing(SFix yaw) { return Quaternion::FromEuler({0, -SFix::ToFloat(yaw) * engine::kDegrees, 0}); }

Quaternion Overridden(Quaternion rotation, const BoneOverride& by)
{
    return Slerp(rotation, by.additive ? by.rotation * rotation : by.rotation, std::clamp(by.weight, 0.0f, 1.0f));
}

/// Limits a knee's rotation so that the leg never bends forward.
Quaternion BentBack(Quaternion knee)
{
    constexpr float kAlmostStraight = -2;
    const Vector3 angles = knee.ToEuler();
    return angles.x < kAlmostStraight ? knee : Quaternion::FromEuler({kAlmostStraight, angles.y, angles.z});
}

} // namespace

void PoseMemory::BeginPose(const HumanoidAnimation& animation, float frame)
{
    hasChanged = std::exchange(isChanging, false);
    if (hasChanged) start = frame;
    constexpr float kFadeFrames = 12;
    // For a start at frame 3 and contact at 9, the offsets fade over 6 frames. A contact after
    // frame 15, or one already past, gives the full 12.
    const float toContact = animation.properties.contactFrame - start;
    const float fade = toContact > 0 ? std::min(toContact, kFadeFrames) : kFadeFrames;
    share = FixMath::SineEaseFloat(1 - std::clamp((frame - start) / fade, 0.0f, 1.0f), 1);
}

Quaternion PoseMemory::BlendRotation(const engine::Transform& transform, std::string_view name, Quaternion rotation)
{
    // A new bone starts with two equal rotations, so its offset is zero even if a clip starts now.
    Bone& bone = bones.try_emplace(&transform, Bone{rotation, rotation, {}}).first->second;
    if (hasChanged) { // assume that the bone would have repeated its last movement
        // Drawn at 10 and then at 14 degrees about one axis, the bone is expected at 18. If the
        // new clip says 30, the offset is -12.
        const Quaternion expected = bone.last * Inverse(bone.before) * bone.last;
        bone.offset = expected * Inverse(rotation);
    }
    if (share > 0) rotation = Slerp({}, bone.offset, share) * rotation;
    if (share > 0 && name.ends_with("_knee")) rotation = BentBack(rotation);
    // Stores the blended rotation, so a change during a fade goes on from what was drawn.
    bone.before = std::exchange(bone.last, rotation);
    return rotation;
}

float PoseMemory::BlendHeight(float rootHeight)
{
    if (hasChanged) heightOffset = height - rootHeight;
    height = rootHeight + heightOffset * share;
    return height;
}

void ApplyPose(const HumanoidAnimation& animation, const PoseMoment& moment, const BoneTransforms& bones,
               PoseMemory* memory)
{
    const float frame =
        moment.frame + (moment.subFrameMs == -1 ? 0.5f : std::clamp(moment.subFrameMs / kFrameMs, 0.0f, 1.0f));
    if (memory) memory->BeginPose(animation, frame);

    const auto place = [&](engine::Transform& root, Vector3 position) {
        position = moment.rootOnPath ? Vector3{0, position.y, 0} : Facing(moment.yaw) * position;
        position = position + moment.offset;
        if (memory) position.y = memory->BlendHeight(position.y);
        // With 10 ms elapsed and a lag of 30, the root covers a quarter of the remaining way.
        const float ease = moment.lagMs > 0 ? moment.elapsedMs / (moment.elapsedMs + moment.lagMs) : 1;
        root.SetLocalPosition(root.LocalPosition() + (position - root.LocalPosition()) * ease);
    };
    const auto turn = [&](engine::Transform& bone, const std::string& name, Quaternion rotation) {
        if (name == "body") rotation = Facing(moment.yaw) * rotation;
        if (memory) rotation = memory->BlendRotation(bone, name, rotation);
        // Overrides come after the memory, which therefore doesn't carry them into the next clip.
        if (moment.overrides)
            if (const auto by = moment.overrides->find(name); by != moment.overrides->end())
                rotation = Overridden(rotation, by->second);
        bone.SetLocalRotation(rotation);
    };

    // A clip without a spine track would otherwise leave the spine as it was last bent.
    if (const auto spine = bones.find("spine"); spine != bones.end()) spine->second->SetLocalRotation({});
    for (const PoseTrack& track : animation.Tracks()) {
        const auto bone = bones.find(track.name);
        if (bone == bones.end()) continue;
        const ShownPose pose = Sample(track, frame, animation.EffectiveFrameCount());
        if (track.name == "player")
            place(*bone->second, pose.position);
        else
            turn(*bone->second, track.name, pose.rotation);
    }
}

} // namespace drevan
