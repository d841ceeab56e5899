#include "presentation/HeadLookController.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "presentation/SHumanoidInfo.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drevan;
using engine::Quaternion;
using engine::Vector3;

namespace {

/// A model that faces -z, with a head 2 m up on a neck, and an eye on the head.
class HeadLookControllerTest : public testing::Test {
protected:
    engine::Engine engine;
    engine::SceneObject& model = engine.scene.Create("model");
    engine::SceneObject& neck = engine.scene.Create("neck", &model);
    engine::SceneObject& head = engine.scene.Create("head", &neck);
    engine::SceneObject& eye = engine.scene.Create("eye", &head);
    HeadLookController& look = model.AddComponent<HeadLookController>();

    void SetUp() override
    {
        neck.transform.SetLocalPosition({0, 2, 0});
        look.segments = {{.firstTransform = "neck", .lastTransform = "neck/head"}};
        look.nonAffectedJoints = {"neck/head/eye"};
        look.overrideAnimation = true;
    }
    void LookForLong(Vector3 target)
    {
        for (int i = 0; i < 100; ++i) {
            look.target = target;
            look.effect = 1;
            engine.Frame(0.05f);
        }
    }
    Vector3 Ahead() const { return head.transform.Rotation() * Vector3{0, 0, -1}; }
};

/// Returns a point beside and above where the model looks, by the given angles in degrees.
Vector3 At(float side, float above)
{
    return Vector3{0, 2, 0} + Quaternion::FromEuler({above, side, 0}) * Vector3{0, 0, -5};
}

} // namespace

/// The head turns by 60 per cent of the angle, but at least to within 30 degrees of the target and never beyond 80.
TEST_F(HeadLookControllerTest, TurnsOnlyAsFarAsANeckCan)
{
    const struct {
        float side, above;
        float turned, raised;
    } cases[] = {{0, 0, 0, 0},    {10, 0, 6, 0},   {50, 0, 30, 0}, {-50, 0, -30, 0},
                 {100, 0, 70, 0}, {170, 0, 80, 0}, {0, 20, 0, 12}, {0, -20, 0, -12}};
    for (const auto& [side, above, turned, raised] : cases) {
        LookForLong(At(side, above));
        EXPECT_LT(AngleBetween(Ahead(), At(turned, raised) - Vector3{0, 2, 0}), 0.1f) << side << " " << above;
        EXPECT_LT(AngleBetween(eye.transform.Rotation() * Vector3{0, 0, -1}, {0, 0, -1}), 0.1f);
    }
    LookForLong(At(0, 90));
    EXPECT_FALSE(std::isnan(Ahead().x)) << "nobody can turn towards a point straight above";
}

TEST_F(HeadLookControllerTest, TurnsSmoothlyAndOnlyOnRequest)
{
    engine.Frame(0.05f);
    look.target = At(50, 0);
    look.effect = 1;
    engine.Frame(0);
    EXPECT_EQ(look.effect, 1) << "a frame without time keeps the request";
    engine.Frame(0.05f);
    EXPECT_EQ(look.effect, 0);
    const Vector3 ahead = Ahead();
    // The head will turn by 30 degrees, at five times the remaining angle per second.
    EXPECT_NEAR(AngleBetween(ahead, {0, 0, -1}), 30 * 0.05f * 5, 0.1f);
    engine.Frame(0.05f);
    EXPECT_EQ(Ahead(), ahead) << "the bones are left as they are";
}

TEST_F(HeadLookControllerTest, TakesItsRequestsFromTheModel)
{
    engine::LogCapture missingBones;
    SHumanoidInfo& info = model.AddComponent<SHumanoidInfo>();
    info.SetLookTarget({1, 2, 3}, 0.5f);
    EXPECT_EQ(look.target, (Vector3{1, 2, 3}));
    EXPECT_EQ(look.effect, 0.5f);
    info.ResetIK();
    EXPECT_EQ(look.effect, 0);
}
