#include "presentation/ApplyPose.h"

#include "animation/HumanoidAnimation.h"
#include "math/FixMath.h"
#include "presentation/QuaternionMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace drevan {

using engine::Quaternion;
using engine::Vector3;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

/// Two keys and where between them a time lies; above 1 when it lies behind them.
struct Interval {
    const PoseKey* from;
    const PoseKey* to;
    float weight;
};

Interval Around(const PoseTrack& track, float frame, int lastFrame)
{
    const auto& keys = track.keys;
    const auto next = std::ranges::lower_bound(keys, frame, {}, [](const PoseKey& key) { return float(key.frame); });
    if (next == keys.begin()) return {&*next, &*next, 0};
    const bool isBehind = next == keys.end();
    if (isBehind && (keys.size() == 1 || frame <= lastFrame)) return {&keys.back(), &keys.back(), 0};
    const PoseKey* to = isBehind ? &keys.back() : &*next;
    const float weight = (frame - to[-1].frame) / (to->frame - to[-1].frame);
    return {to - 1, to, weight};
}

Quaternion Facing(SFix yaw) { return Quaternion::FromEuler({0, -SFix::ToFloat(yaw) * engine::kDegrees, 0}); }

float PartOfFrame(const PoseMoment& moment)
{
    return moment.subFrameMs == -1 ? 0.5f : std::clamp(moment.subFrameMs / 10, 0.0f, 1.0f);
}

/// 1 where the clip was entered, 0 eight frames later.
float Freshness(const PoseMoment& moment)
{
    const float passed = std::clamp((moment.frame - moment.startFrame) / 8.0f, 0.0f, 1.0f);
    return std::sqrt(FixMath::SineEaseFloat(1 - passed, 1));
}

/// Goes smoothly through the keys of a clip and, in its first frames, from where the clip before left the bone.
Quaternion OnWay(const HumanoidAnimation& animation, const PoseTrack& track, const PoseMoment& moment, float frame,
                 PoseMemory::Bone& bone)
{
    constexpr int kJoinFrames = 12;
    const int contact = animation.properties.contactFrame;
    const int joinFrames = contact < 1 ? kJoinFrames : std::min(kJoinFrames, contact - moment.startFrame);
    const int joined = moment.startFrame + joinFrames;
    const bool isJoining = bone.goesOn && frame < joined && track.name != "body";

    const auto& keys = track.keys;
    const int lastKey = static_cast<int>(keys.size()) - 1;
    const auto key = [&](int i) { return keys[std::clamp(i, 0, lastKey)].pose.rotation.ToEngineQuaternion(); };
    const int lastFrame = animation.EffectiveFrameCount();
    const float at = std::min<float>(frame, lastFrame);
    const auto [from, to, weight] = Around(track, isJoining ? std::min<float>(joined, lastFrame) : at, lastFrame);
    const int next = static_cast<int>(to - keys.data());

    std::array<Quaternion, 4> row{key(next - 2), key(next - 1), key(next), key(next + 1)};
    float part = from == to ? 1 : weight;
    if (isJoining) {
        row = {bone.formerWay[0], bone.formerWay[1], Slerp(key(next - 1), key(next), part), key(next + 1)};
        part = (at - moment.startFrame + 1) / (joinFrames + 1);
    }
    for (int i = 2; i >= 0; --i)
        if (Dot(row[i], row[i + 1]) < 0) row[i] = QuaternionMath::Scale(row[i], -1);

    Quaternion rotation = QuaternionMath::SquadSpline(row[0], row[1], row[2], row[3], part);
    if (track.name.find("knee") != std::string::npos) {
        const Vector3 angles = rotation.ToEuler();
        constexpr float kAlmostStraight = -2;
        if (angles.x >= 0) rotation = Quaternion::FromEuler({kAlmostStraight, angles.y, angles.z});
    }
    bone.way = {row[1], rotation};
    return rotation;
}

/// In rad/s.
float MaxTurnSpeed(std::string_view bone)
{
    if (bone.ends_with("_ankle")) return 12 * kPi;
    if (bone.ends_with("_elbow") || bone.ends_with("_knee")) return 9 * kPi;
    return 7.5f * kPi;
}

Quaternion Smoothed(Quaternion rotation, Quaternion last, float maxSpeed, float freshness, const PoseMoment& moment)
{
    rotation = Slerp(rotation, last, std::clamp(moment.blend * freshness * 0.5f, 0.0f, 1.0f));
    const float angle = 2 * std::acos(std::min(std::abs(Dot(rotation, last)), 1.0f));
    const float limit = maxSpeed * (0.1f + 0.9f * (1 - freshness)) * moment.elapsedMs / 1000;
    return angle > limit ? Slerp(last, rotation, limit / angle) : rotation;
}

