/*
 * Takes objects out of a pool and returns them, and lays an effect over a model. The pool hands
 * out what was returned last, resets it on return and copes with objects that come back twice or
 * are destroyed meanwhile. The fixture makes a template whose particles don't start by themselves,
 * so playing ones show that the pool started them. The effect is tested in a scene of its own.
 */
#include "presentation/ObjectPoolManager.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "presentation/SkinnedMeshEffect.h"
#include "stage/effects/Particles.h"
#include "stage/MeshRenderer.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::SceneObject;

namespace {

class ObjectPoolManagerTest : public testing::Test {
protected:
    // The members exist before this body runs, in the order of their declaration: the engine must
    // come first, as the others live in its scene.
    ObjectPoolManagerTest() { engine.scene.Create("Sparks", &spark).AddComponent<stage::Particles>().starts = false; }

    engine::Engine engine;
    ObjectPoolManager& pools = engine.scene.Create("Managers").AddComponent<ObjectPoolManager>();
    SceneObject& spark = engine.scene.CreateTemplate("Spark");
};

} // namespace

TEST_F(ObjectPoolManagerTest, ReusesTheLastReturnedObject)
{
    // Two objects are prepared and stay below the pool's root when taken; the third is made on
    // demand and has no parent.
    pools.CreatePool("Fx", 2, 5, spark);
    SceneObject* const first = pools.Get("Fx");
    SceneObject* const second = pools.Get("Fx");
    SceneObject* const third = pools.Get("Fx");
    ASSERT_TRUE(first && second && third);
    EXPECT_EQ(second->Parent(), &pools.PoolRootObject());
    EXPECT_EQ(third->Parent(), nullptr);
    EXPECT_TRUE(third->Find("Sparks")->GetComponent<stage::Particles>()->IsPlaying());

    third->transform.SetLocalPosition({1, 2, 3});
    pools.Release("Fx", *third);
    // This one goes back last and so comes out first below.
    pools.Release("Fx", *first);
    EXPECT_EQ(third->name, "Fx");
    EXPECT_FALSE(third->IsActive());
    EXPECT_EQ(third->transform.LocalPosition(), engine::Vector3());
    EXPECT_FALSE(third->Find("Sparks")->GetComponent<stage::Particles>()->IsPlaying());
    EXPECT_EQ(pools.Get("Fx"), first);
    EXPECT_EQ(pools.Get("Fx"), third);
    EXPECT_EQ(pools.Get("None"), nullptr);
}

TEST_F(ObjectPoolManagerTest, SurvivesObjectsThatAreReturnedTwiceOrDestroyed)
{
    pools.CreatePool("Fx", 0, 5, spark);
    SceneObject* const one = pools.Get("Fx");
    SceneObject* const other = pools.Get("Fx");
    const engine::LogCapture log;
    pools.Release("Fx", *other);
    pools.Release("Fx", *one);
    pools.Release("Fx", *other);
    EXPECT_TRUE(log.Contains("Something from the pool Fx was returned twice"));
    one->Destroy();
    engine.Frame(0.1);
    // The destroyed object was returned after this one, so it would be next, but it is passed
    // over. The repeated return left no second entry, so the call after this gives a different
    // object.
    EXPECT_EQ(pools.Get("Fx"), other);
    EXPECT_NE(pools.Get("Fx"), other);

    const SceneObject* const root = &pools.PoolRootObject();
    pools.Clear();
    EXPECT_EQ(pools.GetPool("Fx"), nullptr);
    // Compares addresses; the old root is not accessed.
    EXPECT_NE(&pools.PoolRootObject(), root);
}

TEST(SkinnedMeshEffect, CoversEachPartOnce)
{
    engine::Engine engine;
    SceneObject& model = engine.scene.Create("Player");
    const auto mesh = engine::Asset<stage::Mesh>::Make(std::vector<stage::Vertex>(), std::vector<uint32_t>(),
                                                       std::vector<stage::Mesh::Bone>{{"Player", {}}});
    const auto add = [&](const char* name, size_t materials) -> size_t {
        return engine.scene.Create(name, &model)
            .AddComponent<stage::MeshRenderer>(mesh, std::vector<engine::Asset<stage::Material>>(materials))
            .materials.size();
    };
    add("body_LOD0", 1);
    add("shirt_LOD0", 2);
    add("label", 1);
    auto& fire = engine.scene.Create("Fire").AddComponent<SkinnedMeshEffect>();
    fire.effect = engine::Asset<stage::Material>::Make("Lit");
    fire.StartEffect(); // without a target
    fire.SetTarget(&model);
    const auto counts = [&] {
        std::vector<size_t> all;
        for (const auto* part : model.GetComponentsBelow<stage::MeshRenderer>())
            all.push_back(part->materials.size());
        return all;
    };
    fire.StartEffect();
    fire.StartEffect();
    // The second start adds nothing. A covered part has two materials, even the shirt that had two
    // before, and one after the stop. The label, which has no _LOD0 in its name, is left alone.
    EXPECT_EQ(counts(), (std::vector<size_t>{2, 2, 1}));
    fire.StopEffect();
    EXPECT_EQ(counts(), (std::vector<size_t>{1, 1, 1}));
}
