/*
 * Checks SHumanoidInfo on a bare skeleton: how it finds attach points, places effects, corrects
 * the feet and shows a line for a moment. SetUp builds the bones from kBoneNames and adds the
 * component last, when everything it works on is in the scene. Most tests then change the model or
 * ask for a correction, and run a frame, because the results appear in the transforms only after
 * it. World positions of the left ankle show what became of a leg.
 */
#include "presentation/SHumanoidInfo.h"
#include "engine/Engine.h"
#include "presentation/ReplayEffectPosRotHold.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;
using engine::SceneObject;
using engine::Vector3;

namespace {

class SHumanoidInfoTest : public testing::Test {
protected:
    engine::Engine engine;
    SceneObject& model = engine.scene.Create("Model");
    SHumanoidInfo* info = nullptr;

    /// Puts all bones 0.9 m above the ground, except the knees and ankles. Thighs and shins are 0.45 m long, and the
    /// knees are bent.
    void SetUp() override
    {
        // The first name is skipped, since attach point 0 is the effect root, which a test adds
        // itself.
        for (const std::string_view name : std::span(kBoneNames).subspan(1)) {
            const bool isLower = name.ends_with("knee") || name.ends_with("ankle");
            // A knee hangs below the bone created just before it, and an ankle below its knee.
            // This relies on kBoneNames listing each leg from top to bottom without other bones in
            // between.
            SceneObject* parent = isLower ? last : &model;
            last = &engine.scene.Create(std::string(name), parent);
            last->transform.SetLocalPosition(isLower ? Vector3{0, -0.45f, 0} : Vector3{0, 0.9f, 0});
            // With the knee bent by 30 degrees, the ankle is 0.9 - 0.45 - 0.45 * cos(30°) = 0.06 m
            // above the ground. The bend also leaves the leg some room to stretch.
            if (name.ends_with("knee")) last->transform.SetLocalRotation(engine::Quaternion::FromEuler({-30, 0, 0}));
        }
        engine.scene.Create("CrossLine", &model).SetActive(false);
        info = &model.AddComponent<SHumanoidInfo>();
    }
    Vector3 LeftAnkle() const { return info->GetEffectRoot(EffectAttachPoint::left_ankle)->transform.Position(); }

private:
    SceneObject* last = nullptr;
};

// Measures the straight distance, so the tolerance of 2 mm holds for all axes together. On failure
// it prints the first vector, which is the actual one.
void ExpectNear(Vector3 a, Vector3 b)
{
    EXPECT_LT(std::sqrt(Dot(a - b, a - b)), 0.002f) << a.x << " " << a.y << " " << a.z;
}

} // namespace

TEST_F(SHumanoidInfoTest, FindsAttachPoints)
{
    // Takes a plain number, so that values outside the enumeration can be tried too. A missing
    // place gives an empty name, and joined names check several points at once.
    const auto name = [&](int point) {
        const SceneObject* place = info->GetEffectRoot(static_cast<EffectAttachPoint>(point));
        return place ? place->name : "";
    };
    EXPECT_EQ(name(0) + name(15), "");
    SceneObject& wings = engine.scene.Create("wings", &model);
    info->AddEffectRoot(engine.scene.Create("effects", &model));
    info->AddWingsRoot(wings);
    EXPECT_EQ(name(0), "effects");
    EXPECT_EQ(name(1), "body");
    EXPECT_EQ(name(14), "right_ankle");
    EXPECT_EQ(name(15), "wings");
    EXPECT_EQ(name(16) + name(17) + name(-1), "");

    info->ShowEffectAndTalenRoot(false);
    // Hiding twice must not move the effects down twice: they stay at -5000, and a single call
    // brings them back to 0.
    info->ShowEffectAndTalenRoot(false);
    EXPECT_EQ(wings.transform.LocalPosition().y, -5000); // hidden effects lie far below the ground
    info->ShowEffectAndTalenRoot(true);
    EXPECT_EQ(wings.transform.LocalPosition().y, 0);

    std::vector<SceneObject*> list;
    info->GetTransforms(list);
    // The model itself takes entry 0 and the bones follow, so a bone's index equals its attach
    // point, as with the neck at 2.
    ASSERT_EQ(list.size(), 15u);
    EXPECT_EQ(list[0], &model);
    EXPECT_EQ(list[2]->name + list[3]->name + list[4]->name + list[5]->name, "neckmiddlespineleft_shoulder");

    const std::vector<TransformSync> bones = info->Nodes();
    ASSERT_EQ(bones.size(), 15u);
    // The same numbering holds here: entry 9 is the left ankle.
    EXPECT_EQ(bones[9].Name(), "left_ankle");
    EXPECT_EQ(bones[9].EnginePosition(), LeftAnkle());
}

