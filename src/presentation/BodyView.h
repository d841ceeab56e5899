#pragma once

#include "match/bodies/SHumanoidBase.h"
#include "presentation/ApplyPose.h"
#include "presentation/PersonModel.h"

#include <string>

namespace drevan {

class MatchPlayerBase;

/// Shows one person of a running match. Copies the visible state of the body at each hand-over, and poses the model for
/// any moment between the last two.
class BodyView {
public:
    BodyView(engine::SceneObject& parent, const MatchPlayerBase& person);

    /// Forgets the last movements, because another match begins.
    void Forget()
    {
        latest = {};
        shownUntil = keepsKitUntil = 0;
    }
    /// Copies the person's state at a hand-over. `time` is match time in ms. Returns true if the person got another
    /// model.
    bool BeginVisualTick(const MatchPlayerBase& person, uint64_t time);
    /// Poses the model for the given match time in ms, and turns the head towards the ball.
    void ApplyPose(double time, engine::Vector3 ball);

    /// Replaces a bone's rotation or adds to it, until the weight is set to 0.
    void SetBoneOverride(const std::string& bone, float weight, engine::Quaternion rotation, bool isAdditive);
    /// Lets feet and head follow the clip alone.
    void ResetIK();

    SHumanoidInfo& Info() const { return *info; }
    engine::SceneObject& Object() const;
    bool IsOnPitch() const { return latest.isOnPitch; }
    /// Hides the person, even while he is on the pitch.
    void SetHidden(bool on) { isHidden = on; }

private:
    /// The visible state of a person at one hand-over.
    struct Moment {
        uint64_t time = 0;
        AnimationPlayState play;
        bool isOnPitch = false;
        float speed = 0; ///< m/s
        // The frame in which a foot meets the ball, and how far the foot then has to be from its place in the clip
        int32_t contactFrame = -1;
        engine::Vector3 touchOffset;
    };

    /// Turns the head towards the ball, and further the longer the ball stays in front of the person.
    void UpdateLookWeight(const MatchPlayerBase& person, int32_t ticks);
    /// Raises the arms of a player who has just scored.
    void UpdateArms(const MatchPlayerBase& person, int32_t ticks);
    void UpdateFeet(const Moment& shown, float frame);
    /// True if the person isn't posed in this frame. On slow machines, people far from play are posed only in every
    /// other frame, half of them at a time.
    bool SkipsPose() const;

    engine::SceneObject& parent;
    SHumanoidInfo* info;
    bool isKeeper;
    bool isHidden = false;
    Moment previous, latest;
    uint64_t shownUntil = 0;    ///< match time in ms; a little after he left the pitch
    uint64_t keepsKitUntil = 0; ///< match time in ms until which he keeps his kit; a little after his role changed
    bool isFar = false;         ///< far from play
    bool isPoseDue;             ///< his pose is due in this frame even if he is far from play

    // The pose that was drawn last
    PoseMemory memory;
    BoneOverrides boneOverrides;
    const HumanoidAnimation* shownClip = nullptr;
    uint64_t shownStart = 0;
    double shownTime = 0; ///< match time in ms
    float lookWeight = 0;
    float armsRaised = 0; ///< from 0 to 1
};

} // namespace drevan
