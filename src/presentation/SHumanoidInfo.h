#pragma once

#include "animation/EffectAttachPoint.h"
#include "animation/HumanoidAnimation.h"
#include "engine/CachedObject.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "presentation/ApplyPose.h"
#include "presentation/BendLeg.h"
#include "presentation/TransformSync.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace drevan {

class HeadLookController;

/// The displayed model of a person on the pitch: its bones by name, the places to which effects are attached, and what
/// corrects its feet and head after each pose. It belongs to the model's top object, which is also the bone "player".
/// The simulation uses the rig instead.
class SHumanoidInfo : public engine::Component {
public:
    SHumanoidInfo() : Component(engine::LateTurn::Bodies) {}

    bool enableAirIK = false; ///< SetAirIK has an effect
    int32_t DataBaseID = 0;
    int32_t TeamID = 0;

    /// The bones, in the form that ApplyPose takes.
    const BoneTransforms& Bones() const { return bones; }
    /// Each bone with its name, in the order of kBoneNames.
    std::vector<TransformSync> Nodes() const;
    /// Adds the bones in the order in which replays record them.
    void GetTransforms(std::vector<engine::SceneObject*>& list) const;

    void AddEffectRoot(engine::SceneObject& object) { effectRoot.emplace(object); }
    void AddTalentRoot(engine::SceneObject& object) { talentRoot.emplace(object); }
    void AddWingsRoot(engine::SceneObject& object) { wingsRoot.emplace(object); }
    /// Returns null if the model has no such place.
    engine::SceneObject* GetEffectRoot(EffectAttachPoint point) const;
    engine::SceneObject* GetTalentRoot() const { return talentRoot ? talentRoot->Object() : nullptr; }
    /// The parent of the player's effects in replays.
    engine::SceneObject* GetReplayEffectRoot() const { return replayEffectRoot; }
    /// Shows or hides all effects on the player, wings included.
    void ShowEffectAndTalenRoot(bool show);

    // Corrections of the feet, made after each pose in this order until they are changed.
    /// Moves a foot to the ball.
    void SetTouchIK(IKSide foot, engine::Vector3 offset);
    /// Holds a foot in its place on the ground; its heel may rise. A foot that is no longer held is released gradually,
    /// unless `force` is set.
    void SetGroundIK(IKSide foot, float weight, bool force);
    /// Moves a foot in the air to where it will come down. The bias is the share of the offset that is applied.
    void SetAirIK(IKSide foot, engine::Vector3 offset);
    void SetAirIKBias(float bias) { airBias = bias; }
    IKSide GetAirIK() const { return airFoot; }

    /// Turns the head towards a point of the world in this frame, if the model's head can turn.
    void SetLookTarget(engine::Vector3 target, float weight);
    /// Ends all corrections of feet and head.
    void ResetIK();

    /// The line on the ground along which the player aims, or null.
    engine::SceneObject* GetCrossLine() const { return crossLine; }
    /// Shows the line for a moment.
    void ShowCrossLine();
    void DelayHideCrossLine(float seconds);

    static void Describe(auto& fields)
    {
        fields.Field("enableAirIK", &SHumanoidInfo::enableAirIK)
            .Field("DataBaseID", &SHumanoidInfo::DataBaseID)
            .Field("TeamID", &SHumanoidInfo::TeamID);
    }

protected:
    void OnCreate() override;
    void OnStart() override { crossLineHidePending = false; }
    void OnLateFrame() override;

private:
    Leg LegOf(IKSide foot) const;
    void MoveFoot(IKSide foot, engine::Vector3 offset) const;
    void HoldFootOnGround();
    engine::Routine HideCrossLine(float seconds);

    std::array<engine::SceneObject*, kBoneNames.size()> nodes{};
    BoneTransforms bones;
    std::optional<engine::CachedObject> effectRoot;
    std::optional<engine::CachedObject> talentRoot;
    std::optional<engine::CachedObject> wingsRoot;
    engine::SceneObject* replayEffectRoot = nullptr;
    HeadLookController* headLook = nullptr;

    engine::SceneObject* crossLine = nullptr;
    bool crossLineHidePending = false;

    IKSide touchFoot = IKSide::None;
    engine::Vector3 touchOffset;
    IKSide groundFoot = IKSide::None;
    float groundWeight = 0;
    std::optional<engine::Vector3> groundPoint; ///< empty until the foot is down
    bool groundFading = false;
    IKSide airFoot = IKSide::None;
    engine::Vector3 airOffset;
    float airBias = 0;
};

} // namespace drevan
