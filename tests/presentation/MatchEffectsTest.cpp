/*
 * Drives match effects by an explicit clock in milliseconds and checks where their objects hang in
 * the scene and when they go. Apply takes a change, Advance moves the clock, and the tests then
 * count the children of a player's effect root, the ball or the screen. Two simple prefabs stand
 * in for real ones where timing and attachment matter. Further tests cover lines between players,
 * the marks of a routine, and whether each effect named by the content has a prefab.
 */
#include "presentation/MatchEffects.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "Folders.h"
#include "presentation/EffectHelper.h"
#include "presentation/ObjectPoolManager.h"
#include "presentation/PersonModel.h"
#include "presentation/SHumanoidInfo.h"
#include "presentation/TacticRouteDisplay.h"
#include "stage/effects/Particles.h"
#include "stage/motion/Animation.h"
#include "stage/Prefab.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

using namespace drevan;
using engine::SceneObject;

namespace {

constexpr PlayerIndex kOwner = 3, kOther = 14;

class MatchEffectsTest : public testing::Test {
protected:
    MatchEffectsTest()
    {
        // The root has particles and a clip, and the inactive child Finish has particles of its
        // own. This lets a test see the change from the main effect to its ending.
        engine.resources.Add("Effect/Glow", "<Object><Particles/><Clip name='turn' length='9'/>"
                                            "<Object name='Finish' active='false'><Particles/></Object></Object>");
        // The line is 35.714 m long at scale 1, so its scale tells the distance that it spans.
        engine.resources.Add("Effect/Chain", R"(<Object><Object name="Fx"><Object name="Anim">
            <Object name="X_Plan"><Line points="0 0 0, 35.714 0 0" material="Chain"/></Object>
            <Object name="X_Plan2"><Line points="0 0 0, 35.714 0 0"/></Object></Object></Object></Object>)");
        engine.resources.Add("Chain", "<Material/>");
    }

    SHumanoidInfo& AddModel(const char* name) { return CreatePersonModel(stadium, name, {}); }
    SceneObject& RootOf(const SHumanoidInfo& model) { return *model.GetEffectRoot(EffectAttachPoint::root); }
    // Moves the effects to the given time before counting, so the calls in a test have to follow
    // the order of time. Only the owner's root is counted.
    size_t CountAt(uint64_t time)
    {
        effects.Advance(time);
        return RootOf(*models[kOwner]).Children().size();
    }

