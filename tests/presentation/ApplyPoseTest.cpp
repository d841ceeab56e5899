/*
 * Plays the packaged clips on scene objects built from the rig and reads the bones back. ApplyPose
 * writes to the transforms through the map of bones, and the tests compare the outcome with the
 * simulation's SkeletonPose, with playback without blending, with overridden rotations and with
 * the place of the ball at the contact. A PoseMemory carries the blending from call to call, so a
 * clip's frames have to be played in order, with ChangeClip before the first one.
 */
#include "presentation/ApplyPose.h"
#include "animation/AnimationPackage.h"
#include "animation/SkeletonPose.h"
#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "Folders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <utility>

using namespace drevan;

namespace {

/// A model with the bones of the rig, and the clips of the game.
class ApplyPoseTest : public testing::Test {
protected:
    engine::Engine engine;
    std::optional<HumanoidRig> rig;
    AnimationDatabase database;
    // In the order of the rig's nodes, so that one index finds the same bone here, in the rig and
    // in SkeletonPose.
    std::vector<engine::SceneObject*> nodes;
    BoneTransforms bones;

    void SetUp() override
    {
        const auto package = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
        // A fatal failure in SetUp keeps the test body from running, so the tests need not check
        // the rig again.
        ASSERT_TRUE(package);
        rig = AnimationPackage::ReadRig(*package);
        ASSERT_TRUE(rig);
        database.Load(AnimationPackage::ReadClips(*package), *rig);
        for (const BodyPartRef& node : rig->Nodes()) { // parents come first
            // Looks up the parent in the list built so far; a negative index marks a node without
            // one.
            nodes.push_back(&engine.scene.Create(node.name, node.parent < 0 ? nullptr : nodes[node.parent]));
            nodes.back()->transform.SetLocalPosition(node.localPosition.ToEngineVector());
            bones[node.name] = &nodes.back()->transform;
        }
    }
};

float Distance(engine::Vector3 a, engine::Vector3 b) { return std::sqrt(Dot(a - b, a - b)); }

} // namespace

TEST_F(ApplyPoseTest, MatchesTheSimulation)
{
    SkeletonPose pose(*rig);
    const SFix yaw = SFix::FromRatio(7, 10);
    for (const HumanoidAnimation& clip : database.Animations()) {
        for (int frame = 0; frame < clip.FrameCount(); frame += 9) {
            ApplyPose(clip, {.frame = frame, .subFrameMs = 0, .yaw = yaw}, bones);
            // The simulation leaves the root where the clip has it and only turns the body.
            const engine::Vector3 shown = nodes[0]->transform.LocalPosition();
            const PlacedFrame placed{.animation = &clip, .frame = frame, .yaw = yaw};
            // Both sides are taken relative to node 0, so the comparison covers the pose and the
            // turn of the body, not where the root stands.
            const engine::Vector3 root = pose.BonePosition(0, placed).ToEngineVector();
            for (size_t i = 0; i < nodes.size(); ++i) {
                const engine::Vector3 place = pose.BonePosition(static_cast<int>(i), placed).ToEngineVector();
                ASSERT_LT(Distance(nodes[i]->transform.Position() - shown, place - root), 0.01f)
                    << clip.Name() << " frame " << frame << " " << nodes[i]->name;
            }
        }
    }
}

TEST_F(ApplyPoseTest, BlendsClipsSmoothly)
{
    using Pose = std::map<std::string, engine::Quaternion>;
    // Copies the local rotations out, because the next call overwrites the same bones. Without a
    // memory the clip is shown unblended.
    const auto posed = [&](const HumanoidAnimation& clip, int frame, PoseMemory* memory) {
        ApplyPose(clip, {.frame = frame, .subFrameMs = 0}, bones, memory);
        Pose pose;
        for (const auto& [name, bone] : bones)
            pose[name] = bone->LocalRotation();
        return pose;
    };
    PoseMemory memory;
    Pose shown, plain;
    std::map<std::string, float> turned;
    for (const HumanoidAnimation& clip : database.Animations()) { // in a row, whether they fit together or not
        memory.ChangeClip();
        for (int frame = 0; frame < 14; ++frame) {
            const Pose lastPlain = std::exchange(plain, posed(clip, frame, nullptr));
            const Pose last = std::exchange(shown, posed(clip, frame, &memory));
            for (const auto& [name, rotation] : shown) {
                // The very first frame has nothing before it to compare with.
                if (last.empty()) continue;
                const float lastTurned = std::exchange(turned[name], AngleBetween(rotation, last.at(name)));
                // In the first frame of a new clip a bone should go on turning at about its last
                // speed: after 4 degrees in the previous frame, it may turn less than 5. Later
                // frames are measured against the clip's own turn, so 4 degrees there allow less
                // than 29 while the old pose fades.
                const float own = frame == 0 ? lastTurned : AngleBetween(plain[name], lastPlain.at(name));
                const float fading = frame == 0 ? 1.0f : 25.0f; // degrees per frame while half a turn fades
                ASSERT_LT(turned[name], own + fading) << clip.Name() << " frame " << frame << " " << name;
            }
        }
        // After 14 frames the blending has to be over, and the pose is that of the clip alone.
        for (const auto& [name, rotation] : shown)
            ASSERT_LT(AngleBetween(rotation, plain[name]), 0.5f) << clip.Name() << " " << name;
    }
}

