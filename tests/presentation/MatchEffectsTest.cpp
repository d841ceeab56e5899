#include "presentation/MatchEffects.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(MatchEffects, LastAsLongAsTheyShall)
{
    engine::Engine engine;
    engine.resources.Add("Effect/Glow", "<Object><Particles/></Object>");
    engine::SceneObject& player = engine.scene.Create("Player");
    MatchEffects effects([&](const EffectShown& effect) { return effect.player == 3 ? &player : nullptr; });
    const auto countAt = [&](uint64_t time) {
        effects.Advance(time);
        engine.Frame(0.1);
        return player.Children().size();
    };
    const EffectShown glow = {.name = "Glow", .player = 3, .ms = 500};
    effects.Apply(glow, 1000);
    effects.Apply({.name = "Glow", .player = 4}, 1000);
    effects.Apply({.name = "Unknown", .player = 3}, 1000);
    EXPECT_EQ(countAt(1400), 1);
    effects.Apply(glow, 1400); // the same for longer
    EXPECT_EQ(countAt(1890), 1);
    EXPECT_EQ(countAt(1900), 1) << "the last sparks are still there";
    EXPECT_EQ(countAt(2900), 0);

    effects.Apply({.name = "Glow", .player = 3}, 3000);
    EXPECT_EQ(countAt(99000), 1);
    effects.Apply({.op = EffectRecordOp::Delete, .name = "Glow", .player = 3}, 99000);
    countAt(99000);
    EXPECT_EQ(countAt(100000), 0);
    effects.Apply(glow, 100000);
    effects.Clear();
    EXPECT_EQ(countAt(100000), 0);
}