    engine::LogCapture log; // takes the errors about missing bones
    engine::Engine engine;
    SceneObject &stadium = engine.scene.Create("Stadium"), &ball = engine.scene.Create("Ball");
    // The order of these members matters. AddModel needs the stadium, its errors go to the log
    // declared first, and the effects refer to the helper, the ball and findModel.
    std::map<PlayerIndex, SHumanoidInfo*> models = {{kOwner, &AddModel("A")}, {kOther, &AddModel("B")}};
    EffectHelper helper{stadium};
    // The map is searched at each call, so a test can give a player another model by replacing his
    // entry. A player without an entry, such as 4, yields null.
    const MatchEffects::FindModel findModel = [this](PlayerIndex player) {
        const auto model = models.find(player);
        return model == models.end() ? nullptr : model->second;
    };
    MatchEffects effects{helper, ball, findModel};
};

/// An effect fades out from half a second before its end until half a second after it.
TEST_F(MatchEffectsTest, EndOnTime)
{
    // The end is at 10000 + 2000 = 12000, so the fading lasts from 11500 to 12500.
    const EffectShown glow = {.name = "Glow", .player = kOwner, .ms = 2000};
    effects.Apply(glow, 10000);
    // Neither a player without a model nor an unknown name may add an object or disturb the effect
    // above.
    effects.Apply({.name = "Glow", .player = 4}, 10000);
    effects.Apply({.name = "Unknown", .player = kOwner}, 10000);
    effects.Apply({.name = "0", .player = kOwner}, 10000);                // "0" stands for no effect
    effects.Apply({.name = "Chain", .player = kOwner, .ms = 400}, 10000); // too short to be shown
    EXPECT_EQ(CountAt(10000), 1);
    // Tells whether the ending is shown. Exactly one of the two particle systems may play at a
    // time, while the animation goes on through both phases.
    const auto showsFinish = [&] {
        const SceneObject &object = *RootOf(*models[kOwner]).Children()[0], &finish = *object.Find("Finish");
        const bool isOn = finish.IsActive() && finish.GetComponent<stage::Particles>()->IsPlaying();
        EXPECT_NE(isOn, object.GetComponent<stage::Particles>()->IsPlaying());
        EXPECT_TRUE(object.GetComponent<stage::Animation>()->IsPlaying());
        return isOn;
    };
    EXPECT_EQ(CountAt(11499), 1);
    EXPECT_FALSE(showsFinish());
    EXPECT_EQ(CountAt(11500), 1) << "the last sparks are still there";
    EXPECT_TRUE(showsFinish());
    // This comes just as the fading has begun. The new end is 11500 + 1500 = 13000, so the object
    // stays until 13500.
    effects.Apply({.name = "Glow", .player = kOwner, .ms = 1500}, 11500);
    EXPECT_FALSE(showsFinish()) << "the effect has restarted";
    EXPECT_EQ(CountAt(13499), 1);
    EXPECT_TRUE(showsFinish());
    EXPECT_EQ(CountAt(13500), 0);

    effects.Apply(glow, 20000);
    // This one would end at 20700, before the 22000 of the first, so it must not shorten the
    // effect.
    effects.Apply({.name = "Glow", .player = kOwner, .ms = 600}, 20100); // the later end counts
    EXPECT_EQ(CountAt(22499), 1);
    EXPECT_EQ(CountAt(22500), 0);

    effects.Apply(glow, 25000);
    // The clock jumps from the start straight past 27500, when the fading is over.
    EXPECT_EQ(CountAt(29000), 0) << "a replay that begins after the effect doesn't show it";

    // Without a duration the effect has no end of its own and stays until it is deleted.
    effects.Apply({.name = "Glow", .player = kOwner}, 30000);
    EXPECT_EQ(CountAt(99000), 1);
    effects.Apply({.op = EffectRecordOp::Delete, .name = "Glow", .player = kOwner}, 99000);
    EXPECT_EQ(CountAt(99000), 0);

    // An effect that doesn't fade ends at 100000 + 3000 sharp, without the extra half second.
    effects.Apply({.name = "Glow", .player = kOwner, .ms = 3000, .fades = false}, 100000);
    EXPECT_EQ(CountAt(102999), 1);
    EXPECT_EQ(CountAt(103000), 0);
}

TEST_F(MatchEffectsTest, AttachToTheirTargetsAndReturnToThePool)
{
    // One on a player, 1.5 times as long and wide; one on the ball, put there by a player; and one on the screen.
    const EffectShown changes[] = {{.name = "Glow", .player = kOwner, .scaleMode = 2, .scale = 15},
                                   {.name = "Glow", .player = kNobody, .linked = kOwner},
                                   {.name = "Glow", .player = kOther, .attachPoint = 16}};
    for (const EffectShown& change : changes)
        effects.Apply(change, 0);
    ASSERT_EQ(CountAt(0), 1);
    // A scale of 15 means 1.5, and this mode applies it to x and z but leaves the height alone.
    EXPECT_EQ(RootOf(*models[kOwner]).Children()[0]->transform.LocalScale(), (engine::Vector3{1.5f, 1, 1.5f}));
    EXPECT_EQ(ball.Children().size(), 1);
    EXPECT_EQ(helper.GetScreenEffectRoot().Children().size(), 1);

    // The effect on the ball is linked to the owner, so his own touch doesn't end it.
    EXPECT_TRUE(effects.EndedByTouch(kOwner).empty());
    const auto lost = effects.EndedByTouch(kOther); // he touched the ball
    ASSERT_EQ(lost.size(), 1);
    // EndedByTouch returns the changes that end the effects, and the caller has to apply them.
    effects.Apply(lost[0], 0);
    effects.Advance(0);
    EXPECT_TRUE(ball.Children().empty());

    SHumanoidInfo& keeper = AddModel("A_GK");
    models[kOwner]->Object().Destroy();
    // The entry must be replaced before MoveToNewModel, which can find the new model only through
    // findModel.
    models[kOwner] = &keeper;
    effects.MoveToNewModel(kOwner);
    engine.Frame(0.1);
    // The effect has outlived the model it was on and now hangs on the keeper's root.
    EXPECT_EQ(CountAt(0), 1);

    effects.Clear();
    // One object for each of the three changes applied above, including the one that left the ball
    // earlier.
    EXPECT_EQ(stadium.Find("Pools")->GetComponent<ObjectPoolManager>()->PoolRootObject().Children().size(), 3);
}

TEST_F(MatchEffectsTest, ConnectTwoPlayers)
{
    // The other player is 10 m away, so the line is scaled by 10 / 35.714 = 0.28.
    models[kOther]->Object().transform.SetLocalPosition({0, 0, 10});
    effects.Apply({.name = "Chain", .player = kOwner, .linked = kOther}, 0);
    effects.Advance(0);
    ASSERT_EQ(CountAt(0), 1);
    const SceneObject& chain = *RootOf(*models[kOwner]).Children()[0];
    const SceneObject& line = *chain.Find("Fx/Anim/X_Plan");
    EXPECT_NEAR(line.transform.LocalScale().x, 0.28f, 0.001f); // of 35.714 m
    // The texture repeats in proportion to the length, here 20 times the scale: 20 * 0.28 = 5.6.
    EXPECT_NEAR(line.GetComponent<stage::Line>()->material->textureScale.x, 5.6f, 0.001f);
    // The far end of the line, taken to world space, must meet the other player.
    EXPECT_LT((line.transform.ToWorld({35.714f, 0, 0}) - engine::Vector3{0, 0, 10}).Length(), 0.2f);

    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    effects.Apply({.name = "Fx_chain1", .player = kOwner, .linked = kOther}, 0);
    // Found without a call of Advance, so Apply itself puts the object in place.
    const SceneObject& toOpponent = *RootOf(*models[kOwner]).Find("Fx_chain1");
    EXPECT_NEAR(toOpponent.Find("FX/Lizi")->transform.LocalScale().x, 0.209f, 0.001f);
    // Half of the 10 m between the players.
    const engine::Vector3 middle = toOpponent.Find("FX/Lizi/Sparks")->transform.Position();
    EXPECT_NEAR(middle.z, 5, 0.1f) << "sparks fly along the whole line";
}

TEST_F(MatchEffectsTest, ConnectTheParticipantsOfARoutine)
{
    engine.resources.Add("Effect/SkillUI/TacticLineAct",
                         "<Object><Object name='Root'><Object name='Scale'/></Object></Object>");
    // The prefab has to be among the resources before a pool is made from it.
    helper.CreatePool("Effect/SkillUI", EffectHelper::TacticLineActEffect, 1, 5);
    TacticRouteDisplay lines(helper, findModel);
    models[kOther]->Object().transform.SetLocalPosition({12, 0, 0});
    RoutineShown routine = {.stepCount = 2};
    routine.steps[0].player = kOwner;
    routine.steps[1].player = kOther;
    const auto marksOf = [&](PlayerIndex player) -> auto& { return RootOf(*models[player]).Children(); };
    lines.Show(routine, kOther, true, 5000);
    lines.Put2D(5000);
    ASSERT_EQ(marksOf(kOwner).size(), 1);
    ASSERT_EQ(marksOf(kOther).size(), 1);
    const SceneObject &line = *marksOf(kOwner)[0]->Find("Root/Scale"), &mark = *marksOf(kOther)[0]->Find("Root/Scale");
    // At 12 m the line has its full scale. Once the players are only 1 m apart it shrinks to 0.
    EXPECT_NEAR(line.transform.LocalScale().x, 1, 0.001f);
    EXPECT_FALSE(mark.IsActiveSelf()) << "no participant follows this one";
    models[kOther]->Object().transform.SetLocalPosition({1, 0, 0});
    lines.Put2D(6000);
    EXPECT_EQ(line.transform.LocalScale().x, 0);
    // The marks were shown at 5000. They are still there after 1000 ms and gone 10 ms later.
    lines.Put2D(6010);
    EXPECT_TRUE(marksOf(kOwner).empty());

    lines.Show(routine, kOther, true, 7000);
    // With the mode off, Show must leave no marks, even though the call before it was made with
    // the mode on.
    MatchSetting::Instance().TacticLineShowMode = false;
    lines.Show(routine, kOther, true, 7000);
    EXPECT_TRUE(marksOf(kOwner).empty());
    // The fixture doesn't restore the settings, so the test does it itself.
    MatchSetting::Reset();
}

/// There is a prefab for every effect that tables, abilities and scripts name.
TEST(EffectHelper, FindsEveryEffectThatTheContentNames)
{
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    const EffectHelper helper(engine.scene.Create("Stadium"));
    const std::regex name("(Fx_|MotionTrail|Effect_UI_)\\w+");
    size_t count = 0;
    for (const char* folder : {"abilities", "tables", "scripts/logic"})
        for (const auto& file :
             std::filesystem::directory_iterator(DREVAN_SOURCE_DIR "/content/" + std::string(folder))) {
            // The text needs a name of its own, because the iterator below refers to it throughout
            // the loop. A file that can't be read counts as empty.
            const std::string text = engine::ReadFile(file.path()).value_or("");
            for (std::sregex_iterator found(text.begin(), text.end(), name), end; found != end; ++found, ++count)
                EXPECT_TRUE(engine.resources.Load<stage::Prefab>("Effect/" + found->str()))
                    << found->str() << " in " << file.path();
        }
    // Without this, the test would also pass if the pattern or the folders matched nothing.
    EXPECT_GT(count, 20);
}

} // namespace
