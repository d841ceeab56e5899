/*
 * Finds a model's bones once, at creation, and then corrects the feet after each pose. The IK
 * setters store a foot with an offset or a weight; OnLateFrame applies them in the order touch,
 * ground, air, so a later step starts from where an earlier one has left the ankle. The ground
 * step remembers a point of the world and takes over from the air step when the same foot lands.
 * The head's target is passed on to HeadLookController.
 */
#include "presentation/SHumanoidInfo.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "presentation/HeadLookController.h"
#include "presentation/ReplayEffectPosRotHold.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;

void SHumanoidInfo::OnCreate()
{
    bones.clear();
    for (size_t i = 0; i < nodes.size(); ++i) {
        nodes[i] = i == 0 ? &Object() : Object().FindBelow(kBoneNames[i]);
        // A missing bone stays null in `nodes` and gets no entry in `bones`. OnLateFrame compares
        // the two sizes to notice it.
        if (nodes[i])
            bones[std::string(kBoneNames[i])] = &nodes[i]->transform;
        else
            engine::Log::Error("The model {} has no bone {}", Object().name, kBoneNames[i]);
    }
    crossLine = Object().FindBelow("CrossLine");
    headLook = Object().GetComponent<HeadLookController>();
    replayEffectRoot = &Object().GetScene().Create("ReplayRoot", &Object());
    replayEffectRoot->AddComponent<ReplayEffectPosRotHold>(0.05f);
}

std::vector<TransformSync> SHumanoidInfo::Nodes() const
{
    std::vector<TransformSync> list;
    for (size_t i = 0; i < nodes.size(); ++i)
        if (nodes[i]) list.emplace_back(nodes[i]->transform, std::string(kBoneNames[i]));
    return list;
}

void SHumanoidInfo::GetTransforms(std::vector<SceneObject*>& list) const
{
    // The list may already hold other objects, so the rotation counts from the first one inserted
    // here. Missing bones go in as null, which keeps the positions fixed.
    const auto first = list.insert(list.end(), nodes.begin(), nodes.end());
    std::rotate(first + 2, first + 4, first + 5); // replays record "neck" before "middle" and "spine"
}

SceneObject* SHumanoidInfo::GetEffectRoot(EffectAttachPoint point) const
{
    const auto place = [](const auto& root) { return root ? root->Object() : nullptr; };
    if (point == EffectAttachPoint::root) return place(effectRoot);
    if (point == EffectAttachPoint::wings_root) return place(wingsRoot);
    // The other attach points serve as indices into `nodes`.
    const auto bone = static_cast<size_t>(point);
    return bone < nodes.size() ? nodes[bone] : nullptr;
}

void SHumanoidInfo::ShowEffectAndTalenRoot(bool show)
{
    for (auto* root : {&effectRoot, &talentRoot, &wingsRoot})
        if (*root) show ? (*root)->Show() : (*root)->Hide();
}

void SHumanoidInfo::SetTouchIK(IKSide foot, Vector3 offset)
{
    touchFoot = foot;
    touchOffset = offset;
}

void SHumanoidInfo::SetGroundIK(IKSide foot, float weight, bool force)
{
    if (!force) {
        if (foot == IKSide::None && groundFoot == foot) return;
        // Releasing needs a call in each frame: weight 1 fades in about 0.1 s, and `groundFoot`
        // stays set meanwhile so that the foot is still pulled. Once the weight is 0, the next
        // call gets past this branch and clears the foot.
        if (foot == IKSide::None && groundWeight > 0) {
            constexpr float kFadePerSecond = 10;
            groundWeight = std::max(0.0f, groundWeight - kFadePerSecond * GetEngine().clock.FrameTime());
            groundFading = true;
            return;
        }
        // Another foot, or one that was being released, gets a new place on the ground. A foot
        // that is held without a break keeps its point.
        if (foot != groundFoot || groundFading) groundPoint.reset();
        groundFading = false;
    }
    groundFoot = foot;
    groundWeight = weight;
}

void SHumanoidInfo::SetAirIK(IKSide foot, Vector3 offset)
{
    airFoot = foot;
    airOffset = offset;
}

void SHumanoidInfo::SetLookTarget(Vector3 target, float weight)
{
    if (!headLook) return;
    headLook->target = target;
    headLook->effect = weight;
}

void SHumanoidInfo::ResetIK()
{
    if (headLook) headLook->effect = 0;
    SetTouchIK(IKSide::None, {});
    SetGroundIK(IKSide::None, 0, true);
    SetAirIK(IKSide::None, {});
}

void SHumanoidInfo::OnLateFrame()
{
    // LegOf dereferences the leg's nodes without a check, so a model that lacks a bone gets no
    // corrections.
    if (bones.size() < nodes.size()) return;
    if (touchFoot != IKSide::None) MoveFoot(touchFoot, touchOffset);
    if (groundFoot != IKSide::None) HoldFootOnGround();
    if (enableAirIK && airFoot != IKSide::None) MoveFoot(airFoot, airOffset * airBias);
}

Leg SHumanoidInfo::LegOf(IKSide foot) const
{
    // Whatever is not Left counts as right, so callers must rule out None first.
    const auto thigh = foot == IKSide::Left ? EffectAttachPoint::left_thigh : EffectAttachPoint::right_thigh;
    const auto* bone = &nodes[static_cast<size_t>(thigh)]; // the knee and the ankle are the next two nodes
    return {&bone[0]->transform, &bone[1]->transform, &bone[2]->transform};
}

void SHumanoidInfo::MoveFoot(IKSide foot, Vector3 offset) const
{
    const Leg leg = LegOf(foot);
    BendLeg(leg, leg.ankle->Position() + offset);
}

void SHumanoidInfo::HoldFootOnGround()
{
    constexpr Vector3 kBallOfFoot{0, -0.08f, -0.13f}; // in the ankle's space
    const Vector3 standing = LegOf(groundFoot).ankle->ToWorld(kBallOfFoot);
    if (!groundPoint) {
        groundPoint = standing;
        if (groundFoot == airFoot) { // the foot comes down where SetAirIK has led it
            // The full offset counts here, whatever the bias. Clearing the air foot also makes
            // OnLateFrame skip its air step in this frame, which would otherwise move the foot
            // twice.
            groundPoint = *groundPoint + airOffset;
            SetAirIK(IKSide::None, {});
            airBias = 0;
        }
    }
    constexpr float kMaxOffset = 0.5f;
    // The limit applies after the weight: a foot 0.8 away moves by 0.4 at weight 0.5, but by 0.5
    // at weight 1. Height is dropped, so the pose can still lift the foot.
    Vector3 offset = (*groundPoint - standing) * groundWeight;
    offset.y = 0;
    if (offset.Length() > kMaxOffset) offset = offset.Normalized() * kMaxOffset;
    MoveFoot(groundFoot, offset);
}

engine::Routine SHumanoidInfo::HideCrossLine(float seconds)
{
    co_await engine::Seconds(seconds);
    crossLineHidePending = false;
    if (crossLine) crossLine->SetActive(false);
}

void SHumanoidInfo::ShowCrossLine()
{
    if (!crossLine || crossLine->IsActiveSelf()) return;
    crossLine->SetActive(true);
    StartRoutine(HideCrossLine(1.6f));
}

void SHumanoidInfo::DelayHideCrossLine(float seconds)
{
    // While a delayed hide is pending, further calls are dropped and the first delay stands.
    if (!crossLine || !crossLine->IsActiveSelf() || crossLineHidePending) return;
    crossLineHidePending = true;
    StartRoutine(HideCrossLine(seconds));
}

} // namespace drevan
