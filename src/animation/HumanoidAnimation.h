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

/// Frames in which a foot is held where it stands.
struct IKClipRange {
    IKSide side = IKSide::None;
    int firstFrame = 0;
    int lastFrame = 0;
    float weight = 0.14f;
};

/// One clip of a moving body: a track for each bone, the way of the root over the ground, the place of the ball and
/// what selection has to know. All bodies of a match share the clips and only read them.
///
/// A body in a clip faces -y and has +x to its left. Track 0 ("player") moves the root, track 1 ("body") turns the
/// body. Positions are in 0.1 mm, velocities in 0.1 mm/s, yaws are measured from -y, counter-clockwise. Functions
/// ending in L give angles in 1/10000 rad.
class HumanoidAnimation {
public:
    AnimationProperties properties;
    std::vector<IKClipRange> ikClips;

    /// Reads a clip file. Only those extension tracks are filled that have been added before. False when the file is
    /// malformed; the log then names the file and the line.
    bool Parse(std::string_view fileName, std::string_view text);

    const std::string& Name() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    AnimationTag AnimationType() const { return type; }
    int FrameCount() const { return frameCount; }
    int EffectiveFrameCount() const { return frameCount - 1; }
    FootSide Foot() const { return foot; }
    /// The foot on which the last step ends.
    FootSide EndFootSide() const;
    /// "idlelevel" or "priority"; any other name gives 0.
    SFix GetProperty(std::string_view property) const;

    const std::vector<PoseTrack>& Tracks() const { return tracks; }
    /// The first track of that name or null.
    const PoseTrack* FindTrack(std::string_view track) const;
    /// Adds the track too when there is none of that name. UpdateDerived() has to follow the last change.
    void AddKey(std::string_view track, int frame, const BonePose& pose);
    /// Removes all keys and keeps the tracks.
    void ClearKeys();

    /// Adds an extension track without keys, in place of one that has the name.
    void AddExtension(std::string_view extension);
    /// Null when there is none of that name.
    KeyedAnimationExtension* GetExtension(std::string_view extension);
    const KeyedAnimationExtension* GetExtension(std::string_view extension) const;

    // Both are false, and the pose is left as it is, when there is no such track. SampleBone is also false when the
    // track has no key at just that frame. Past the end of the clip the last movement goes on.
    bool SampleBone(std::string_view track, int frame, BonePose& pose) const;
    bool SampleBoneAtTime(std::string_view track, SFix timeMs, BonePose& pose) const;
    BonePose SampleTrack(const PoseTrack& track, int frame) const;
    BonePose SampleTrackAtTime(const PoseTrack& track, SFix timeMs) const;

    /// Turns the clip into its mirror image, left and right exchanged in all names.
    void Mirror();
    /// "left_foot" for "right_foot" and the other way round; any other name stays.
    static std::string MirrorSideName(std::string side);
    /// Turns a clip that starts at rest so that the body faces forward at its start.
    void NormalizeStartYaw();

    // How the clip starts and ends. Speed keys are speeds rounded to their class.
    int64_t StartSpeedKey() const { return derived.startSpeedKey; }
    int64_t EndSpeedKey() const { return derived.endSpeedKey; }
    SFix StartSpeed() const { return FixMath::Unscaled(derived.startSpeedKey); } ///< m/s, of the speed class
    SFix EndSpeed() const { return FixMath::Unscaled(derived.endSpeedKey); }
    IntVector3 StartVelocity() const { return derived.startVelocity; }
    IntVector3 EndVelocity() const { return derived.endVelocity; }
    IntVector3 EndRootOffset() const { return derived.endRootOffset; }
    /// Where the root is on the ground in each frame.
    const std::vector<IntVector3>& RootPath() const { return derived.rootPath; }
    SFix StartYaw() const { return derived.startYaw; }
    int64_t StartYawL() const { return derived.startYawL; }
    /// Where the root is going at the end; where the body faces when it ends at rest.
    SFix EndMoveAngle() const { return derived.endMoveAngle; }
    int64_t EndMoveAngleL() const { return derived.endMoveAngleL; }
    /// How far a body that ends moving is turned from where it goes.
    SFix EndYawOffset() const { return derived.endYawOffset; }
    int64_t EndYawOffsetL() const { return derived.endYawOffsetL; }
    IntVector3 StartFacing() const { return derived.startFacing; }
    IntVector3 EndMoveDirection() const { return derived.endMoveDirection; }
    IntVector3 EndYawOffsetDirection() const { return derived.endYawOffsetDirection; }
    IntVector3 EndFacing() const { return derived.endFacing; }
    /// EndFacing but for its last digit, since it is reached in two turns.
    IntVector3 EndBodyDirection() const { return derived.endBodyDirection; }
    /// From StartFacing() to EndBodyDirection().
    int64_t BodyTurnL() const { return derived.bodyTurnL; }
    /// From EndFacing() back to StartFacing().
    int64_t BackTurnL() const { return derived.backTurnL; }
    /// Whether the way of the root says where the body faces, and not the body track: so it is with some saves.
    bool FacesItsWay() const { return derived.facesItsWay; }
    /// Works out all of the above from the keys.
    void UpdateDerived();

    /// Keeps the direction that is nearest to EndMoveDirection().
    void SnapEndDirection(std::span<const IntVector3> directions);
    IntVector3 SnappedEndDirection() const { return snappedEndDirection; }

    /// Works out where the ankles are until the ball is met.
    void PrecomputeAnkles(const HumanoidRig& rig);
    // For frames before the contact frame.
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
        bool facesItsWay = false;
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
