#include "presentation/ApplyPose.h"
#include "animation/AnimationPackage.h"
#include "animation/SkeletonPose.h"
#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;

namespace {

/// A model with the bones of the rig, and the clips of the game.
class ApplyPoseTest : public testing::Test {
protected:
    engine::Engine engine;
    std::optional<HumanoidRig> rig;
    AnimationDatabase database;
    std::vector<engine::SceneObject*> nodes;
    BoneTransforms bones;

    void SetUp() override
    {
        const auto package = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/game/scripts/quorvel/animations.morva3d");
        ASSERT_TRUE(package);
        rig = AnimationPackage::ReadRig(*package);
        ASSERT_TRUE(rig);
        database.Load(AnimationPackage::ReadClips(*package), *rig);
        for (const BodyPartRef& node : rig->Nodes()) { // parents come first
            nodes.push_back(&engine.scene.Create(node.name, node.parent < 0 ? nullptr : nodes[node.parent]));
            nodes.back()->transform.localPosition = node.localPosition.ToEngineVector();
            bones[node.name] = &nodes.back()->transform;
        }
    }
};

float Distance(engine::Vector3 a, engine::Vector3 b) { return std::sqrt(Dot(a - b, a - b)); }

float AngleBetween(engine::Quaternion a, engine::Quaternion b)
{
    return 2 * std::acos(std::min(std::abs(Dot(a, b)), 1.0f));
}

} // namespace

TEST_F(ApplyPoseTest, ShowsWhatTheSimulationKnows)
{
    SkeletonPose pose(*rig);
    const SFix yaw = SFix::FromRatio(7, 10);
    for (const HumanoidAnimation& clip : database.Animations()) {
        for (int frame = 0; frame < clip.FrameCount(); frame += 9) {
            ApplyPose(clip, {.frame = frame, .subFrameMs = 0, .yaw = yaw}, bones);
            // The simulation leaves the root where the clip has it and only turns the body.
            const engine::Vector3 shown = nodes[0]->transform.localPosition;
            const PlacedFrame placed{.animation = &clip, .frame = frame, .yaw = yaw};
            const engine::Vector3 root = pose.BonePosition(0, placed).ToEngineVector();
            for (size_t i = 0; i < nodes.size(); ++i) {
                const engine::Vector3 place = pose.BonePosition(static_cast<int>(i), placed).ToEngineVector();
                ASSERT_LT(Distance(nodes[i]->transform.Position() - shown, place - root), 0.01f)
                    << clip.Name() << " frame " << frame << " " << nodes[i]->name;
            }
        }
    }
}

TEST_F(ApplyPoseTest, ChangesClipsWithoutAJerk)
{
    constexpr float kMaxTurn = 0.38f; // in 10 ms: 12 pi rad/s, the most that an ankle does
    for (const bool smooth : {false, true}) {
        PoseMemory memory;
        std::map<std::string, engine::Quaternion> last;
        int clips = 0;
        for (const HumanoidAnimation& clip : database.Animations()) {
            if (clip.properties.contactFrame > 0) continue;
            memory.ChangeClip();
            for (int frame = 0; frame < clip.FrameCount() - 1; ++frame) {
                ApplyPose(clip, {.frame = frame, .subFrameMs = 0, .smooth = smooth}, bones, &memory);
                for (const auto& [name, bone] : bones) {
                    // Even without a limit the first pose of a clip is near the last one of the clip before.
                    const bool isNear = smooth || (frame == 0 && name != "body");
                    const float turned = clips > 0 && isNear ? AngleBetween(bone->localRotation, last[name]) : 0;
                    EXPECT_LT(turned, kMaxTurn) << clip.Name() << name;
                    last[name] = bone->localRotation;
                }
            }
            ++clips;
        }
        EXPECT_GT(clips, 100);
    }
}

TEST_F(ApplyPoseTest, LaysOverridesOverTheClip)
{
    const HumanoidAnimation& clip = database.GetAnimation(0);
    const PoseMoment plain{.frame = 3, .subFrameMs = 0};
    ApplyPose(clip, plain, bones);
    const engine::Quaternion neck = bones["neck"]->localRotation;
    const engine::Quaternion turn = engine::Quaternion::FromEuler({0, 40, 0});
    const struct {
        BoneOverride by;
        engine::Quaternion expected;
    } cases[] = {{{1, turn, false}, turn}, {{1, turn, true}, turn * neck}, {{0, turn, false}, neck}};
    for (const auto& [by, expected] : cases) {
        const BoneOverrides overrides{{"neck", by}};
        PoseMoment moment = plain;
        moment.overrides = &overrides;
        ApplyPose(clip, moment, bones);
        EXPECT_LT(AngleBetween(bones["neck"]->localRotation, expected), 0.01f);
    }
}
