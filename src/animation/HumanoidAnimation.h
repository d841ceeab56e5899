#pragma once

#include "animation/AnimationProperties.h"
#include "animation/KeyedAnimationExtension.h"
#include "animation/PoseTrack.h"
#include "data/AnimationTag.h"
#include "data/Gait.h"
#include "math/FixMath.h"

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

class HumanoidRig;

enum class IKSide { None = 0, Left = 1, Right = 2 };

/// A range of frames in which inverse kinematics hold a foot in place.
struct IKClipRange {
    IKSide side = IKSide::None;
    int firstFrame = 0;
    int lastFrame = 0;
    float weight = 0.14f;
};

/// An animation clip of a body: a track for each bone, the path of the root over the ground, the position of the ball,
/// and the data by which clips are selected. All bodies of a match share the clips and only read them.
///
/// The body in a clip faces -y and has +x to its left. Track 0 ("player") moves the root, track 1 ("body") turns the
/// body. Positions are in 0.1 mm and velocities in 0.1 mm/s. Yaws are measured counter-clockwise from -y. Functions
/// ending in L return angles in 1/10000 rad.
class HumanoidAnimation {
public:
    AnimationProperties properties;
    std::vector<IKClipRange> ikClips;

    /// Reads a clip file. Extension tracks are only filled if they have been added before. If the file is malformed,
    /// logs an error with the line and returns false.
    bool Parse(std::string_view fileName, std::string_view text);

    const std::string& Name() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    AnimationTag AnimationType() const { return type; }
    int FrameCount() const { return frameCount; }
    int EffectiveFrameCount() const { return frameCount - 1; }
    FootSide Foot() const { return foot; }
    /// Returns the foot on which the last step ends.
    FootSide EndFootSide() const;
    /// Returns the property "idlelevel" or "priority", or 0 for any other name.
    SFix GetProperty(std::string_view property) const;

    const std::vector<PoseTrack>& Tracks() const { return tracks; }
    /// Returns the first track of that name, or null.
    const PoseTrack* FindTrack(std::string_view track) const;
    /// Adds a key, and also the track if there is none of that name. Call UpdateDerived() after the last change.
    void AddKey(std::string_view track, int frame, const BonePose& pose);
    /// Removes all keys and keeps the tracks.
    void ClearKeys();

    /// Adds an empty extension track. It replaces any other track of that name.
    void AddExtension(std::string_view extension);
    /// Returns null if there is none of that name.
    KeyedAnimationExtension* GetExtension(std::string_view extension);
    const KeyedAnimationExtension* GetExtension(std::string_view extension) const;

    // Both return false and leave the pose unchanged if there is no such track. SampleBone also returns false if the
    // track has no key at exactly that frame. Past the end of the clip the last movement continues.
    bool SampleBone(std::string_view track, int frame, BonePose& pose) const;
    bool SampleBoneAtTime(std::string_view track, SFix timeMs, BonePose& pose) const;
    BonePose SampleTrack(const PoseTrack& track, int frame) const;
    BonePose SampleTrackAtTime(const PoseTrack& track, SFix timeMs) const;

    /// Mirrors the clip, and swaps left and right in all names.
    void Mirror();
    /// Returns "left_foot" for "right_foot" and vice versa. Names without a side are returned unchanged.
    static std::string MirrorSideName(std::string side);
    /// If the clip starts at rest, rotates it so that the body faces forward at the start.
    void NormalizeStartYaw();

