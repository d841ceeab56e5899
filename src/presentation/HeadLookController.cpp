/*
 * Bends chains of bones towards a target, starting from the current pose or the rest pose. OnStart
 * finds the bones and stores the rest directions in the space of the bone above each chain.
 * OnLateFrame saves the rotations of the held joints, bends the chains and puts those rotations
 * back. Angles and up directions carry over between frames, which makes the movement smooth, while
 * the weight drops to 0 after use, so each frame needs a new request.
 */
#include "presentation/HeadLookController.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

/// Returns the part of v that is perpendicular to the axis.
Vector3 Across(Vector3 v, Vector3 axis)
{
    const Vector3 unit = axis.Normalized();
    return v - unit * Dot(v, unit);
}

// The sign follows the axis: from x to y around z is +90 degrees. Only the parts across the axis
// count.
float AngleAroundAxis(Vector3 from, Vector3 to, Vector3 axis)
{
    from = Across(from, axis);
    to = Across(to, axis);
    return std::copysign(AngleBetween(from, to), Dot(axis, Cross(from, to)));
}

/// Returns how far a chain bends for a target at the given angle.
float Bending(const HeadLookController::BendingSegment& limits, float angle)
{
    const float size = std::abs(angle);
    const float followed = std::max(size - limits.thresholdAngleDifference, 0.0f) * std::abs(limits.bendingMultiplier);
    // With the default limits, 50 degrees give max(30, 20) = 30, 100 give max(60, 70) = 70, and
    // 120 give 90, cut to 80.
    const float bent = std::min(std::max(followed, size - limits.maxAngleDifference), limits.maxBendingAngle);
    return (angle < 0) == (limits.bendingMultiplier < 0) ? bent : -bent;
}

Quaternion ParentRotation(const SceneObject& bone)
{
    return bone.Parent() ? bone.Parent()->transform.Rotation() : Quaternion{};
}

} // namespace

SceneObject* HeadLookController::FindBone(const std::string& path) const
{
    SceneObject* bone = Object().Find(path);
    if (!bone) engine::Log::Error("The model {} has no bone {}", Object().name, path);
    return bone;
}

void HeadLookController::OnStart()
{
    chains.clear(); // a copied component still has the chains of the original's model
    heldJoints.clear();
    for (const BendingSegment& segment : segments) {
        const SceneObject* top = FindBone(segment.firstTransform);
        SceneObject* end = FindBone(segment.lastTransform);
        // A chain with a missing end is left out; the others still work.
        if (!top || !end) continue;
        Chain& chain = chains.emplace_back();
        chain.limits = segment;
        // Walks up from the end to the top, both included. The top must be an ancestor of the end,
        // or the walk goes on to the root.
        for (SceneObject* bone = end; bone; bone = bone == top ? nullptr : bone->Parent()) {
            chain.bones.push_back(bone);
            chain.restRotations.push_back(bone->transform.LocalRotation());
        }
        // Takes a direction from the model's space into that of the bone above the chain. The
        // model must be in its rest pose now.
        const Quaternion fromModel = Inverse(ParentRotation(*chain.bones.back())) * Object().transform.Rotation();
        chain.restLook = fromModel * headLookVector.Normalized();
        chain.restUp = chain.up = fromModel * headUpVector.Normalized();
    }
    for (const std::string& joint : nonAffectedJoints)
        if (SceneObject* bone = FindBone(joint)) heldJoints.push_back(bone);
}

void HeadLookController::OnLateFrame()
{
    const float seconds = GetEngine().clock.FrameTime();
    // While time stands still the request is kept.
    if (seconds == 0 || effect == 0) return;
    heldRotations.clear();
    for (const SceneObject* joint : heldJoints)
        heldRotations.push_back(joint->transform.Rotation());
    for (Chain& chain : chains)
        Bend(chain, seconds);
    // Turning a parent also turns its children, so a held parent has to be listed before its held
    // child.
    for (size_t i = 0; i < heldJoints.size(); ++i)
        heldJoints[i]->transform.SetRotation(heldRotations[i]);
    effect = 0;
}

void HeadLookController::Bend(Chain& chain, float seconds) const
{
    if (overrideAnimation)
        for (size_t i = 0; i < chain.bones.size(); ++i)
            chain.bones[i]->transform.SetLocalRotation(chain.restRotations[i]);

    const Quaternion parentRotation = ParentRotation(*chain.bones.back());
    const Vector3 toTarget = target - chain.bones.front()->transform.Position();
    const Vector3 goal = Inverse(parentRotation) * toTarget.Normalized();
    const auto share = [seconds](float perSecond) { return std::clamp(seconds * perSecond, 0.0f, 1.0f); };
    const auto follow = [&](float& angle, float wanted) {
        // Covers a share of the remaining angle: at 5 per second, a frame of 0.02 s covers a
        // tenth, and one of 0.2 s or more all of it.
        angle = std::lerp(angle, Bending(chain.limits, wanted), share(chain.limits.responsiveness));
    };
    // Follow the target by a horizontal and a vertical angle.
    follow(chain.angleH, AngleAroundAxis(chain.restLook, goal, chain.restUp));
    // The vertical angle lies between the goal and its own horizontal part, so it is independent
    // of the turn to the side.
    follow(chain.angleV, AngleAroundAxis(Across(goal, chain.restUp), goal, Cross(chain.restUp, goal)));

    // Find where the chain's end should look. Its up direction follows more slowly.
    const Vector3 look =
        Quaternion::FromAngleAxis(chain.angleH, chain.restUp) *
        (Quaternion::FromAngleAxis(chain.angleV, Cross(chain.restUp, chain.restLook)) * chain.restLook);
    const Vector3 up = Across(chain.restUp, look);
    const float turned = AngleBetween(chain.up, up) * share(5);
    // Made perpendicular to the look direction again, since that has changed since the last frame.
    chain.up = Across(Quaternion::FromAngleAxis(turned, Cross(chain.up, up)) * chain.up, look).Normalized();

    // Share the rotation out among the bones.
    const Quaternion bent = parentRotation * Quaternion::LookRotation(look, chain.up);
    const Quaternion resting = parentRotation * Quaternion::LookRotation(chain.restLook, chain.restUp);
    // The slerp from no rotation gives each bone an equal part, scaled by the weight.
    const Quaternion part = Slerp({}, bent * Inverse(resting), effect / static_cast<float>(chain.bones.size()));
    // Each bone carries those below it along, so the parts add up towards the end: with four bones
    // and full weight each turns by a quarter, and the end by the whole.
    for (SceneObject* bone : chain.bones)
        bone->transform.SetRotation(part * bone->transform.Rotation());
}

} // namespace drevan