TEST_F(SHumanoidInfoTest, KeepsReplayedEffectsOnTheGroundUnderThePlayer)
{
    SceneObject& effects = *info->GetReplayEffectRoot();
    // The model stands 1 m high, yet the effects must appear 0.05 m above the ground.
    model.transform.SetLocalPosition({3, 1, 4});
    model.Find("body")->transform.SetLocalRotation(engine::Quaternion::FromEuler({0, 150, 0}));
    engine.Frame(0.03f);
    ExpectNear(effects.transform.Position(), {3, 0.05f, 4});

    auto& hold = *effects.GetComponent<ReplayEffectPosRotHold>();
    hold.Show(true);
    engine.Frame(0.03f);
    // The x axis of effects points to where the player faces, so they are turned by another 90 degrees.
    ExpectNear(effects.transform.Rotation() * Vector3{0, 0, 1},
               engine::Quaternion::FromEuler({0, 240, 0}) * Vector3{0, 0, 1});
    // Once released, the effects keep their offset from the model, 0.05 - 1 = -0.95, and that is
    // where they end up when the model returns to the origin.
    hold.Show(false);
    model.transform.SetLocalPosition({});
    engine.Frame(0.03f);
    ExpectNear(effects.transform.Position(), {0, -0.95f, 0}); // no longer held, so they moved down with the model
}

TEST_F(SHumanoidInfoTest, MovesAFootAsFarAsTheLegReaches)
{
    const Vector3 start = LeftAnkle();
    // The target is an offset from where the ankle would be anyway, and this one is within reach.
    info->SetTouchIK(IKSide::Left, {0.1f, 0.2f, 0.3f});
    engine.Frame(0.03f);
    ExpectNear(LeftAnkle(), start + Vector3{0.1f, 0.2f, 0.3f});

    // Five metres down is far beyond a leg of 0.9 m, so the foot goes as far as it can in that
    // direction.
    info->SetTouchIK(IKSide::Left, {0, -5, 0});
    engine.Frame(0.03f);
    // The leg starts 0.9 m above the ground, so this is the vector from there to the ankle.
    const Vector3 leg = LeftAnkle() - Vector3{0, 0.9f, 0};
    EXPECT_NEAR(std::sqrt(Dot(leg, leg)), 0.89f, 0.001f); // a leg is never stretched completely
}

TEST_F(SHumanoidInfoTest, HoldsAFootOnTheGroundAndReleasesItGradually)
{
    const Vector3 start = LeftAnkle();
    info->SetGroundIK(IKSide::Left, 1, false);
    engine.Frame(0.03f);
    ExpectNear(LeftAnkle(), start);
    // The body moves on by 0.2 m while the foot has to stay where it was first held.
    model.transform.SetLocalPosition({0, 0, 0.2f});
    engine.Frame(0.03f);
    ExpectNear(LeftAnkle(), start);
    model.transform.SetLocalPosition({0, 0, 5}); // too far away to stay
    engine.Frame(0.03f);
    EXPECT_GT(LeftAnkle().z, 4);

    model.transform.SetLocalPosition({0, 0, 0.3f});
    info->SetGroundIK(IKSide::Left, 0.8f, false);
    int frames = 0;
    // Each frame takes 10 / 30 off the weight: 0.8, 0.47, 0.13, 0. The foot moves in three frames.
    // In the fourth it rests, which ends the loop before that frame is counted. The limit of 10
    // stops a foot that never comes to rest.
    for (Vector3 last = LeftAnkle(); frames < 10; ++frames) {
        info->SetGroundIK(IKSide::None, 0, false);
        engine.Frame(1 / 30.0f);
        if (LeftAnkle() == last) break;
        last = LeftAnkle();
    }
    EXPECT_EQ(frames, 3); // the weight falls from 0.8 to 0 at 10 per second
}

TEST_F(SHumanoidInfoTest, ShowsTheCrossLineForAMoment)
{
    const SceneObject& line = *model.Find("CrossLine");
    // Counts steps of 0.1 s until the line disappears, so 16 means about 1.6 s. The limit ends the
    // test if the line stays.
    const auto shownFor = [&] {
        int frames = 0;
        for (; line.IsActive() && frames < 100; ++frames)
            engine.Frame(0.1f);
        return frames;
    };
    info->ShowCrossLine();
    EXPECT_NEAR(shownFor(), 16, 1);
    info->ShowCrossLine();
    info->DelayHideCrossLine(0.5f);
    // A later and shorter delay doesn't replace the first one: the line stays for about 0.5 s, not
    // 0.2 s.
    info->DelayHideCrossLine(0.2f);
    EXPECT_NEAR(shownFor(), 5, 1);
}