    // Start and end of the clip. A speed key is the standard speed of the gait that the actual speed belongs to.
    int64_t StartSpeedKey() const { return derived.startSpeedKey; }
    int64_t EndSpeedKey() const { return derived.endSpeedKey; }
    SFix StartSpeed() const { return FixMath::Unscaled(derived.startSpeedKey); } ///< the speed key in m/s
    SFix EndSpeed() const { return FixMath::Unscaled(derived.endSpeedKey); }
    IntVector3 StartVelocity() const { return derived.startVelocity; }
    IntVector3 EndVelocity() const { return derived.endVelocity; }
    IntVector3 EndRootOffset() const { return derived.endRootOffset; }
    /// Returns the position of the root on the ground in each frame.
    const std::vector<IntVector3>& RootPath() const { return derived.rootPath; }
    SFix StartYaw() const { return derived.startYaw; }
    int64_t StartYawL() const { return derived.startYawL; }
    /// Returns the direction in which the root moves at the end. If the clip ends at rest, it is where the body faces.
    SFix EndMoveAngle() const { return derived.endMoveAngle; }
    int64_t EndMoveAngleL() const { return derived.endMoveAngleL; }
    /// Returns how far the body is turned away from its direction of movement at the end; 0 if the clip ends at rest.
    SFix EndYawOffset() const { return derived.endYawOffset; }
    int64_t EndYawOffsetL() const { return derived.endYawOffsetL; }
    IntVector3 StartFacing() const { return derived.startFacing; }
    IntVector3 EndMoveDirection() const { return derived.endMoveDirection; }
    IntVector3 EndYawOffsetDirection() const { return derived.endYawOffsetDirection; }
    IntVector3 EndFacing() const { return derived.endFacing; }
    /// Equals EndFacing except for rounding, since it is calculated in two rotations.
    IntVector3 EndBodyDirection() const { return derived.endBodyDirection; }
    /// Returns the angle from StartFacing() to EndBodyDirection().
    int64_t BodyTurnL() const { return derived.bodyTurnL; }
    /// Returns the angle from EndFacing() back to StartFacing().
    int64_t BackTurnL() const { return derived.backTurnL; }
    /// True if the root's path determines where the body faces, and not the body track. This applies to some saves.
    bool FacesAlongPath() const { return derived.facesAlongPath; }
    /// Recalculates everything about the start and the end of the clip from its keys.
    void UpdateDerived();

    /// Sets SnappedEndDirection() to the one of the given directions that is nearest to EndMoveDirection().
    void SnapEndDirection(std::span<const IntVector3> directions);
    IntVector3 SnappedEndDirection() const { return snappedEndDirection; }

    /// Calculates the positions and velocities of the ankles in all frames before the contact with the ball.
    void PrecomputeAnkles(const HumanoidRig& rig);
    // Only for frames before the contact frame.
    IntVector3 AnklePosition(bool left, int frame) const { return Ankle(left).positions[frame]; }
    IntVector3 AnkleVelocity(bool left, int frame) const { return Ankle(left).velocities[frame]; }

private:
    struct Derived {
        int64_t startSpeedKey = 0;
        int64_t endSpeedKey = 0;
        IntVector3 startVelocity;
        IntVector3 endVelocity;
        IntVector3 endRootOffset;
        std::vector<IntVector3> rootPath;
        SFix startYaw;
        int64_t startYawL = 0;
        SFix endMoveAngle;
        int64_t endMoveAngleL = 0;
        SFix endYawOffset;
        int64_t endYawOffsetL = 0;
        IntVector3 startFacing;
        IntVector3 endMoveDirection;
        IntVector3 endYawOffsetDirection;
        IntVector3 endFacing;
        IntVector3 endBodyDirection;
        int64_t bodyTurnL = 0;
        int64_t backTurnL = 0;
        bool facesAlongPath = false;
    };
    struct AnklePath {
        std::vector<IntVector3> positions;
        std::vector<IntVector3> velocities;
    };
    friend class AnimationReader;

    const AnklePath& Ankle(bool left) const { return left ? leftAnkle : rightAnkle; }

    std::string name;
    AnimationTag type = AnimationTag::empty;
    FootSide foot = FootSide::Right;
    int frameCount = 0;
    std::vector<PoseTrack> tracks;
    std::map<std::string, KeyedAnimationExtension, std::less<>> extensions;
    Derived derived;
    IntVector3 snappedEndDirection;
    AnklePath leftAnkle;
    AnklePath rightAnkle;
};

} // namespace drevan