TEST_F(ApplyPoseTest, AppliesBoneOverrides)
{
    const HumanoidAnimation& clip = database.GetAnimation(0);
    const PoseMoment plain{.frame = 3, .subFrameMs = 0};
    ApplyPose(clip, plain, bones);
    // The clip's own rotation, from which the expected results for adding and for weight 0 are
    // made.
    const engine::Quaternion neck = bones["neck"]->LocalRotation();
    const engine::Quaternion turn = engine::Quaternion::FromEuler({0, 40, 0});
    const struct {
        BoneOverride by; ///< weight, rotation, and whether it is added to the clip's
        // A full weight replaces the clip's rotation, or, when added, turns the neck on top of it,
        // with the override as the left factor. Weight 0 leaves the clip as it is.
        engine::Quaternion expected;
    } cases[] = {{{1, turn, false}, turn}, {{1, turn, true}, turn * neck}, {{0, turn, false}, neck}};
    for (const auto& [by, expected] : cases) {
        const BoneOverrides overrides{{"neck", by}};
        PoseMoment moment = plain;
        // The moment only points to the overrides, so they have to live until ApplyPose returns.
        moment.overrides = &overrides;
        ApplyPose(clip, moment, bones);
        EXPECT_LT(AngleBetween(bones["neck"]->LocalRotation(), expected), 0.5f);
    }
}

TEST_F(ApplyPoseTest, MovesTheTouchingBodyPartToTheBall)
{
    constexpr float kBallRadius = 0.12f;
    constexpr int kOutOfReach = 2;
    PoseMemory memory;
    for (const HumanoidAnimation& clip : database.Animations()) { // in a row, whether they fit together or not
        const int contact = clip.properties.contactFrame;
        memory.ChangeClip();
        // Clips that are skipped below are played as well, since their last pose is what the next
        // clip blends from.
        for (int frame = 0; frame <= std::max(contact, 12); ++frame)
            ApplyPose(clip, {.frame = frame, .subFrameMs = 0}, bones, &memory);
        if (contact <= 0 || clip.properties.failedSave == kOutOfReach) continue;

        IntVector3 ball;
        ASSERT_TRUE(clip.GetExtension("football")->TryGetPosition(contact, ball));
        const std::string& bone = clip.properties.contactBone;
        const int node = rig->FindNode(bone == "spine" ? "middle" : bone); // the parent of the chest's collider
        const BodyPartCollider& part = *std::ranges::find(rig->GetColliders(), node, &BodyPartCollider::parent);
        // Brings the ball into the space of the bone and measures from the centre of the box, so
        // that the box lies along the axes whichever way the bone is turned.
        const engine::Vector3 offset =
            nodes[node]->transform.ToLocal(ball.ToEngineVector()) - part.boxCenter.ToEngineVector();
        const engine::Vector3 size = part.boxSize.ToEngineVector();
        // How far the ball's centre lies beyond the box on one axis, or 0 within it. An offset of
        // 0.25 on a box 0.2 wide gives 0.15.
        const auto outside = [](float offset, float size) { return std::max(std::abs(offset) - size / 2, 0.0f); };
        const engine::Vector3 gap{outside(offset.x, size.x), outside(offset.y, size.y), outside(offset.z, size.z)};
        // The length of the gap is the distance from the ball's centre to the box. With 0.15, the
        // surface of the ball is 0.03 away, which passes; a ball that overlaps the box gives a
        // negative number and passes, too.
        EXPECT_LT(gap.Length() - kBallRadius, 0.05f) << clip.Name() << " with " << part.name;
    }
}
