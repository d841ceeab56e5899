/*
 * Loads player prefabs, turns some of their bones, dresses them and compares the group with a
 * stored picture. A table gives each player's model, textures, place and pose, and one loop
 * applies them to a new instance. Dress works on the instance, so it has to come after
 * Instantiate.
 */
#include "stage/MeshRenderer.h"
#include "stage/PictureCompare.h"
#include "stage/Prefab.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::SceneObject;

namespace {

// A rotation that replaces the bone's own one, relative to its parent.
struct Turn {
    const char* bone;
    engine::Vector3 degrees;
};

// Gives the player its kit and head at all three levels of detail, so that the picture doesn't
// depend on which one is drawn. The prefab must have each of these parts, since the results of
// Find are used unchecked.
void Dress(SceneObject& player, stage::TestStage& stage, const std::string& kit, const std::string& head)
{
    for (const std::string level : {"0", "1", "2"}) {
        // Two of the players come from the same prefab but wear different kits. The changes must
        // therefore stay with this player's own material.
        const auto part = [&](const char* name) -> stage::Material& {
            return player.Find(name + level)->GetComponent<stage::MeshRenderer>()->Own();
        };
        part("Position/body_LOD").colour = part("Position/head/head_LOD").colour = {0.82f, 0.63f, 0.46f};
        part("Position/shirt_LOD").texture =
            stage.engine.resources.Load<stage::Texture>("PlayerModel/Shirt/Low_n/" + kit);
        part("Position/head/head_LOD").texture =
            stage.engine.resources.Load<stage::Texture>("PlayerModel/Head/Low/" + head);
    }
}

} // namespace

TEST(PlayerModel, IsPosedAndDressed)
{
    stage::TestStage stage;
    const struct {
        const char *model, *kit, *head;
        float x, turn;
        std::vector<Turn> pose;
    } players[] = {{"Player", "kit_red", "1", -1.4f, 30, {{"left_thigh", {70, 0, 0}}, {"left_knee", {-50, 0, 0}}}},
                   {"Player", "kit_blue", "6", 0, 160, {{"right_elbow", {80, 0, 0}}, {"spine", {0, 20, 0}}}},
                   {"Keeper", "keeper_green", "3", 1.4f, -30, {{"left_shoulder", {0, 0, 150}}, {"neck", {0, 40, 0}}}}};
    for (const auto& [model, kit, head, x, turn, pose] : players) {
        const auto prefab = stage.engine.resources.Load<stage::Prefab>(std::string("PlayerModel/") + model);
        ASSERT_TRUE(prefab);
        SceneObject& player = prefab->Instantiate();
        player.transform.SetLocalPosition({x, 0, 0});
        player.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, turn, 0}));
        // Bones are looked up by name alone at any depth, unlike the parts in Dress, which need
        // their path.
        for (const auto& [bone, degrees] : pose)
            player.FindBelow(bone)->transform.SetLocalRotation(engine::Quaternion::FromEuler(degrees));
        Dress(player, stage, kit, head);
    }
    stage.camera.Object().transform.SetLocalPosition({0, 1.6f, -6});
    stage.camera.Object().transform.SetLocalRotation(engine::Quaternion::LookRotation({0, -0.1f, 1}));
    // At 6 m this narrow view is about 2.8 m high and 4.9 m wide, enough for players from x = -1.4
    // to 1.4.
    stage.camera.fieldOfView = 26;
    stage.camera.background = {0.45f, 0.6f, 0.35f};
    EXPECT_TRUE(stage::LooksLike(stage.Look(640, 360), "players"));
}