Quaternion Overridden(Quaternion rotation, const BoneOverride& by)
{
    const Quaternion goal = by.additive ? by.rotation * rotation : by.rotation;
    const float weight = std::clamp(by.weight, 0.0f, 1.0f);
    const float side = Dot(rotation, goal) < 0 ? -1.0f : 1.0f;
    using Math = QuaternionMath;
    return Math::Normalized(Math::Add(Math::Scale(rotation, 1 - weight), Math::Scale(goal, weight * side)));
}

Quaternion BoneRotation(const HumanoidAnimation& animation, const PoseTrack& track, const PoseMoment& moment,
                        PoseMemory* memory)
{
    PoseMemory::Bone* bone = memory ? &memory->bones[track.name] : nullptr;
    Quaternion rotation;
    if (track.keys.empty()) {
        // stays at rest
    } else if (bone) {
        rotation = OnWay(animation, track, moment, moment.frame + std::max(moment.subFrameMs, 0.0f) / 10, *bone);
    } else {
        const auto [from, to, weight] =
            Around(track, moment.frame + PartOfFrame(moment), animation.EffectiveFrameCount());
        rotation = Slerp(from->pose.rotation.ToEngineQuaternion(), to->pose.rotation.ToEngineQuaternion(), weight);
    }
    const bool isBody = track.name == "body";
    if (isBody) rotation = QuaternionMath::Normalized(Facing(moment.yaw) * rotation);
    if (moment.overrides) {
        const auto by = moment.overrides->find(track.name);
        if (by != moment.overrides->end()) rotation = Overridden(rotation, by->second);
    }
    if (!bone) return rotation;
    if (moment.smooth && bone->isDrawn && moment.elapsedMs > 0)
        rotation = Smoothed(rotation, bone->drawn, MaxTurnSpeed(track.name), isBody ? Freshness(moment) : 0, moment);
    bone->isDrawn = true;
    bone->drawn = rotation;
    return rotation;
}

Vector3 RootPosition(const HumanoidAnimation& animation, const PoseTrack& track, const PoseMoment& moment,
                     PoseMemory* memory)
{
    Vector3 position;
    if (!track.keys.empty()) {
        const auto [from, to, weight] =
            Around(track, moment.frame + PartOfFrame(moment), animation.EffectiveFrameCount());
        const Vector3 start = from->pose.position.ToEngineVector();
        position = start + (to->pose.position.ToEngineVector() - start) * weight;
    }
    position = (moment.rootOnPath ? Vector3{0, position.y, 0} : Facing(moment.yaw) * position) + moment.offset;
    if (!memory) return position;

    const float freshness = Freshness(moment);
    if (moment.smooth && moment.elapsedMs > 0 && freshness > 0.01f) {
        const float last = memory->root.y;
        const float height = std::lerp(position.y, last, moment.blend * freshness * 0.5f);
        const float maxSpeed = animation.properties.outgoingSpecialState.empty() ? 2.8f : 6.0f;
        const float maxRise = maxSpeed * moment.elapsedMs / 1000;
        position.y = std::lerp(height, std::clamp(height, last - maxRise, last + maxRise), freshness);
    }
    memory->root = position;
    return position;
}

} // namespace

void PoseMemory::ChangeClip()
{
    for (auto& [name, bone] : bones) {
        bone.formerWay = bone.way;
        bone.goesOn = true;
    }
}

void ApplyPose(const HumanoidAnimation& animation, const PoseMoment& moment, const BoneTransforms& bones,
               PoseMemory* memory)
{
    if (const auto spine = bones.find("spine"); spine != bones.end()) spine->second->localRotation = {};
    for (const PoseTrack& track : animation.Tracks()) {
        const auto found = bones.find(track.name);
        if (found == bones.end()) continue;
        engine::Transform& bone = *found->second;
        if (track.name != "player") {
            bone.localRotation = BoneRotation(animation, track, moment, memory);
            continue;
        }
        const Vector3 position = RootPosition(animation, track, moment, memory);
        const float ease = moment.lagMs > 0 ? moment.elapsedMs / (moment.elapsedMs + moment.lagMs) : 1;
        bone.localPosition = bone.localPosition + (position - bone.localPosition) * ease;
    }
}

} // namespace drevan
