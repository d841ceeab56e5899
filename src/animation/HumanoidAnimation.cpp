/*
 * Stores a clip's keyed tracks, samples them, mirrors the clip to the other side and condenses it
 * into values that describe its start and end. Tracks have roles by position: the first is the
 * root with the movement, the second the body with the yaw. UpdateDerived computes `derived` from
 * the tracks, type and name. Mirror and NormalizeStartYaw call it after their changes, but AddKey
 * and ClearKeys don't, so `derived` is out of date after those until the next call.
 * SnapEndDirection and PrecomputeAnkles build on this data and come last.
 */
#include "animation/HumanoidAnimation.h"

#include "animation/AnimationDatabase.h"
#include "animation/SkeletonPose.h"
#include "math/FixMath.h"
#include "math/GameLog.h"

#include <algorithm>
#include <array>

namespace drevan {

namespace {

using Keys = std::vector<PoseKey>;

SFix Yaw(const PoseKey& key) { return key.pose.rotation.ToEuler().z; }
int64_t YawL(const PoseKey& key) { return key.pose.rotation.ToEulerL().z; }

SFix WrapAngle(SFix angle) { return FixMath::WrapSFix(-SFix::kPi, SFix::kPi, angle); }
// Functions ending in L calculate in whole 1/10000 rad, the others in SFix radians.
int64_t WrapAngleL(int64_t angle) { return FixMath::Wrap(-FixMath::kPiL, FixMath::kPiL, angle); }

// Returns the flattened movement per 100 frames. Multiplying before dividing keeps small
// movements: 3 units in 10 frames give 30 instead of 0. The two keys must have different frames.
IntVector3 RootVelocity(const PoseKey& from, const PoseKey& to)
{
    return ((to.pose.position - from.pose.position) * 100 / (to.frame - from.frame)).Flat();
}

/// An angle that points almost straight back could be to the left or to the right, so it gets the side to which the
/// body is turned. `limits` are the lowest angle, the range of angles that stay as they are, and the highest angle.
int64_t OnSideOfBody(int64_t angle, int64_t bodyYaw, const std::array<int64_t, 4>& limits)
{
    const auto& [right, aheadRight, aheadLeft, left] = limits;
    if (FixMath::InRange(angle, aheadRight, aheadLeft)) return angle;
    const int side = FixMath::SignNonZeroL(bodyYaw);
    // With the limits of MoveAngleL and a body turned to the positive side, 31300 is clamped to
    // 31101, and -30500, on the other side, becomes 31101 as well.
    return FixMath::SignNonZeroL(angle) == side ? FixMath::Clamp(angle, right, left) : side * left;
}

/// Returns the yaw of a movement.
SFix MoveAngle(IntVector3 movement, SFix bodyYaw)
{
    const auto part = [](int hundredths) { return (SFix::kPi * SFix::FromRatio(hundredths, 100)).rawValue; };
    const SFix angle = AnimationDatabase::DirectionToYaw(movement.Heading());
    return SFix::FromRaw(OnSideOfBody(angle.rawValue, bodyYaw.rawValue, {part(-99), part(-95), part(95), part(99)}));
}

int64_t MoveAngleL(IntVector3 movement, int64_t bodyYaw)
{
    const int64_t angle = AnimationDatabase::DirectionToYawL(movement.HeadingL());
    // The same limits as in MoveAngle, 0.99 and 0.95 of pi, as whole 1/10000 rad.
    return OnSideOfBody(angle, bodyYaw, {-31101, -29845, 29845, 31101});
}

// For such a clip that ends at rest, UpdateDerived takes the end direction from the path covered
// instead of the body's yaw. "trunk_holdball_close" rules out only the "idle" and "090" case, not
// "holdball_front".
bool EndsFacingAlongPath(AnimationTag type, std::string_view name)
{
    const auto has = [name](std::string_view part) { return name.find(part) != name.npos; };
    return type == AnimationTag::deflect &&
           (has("holdball_front") || (has("idle") && has("090") && !has("trunk_holdball_close")));
}

// Returns null for an unknown key and, unlike operator[], adds no entry. As the map's type is
// deduced, a const map gives a pointer to const, so both versions of GetExtension can use this.
auto* FindValue(auto& map, std::string_view key)
{
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// The search goes on behind the inserted text, so a replacement is never replaced again. `from`
// must not be empty, or the loop wouldn't end.
std::string Replaced(std::string text, std::string_view from, std::string_view to)
{
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

} // namespace

FootSide HumanoidAnimation::EndFootSide() const
{
    if (!FixMath::IsOdd(properties.steps)) return foot;
    return foot == FootSide::Left ? FootSide::Right : FootSide::Left;
}

// Only these two properties can be read by name. For others, the 0 returned looks the same as a
// real 0; only the log tells them apart.
SFix HumanoidAnimation::GetProperty(std::string_view property) const
{
    if (property == "idlelevel") return properties.idleLevel;
    if (property == "priority") return properties.priority;
    GameLog::Log("unknown variable {0}", property);
    return 0;
}

const PoseTrack* HumanoidAnimation::FindTrack(std::string_view track) const
{
    const auto found = std::ranges::find(tracks, track, &PoseTrack::name);
    return found == tracks.end() ? nullptr : &*found;
}

// The frame count follows the highest key: keys at 0 and 24 make 25 frames. New tracks are
// appended, so the order in which tracks get their first key decides which one is the root and
// which the body.
void HumanoidAnimation::AddKey(std::string_view track, int frame, const BonePose& pose)
{
    frameCount = std::max(frameCount, frame + 1);
    auto found = std::ranges::find(tracks, track, &PoseTrack::name);
    if (found == tracks.end()) found = tracks.insert(tracks.end(), {std::string(track), {}});
    found->SetKey(frame, pose);
}

// The tracks themselves stay, so root and body keep their positions when new keys are added.
void HumanoidAnimation::ClearKeys()
{
    for (PoseTrack& track : tracks)
        track.keys.clear();
    frameCount = 0;
}

// An extension that already has this name is replaced by an empty one.
void HumanoidAnimation::AddExtension(std::string_view extension)
{
    extensions.insert_or_assign(std::string(extension), KeyedAnimationExtension());
}

KeyedAnimationExtension* HumanoidAnimation::GetExtension(std::string_view extension)
{
    return FindValue(extensions, extension);
}

const KeyedAnimationExtension* HumanoidAnimation::GetExtension(std::string_view extension) const
{
    return FindValue(extensions, extension);
}

// The result tells whether the track has a key at exactly this frame. Between keys it's false
// although the pose has been set; without the track, the pose stays unchanged.
bool HumanoidAnimation::SampleBone(std::string_view track, int frame, BonePose& pose) const
{
    const PoseTrack* found = FindTrack(track);
    if (!found) return false;
    pose = SampleTrack(*found, frame);
    return found->HasKeyAt(frame);
}

// Unlike in SampleBone, the result only tells whether the track exists.
bool HumanoidAnimation::SampleBoneAtTime(std::string_view track, SFix timeMs, BonePose& pose) const
{
    const PoseTrack* found = FindTrack(track);
    if (found) pose = SampleTrackAtTime(*found, timeMs);
    return found;
}

BonePose HumanoidAnimation::SampleTrack(const PoseTrack& track, int frame) const
{
    return track.Sample(frame * kFrameMs, frameCount * kFrameMs);
}

// Passes the effective length of the clip, whereas SampleTrack passes the plain frame count.
BonePose HumanoidAnimation::SampleTrackAtTime(const PoseTrack& track, SFix timeMs) const
{
    return track.Sample(timeMs, EffectiveFrameCount() * kFrameMs);
}

void HumanoidAnimation::Mirror()
{
    name += "_mirror";
    foot = foot == FootSide::Right ? FootSide::Left : FootSide::Right;
    for (PoseTrack& track : tracks) {
        // Only the left tracks look for a partner. If the right ones did too, each pair would be
        // swapped twice and end up unchanged.
        if (!track.name.starts_with("left")) continue;
        const auto partner = std::ranges::find(tracks, Replaced(track.name, "left", "right"), &PoseTrack::name);
        if (partner != tracks.end()) std::swap(track.keys, partner->keys);
    }
    for (PoseTrack& track : tracks) {
        for (PoseKey& key : track.keys) {
            BonePose& pose = key.pose;
            // A reflection that flips x negates x in a position, but y and z in a rotation. Only
            // the root's position and the other tracks' rotations are changed.
            if (&track == &tracks.front())
                pose.position.x = -pose.position.x;
            else
                pose.rotation = {pose.rotation.x, -pose.rotation.y, -pose.rotation.z, pose.rotation.w};
        }
    }
    for (auto& [key, extension] : extensions)
        extension.Mirror();
    for (IKClipRange& clip : ikClips)
        clip.side = clip.side == IKSide::Left ? IKSide::Right : IKSide::Left;
    for (std::string AnimationProperties::*side :
         {&AnimationProperties::touchFoot, &AnimationProperties::outgoingRetainState,
          &AnimationProperties::outgoingSpecialState, &AnimationProperties::incomingRetainState,
          &AnimationProperties::incomingSpecialState})
        properties.*side = MirrorSideName(std::move(properties.*side));
    for (IntVector3* direction :
         {&properties.ballDirection, &properties.incomingBallDirection, &properties.bumpDirection})
        direction->x = -direction->x;
    // The snapped end direction and the ankle paths aren't part of `derived`, so they have to be
    // computed after mirroring.
    UpdateDerived();
}

// Changes only names that start with a side: "left_elbow" becomes "right_elbow", while an empty
// name is returned as it is.
std::string HumanoidAnimation::MirrorSideName(std::string side)
{
    if (side.starts_with("left")) return Replaced(std::move(side), "left", "right");
    if (side.starts_with("right")) return Replaced(std::move(side), "right", "left");
    return side;
}

// Turns a clip that starts at rest so that its body starts at yaw 0; a start yaw of 0.3 means a
// turn of -0.3. Clips that start in motion stay as they are. The first update supplies the speed
// and the yaw, the last one renews the values after the turn.
void HumanoidAnimation::NormalizeStartYaw()
{
    UpdateDerived();
    if (derived.startSpeedKey != 0 || tracks.size() < 2) return;
    const SFix turn = -derived.startYaw;
    const IntQuaternion rotation = IntQuaternion::FromAngleAxis(turn, SVector3::SV001);
    for (PoseKey& key : tracks[0].keys)
        key.pose.position.RotateXY(turn);
    for (PoseKey& key : tracks[1].keys)
        key.pose.rotation = rotation * key.pose.rotation;
    for (auto& [key, extension] : extensions)
        extension.RotateYaw(turn);
    for (IntVector3* direction :
         {&properties.ballDirection, &properties.incomingBallDirection, &properties.bumpDirection})
        direction->RotateXY(turn);
    UpdateDerived();
}

void HumanoidAnimation::UpdateDerived()
{
    // Takes the place of a missing track, so that the code below only has to test for too few
    // keys.
    static const Keys kNone;
    const Keys& root = tracks.empty() ? kNone : tracks[0].keys;
    const Keys& body = tracks.size() < 2 ? kNone : tracks[1].keys;

    // Filled from scratch and moved into `derived` at the end, so no old values remain, such as
    // earlier entries of rootPath.
    Derived d;
    d.facesAlongPath = EndsFacingAlongPath(type, name);
    IntVector3 lastMovement;
    if (root.size() > 1) {
        const PoseKey& last = root.back();
        const PoseKey& beforeLast = root[root.size() - 2];
        d.startVelocity = RootVelocity(root[0], root[1]);
        d.endVelocity = RootVelocity(beforeLast, last);
        d.endRootOffset = (last.pose.position - root[0].pose.position).Flat();
        lastMovement = last.pose.position - beforeLast.pose.position;
    }
    if (!tracks.empty()) {
        for (int frame = 0; frame < frameCount; ++frame)
            d.rootPath.push_back(SampleTrack(tracks[0], frame).position.Flat());
    }
    d.startSpeedKey = AnimationDatabase::SpeedKey(d.startVelocity.Length());
    d.endSpeedKey = AnimationDatabase::SpeedKey(d.endVelocity.Length());

    SFix endYaw;
    int64_t endYawL = 0;
    if (!body.empty()) {
        d.startYaw = WrapAngle(Yaw(body.front()));
        d.startYawL = WrapAngleL(YawL(body.front()));
        endYaw = Yaw(body.back());
        endYawL = YawL(body.back());
    }
    // Has to be set before the branch for clips that end at rest, which measures an angle from it.
    d.startFacing = IntVector3::NegAxisY.RotatedXY(d.startYaw);

    // In motion, the last stretch of the path gives the direction, and the offset is how far the
    // body is turned from it. At rest, the body's yaw is the direction and the offset stays 0.
    if (d.endSpeedKey != 0) {
        d.endMoveAngle = MoveAngle(lastMovement, endYaw);
        d.endMoveAngleL = MoveAngleL(lastMovement, endYawL);
        if (!body.empty()) {
            d.endYawOffset = WrapAngle(endYaw - d.endMoveAngle);
            d.endYawOffsetL = WrapAngleL(endYawL - d.endMoveAngleL);
        }
    } else {
        d.endMoveAngle = WrapAngle(endYaw);
        d.endMoveAngleL = WrapAngleL(endYawL);
        if (d.facesAlongPath) d.endMoveAngle = -IntVector3::SignedAngleXY(d.startFacing, d.endRootOffset.Normalized());
    }
    d.endMoveDirection = IntVector3::NegAxisY.RotatedXY(d.endMoveAngle);
    d.endYawOffsetDirection = IntVector3::NegAxisY.RotatedXY(d.endYawOffset);
    // The sum restores the body's yaw: an end yaw of 0.5 with a move angle of 0.2 has the offset
    // 0.3, and 0.3 + 0.2 is 0.5 again.
    d.endFacing = IntVector3::NegAxisY.RotatedXY(d.endYawOffset + d.endMoveAngle);
    d.endBodyDirection = d.endMoveDirection.RotatedXY(d.endYawOffset);
    d.bodyTurnL = IntVector3::SignedAngleXYL(d.endBodyDirection, d.startFacing);
    d.backTurnL = IntVector3::SignedAngleXYL(d.startFacing, d.endFacing);
    derived = std::move(d);
}

// Picks the direction with the largest dot product; of equal ones, the first wins. As `best`
// starts at -1, directions that point away from the clip's end direction don't count, and if all
// do, the first in the list stays. An empty list gives zero.
void HumanoidAnimation::SnapEndDirection(std::span<const IntVector3> directions)
{
    int64_t best = -1;
    snappedEndDirection = directions.empty() ? IntVector3::Zero : directions.front();
    for (const IntVector3& direction : directions) {
        const int64_t dot = IntVector3::Dot(direction, derived.endMoveDirection);
        if (dot <= best) continue;
        best = dot;
        snappedEndDirection = direction;
    }
}

// Covers the frames before the contact, so contactFrame has to be set first. If it's 0 or -1, both
// paths end up empty.
void HumanoidAnimation::PrecomputeAnkles(const HumanoidRig& rig)
{
    SkeletonPose pose(rig);
    for (const bool left : {true, false}) {
        AnklePath& path = left ? leftAnkle : rightAnkle;
        path = {};
        for (int frame = 0; frame < properties.contactFrame; ++frame) {
            path.positions.push_back(pose.AnklePosition(left, *this, frame));
            path.velocities.push_back(pose.AnkleVelocity(left, *this, frame));
        }
    }
}

} // namespace drevan
