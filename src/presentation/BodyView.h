#pragma once

#include "match/bodies/SHumanoidBase.h"
#include "presentation/ApplyPose.h"
#include "presentation/PersonModel.h"

#include <string>

namespace drevan {

class MatchPlayerBase;

/// Shows one person of a running match. It copies at each hand-over what there is to see of his body, and poses his
/// model as he was at any moment between the last two.
class BodyView {
public:
    BodyView(engine::SceneObject& parent, const MatchPlayerBase& person);

    /// Another match has begun: how he moved in the last one is over.
    void Forget()
    {
        latest = {};
        shownUntil = dressedUntil = 0;
    }
    /// At a hand-over; the time is that of the match in ms. True when he has got another model.
    bool BeginVisualTick(const MatchPlayerBase& person, uint64_t time);
    /// Poses the model as it was at that time, and has it look at the ball.
    void ApplyPose(double time, engine::Vector3 ball);

    /// Gives a bone another rotation, or turns it further, until its weight is 0.
    void SetBoneOverride(const std::string& bone, float weight, engine::Quaternion rotation, bool isAdditive);
    /// Lets feet and head go.
    void ResetIK();

    SHumanoidInfo& Info() const { return *info; }
    engine::SceneObject& Object() const;
    bool IsOnPitch() const { return latest.isOnPitch; }
    /// Leaves him out of the picture, wherever he is.
    void SetHidden(bool on) { isHidden = on; }

private:
    /// What there is to see of him at a hand-over.
    struct Moment {
        uint64_t time = 0;
        AnimationPlayState play;
        bool isOnPitch = false;
        float speed = 0; ///< m/s
        // Where a foot has to go beside its clip, to meet the ball
        int32_t contactFrame = -1;
        engine::Vector3 touchOffset;
    };

    /// The ball draws his eyes the more the longer he has had it before him.
    void UpdateLookWeight(const MatchPlayerBase& person, int32_t ticks);
    /// Who has scored runs with his arms up.
    void UpdateArms(const MatchPlayerBase& person, int32_t ticks);
    void UpdateFeet(const Moment& shown, float frame);
    /// On a slow machine those far from the play are posed for every other picture only, half of them each time.
    bool IsLeftOut() const;

    engine::SceneObject& parent;
    SHumanoidInfo* info;
    bool isKeeper;
    bool isHidden = false;
    Moment previous, latest;
    uint64_t shownUntil = 0;   ///< in ms of the match; a little longer than he is on the pitch
    uint64_t dressedUntil = 0; ///< as he is; a little longer than he has that role
    bool isFar = false;        ///< from the play
    bool isHisTurn;            ///< to be posed though he is far

    // How he was drawn last
    PoseMemory memory;
    BoneOverrides boneOverrides;
    const HumanoidAnimation* shownClip = nullptr;
    uint64_t shownStart = 0;
    double shownTime = 0; ///< of the match in ms
    float lookWeight = 0;
    float armsRaised = 0; ///< up to 1
};

} // namespace drevan
