/*
 * Dresses people built by CreatePersonModel in kits from the demo tables and checks how they look,
 * what they share and how their textures are baked. The fixture fills the configuration first,
 * since the kits are read from its tables, and then hangs every model in the scene of one test
 * stage. Whole figures are compared with a stored picture. Sharing, the combined mesh and the work
 * on single pixels are checked directly, because a picture wouldn't show where such a mistake
 * comes from.
 */
#include "presentation/PersonModel.h"

#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "engine/Log.h"
#include "presentation/SHumanoidInfo.h"
#include "presentation/SkinnedMeshCombiner.h"
#include "stage/Lettering.h"
#include "stage/MeshRenderer.h"
#include "stage/PictureCompare.h"
#include "stage/TestStage.h"

using namespace drevan;
using engine::Picture;
using engine::SceneObject;

namespace {

class PersonModel : public testing::Test {
protected:
    // The tables go into the single shared ConfigMgr, so they outlive the test. Loading them in
    // the constructor gives each test the demo data again.
    PersonModel() { ConfigMgr::Instance().ReadBinDone(DemoTables()); }

    // Each model gets a "Place" parent of its own, so models added one after another aren't
    // siblings. The position and the turn about the y axis, in degrees, are set on the model
    // itself.
    SceneObject& Add(const PersonLook& look, engine::Vector3 place, float turned)
    {
        SceneObject& model = CreatePersonModel(stage.engine.scene.Create("Place"), "Player", look).Object();
        model.transform.SetLocalPosition(place);
        model.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, turned, 0}));
        return model;
    }

    stage::TestStage stage;
};

} // namespace

TEST_F(PersonModel, WearsEachKit)
{
    constexpr engine::Colour kSkins[] = {{0.95f, 0.80f, 0.69f}, {0.55f, 0.38f, 0.26f}, {0.36f, 0.24f, 0.17f}};
    std::vector<PersonLook> looks;
    std::set<std::string> keepers; ///< kits of goalkeepers
    for (const auto& shirt : ConfigMgr::Instance().Table()->TeamShirt) {
        const int32_t id = shirt.ID;
        // The remainder spreads the shirts over builds 0 to 2. Shirt 4, for example, is worn by
        // build 1 with the number 12.
        looks.push_back({.bodyType = id % 3, .kit = TeamKit::Of(shirt, id, false), .number = std::to_string(id * 3)});
        // Insertion succeeds once for each kind of keeper kit, so teams that share one add a
        // single goalkeeper.
        if (keepers.insert(shirt.KeeperType).second)
            looks.push_back({.isKeeper = true, .kit = TeamKit::Of(shirt, id + 2, true), .number = "1"});
    }
    // The official has no number, and so gets no surname in the loop below.
    looks.push_back({.kit = {.shirt = "official"}});
    for (size_t i = 0; i < looks.size(); ++i) {
        PersonLook& look = looks[i];
        look.head = int32_t(i) + 1;
        look.skin = kSkins[i % 3];
        if (!look.number.empty()) look.surname = i % 2 ? "Orsk" : "Verrault";
        look.isCaptain = i == 2 || i == 3;
        // Each look stands there twice: from the front in the upper row, and turned by 180 degrees
        // in the lower one. Column i is at (i - 4.5) * 0.95, so ten looks reach from -4.275 to
        // 4.275 and are centred on the camera. With another number of looks the rows move off the
        // centre.
        for (const bool isBack : {false, true})
            Add(look, {(float(i) - 4.5f) * 0.95f, isBack ? 0.0f : 2.1f, 0}, isBack ? 180 : 0);
    }
    stage.camera.Object().transform.SetLocalPosition({0, 2, -30});
    stage.camera.fieldOfView = 8.4f;
    stage.camera.background = {0.45f, 0.6f, 0.35f};
    EXPECT_TRUE(stage::LooksLike(stage.Render(1280, 590), "kits"));
}

/// People of the same build share what they have in common, so that they are drawn together.
TEST_F(PersonModel, SharesMaterialsAndMeshes)
{
    // An empty path means the model itself, whose renderer holds the combined mesh.
    const auto part = [](const SceneObject& model, const char* path) {
        return (*path ? model.Find(path) : &model)->GetComponent<stage::MeshRenderer>();
    };
    // These two differ in nothing but the number, so whatever differs between them must come from
    // it. The third has another build and another head.
    const SceneObject &one = Add({.number = "1"}, {}, 0), &other = Add({.number = "2"}, {}, 0);
    const SceneObject& strong = Add({.bodyType = 2, .head = 2, .number = "3"}, {}, 0);
    EXPECT_EQ(part(one, "")->mesh, part(other, "")->mesh);
    EXPECT_NE(part(one, "")->mesh, part(strong, "")->mesh);
    for (const char* path : {"Position/body_LOD0", "Position/head/head_LOD1"})
        EXPECT_EQ(part(one, path)->materials, part(other, path)->materials) << path;
    EXPECT_NE(part(one, "Position/head/head_LOD1")->materials, part(strong, "Position/head/head_LOD1")->materials);
    // The number belongs to the shirt, so people with different numbers can't share its material.
    EXPECT_NE(part(one, "Position/shirt_LOD0")->materials, part(other, "Position/shirt_LOD0")->materials);
}

TEST_F(PersonModel, CastsAShadowWithoutTheCoarsestParts)
{
    SceneObject& model = Add({}, {}, 0);
    // The size is kept as a number, because combining again gives the model another mesh.
    const size_t coarse = model.GetComponent<stage::MeshRenderer>()->mesh->Vertices().size();
    // Parts are found by name, so renaming this one makes it missing. The expected message says
    // that the player model is wrong and has no shirt_LOD2. Combining still goes on, with more
    // than twice the vertices of before.
    model.Find("Position/shirt_LOD2")->name = "lost";
    const engine::LogCapture log;
    SkinnedMeshCombiner::CombineMeshesEx(model, true, false);
    ASSERT_EQ(log.Lines().size(), 1);
    EXPECT_EQ(log.Lines()[0].text, "球员模型错误，没有shirt_LOD2");
    EXPECT_GT(model.GetComponent<stage::MeshRenderer>()->mesh->Vertices().size(), 2 * coarse);
}

/// Crests grow with the kit, and lie where the body shows them.
TEST_F(PersonModel, BakesCrests)
{
    Picture crest(128, 128), kit(512, 512);
    std::fill_n(crest.Pixel(0, 0), 128 * 128 * 4, uint8_t(255));
    BakeShirt(kit, {.crest = engine::Asset<stage::Texture>::Make(std::move(crest))},
              stage.engine.Get<stage::Lettering>());
    // Positions count from the lower left, but rows of a picture from the top, hence 511 - bottom.
    // The crest of 128 pixels shrinks to 32 on a kit of 512. On the breast, offset 0 is pixel
    // (114, 196) and offset 31 is (145, 165), both covered. Offsets -1 and 32 lie just outside and
    // must stay empty.
    for (const auto& [left, bottom] : {std::pair(114, 315), {119, 52}}) // on the breast and on the thigh
        for (const int corner : {0, 31, -1, 32}) {
            const uint8_t alpha = kit.Pixel(left + corner, 511 - bottom - corner)[3];
            EXPECT_EQ(alpha, corner == 0 || corner == 31 ? 255 : 0) << left << ", " << corner;
        }
}

/// Opaque pixels (alpha 254 or 255) replace those of the kit, and others mix with them. On an empty kit all of them
/// stay as they are.
TEST_F(PersonModel, StampsPictures)
{
    using Pixel = std::array<uint8_t, 4>;
    constexpr Pixel kKit{100, 100, 100, 255}, kNothing{};
    // An alpha of 51 is a weight of 0.2: red becomes 200 * 0.2 + 100 * 0.8 = 120, and alpha 51 *
    // 0.2 + 255 * 0.8 = 214. A tint takes the place of the stamp's own colour and leaves its alpha
    // as the weight, so the last case gives red 255 * 0.2 + 80 = 131.
    const struct {
        Pixel stamp, kit;
        std::optional<engine::Colour> tint;
        Pixel result;
    } cases[] = {{{9, 9, 9, 0}, kKit, {}, kKit},
                 {{9, 9, 9, 254}, kKit, {}, {9, 9, 9, 254}},
                 {{9, 9, 9, 254}, kKit, engine::Colour{1, 0, 0}, {255, 0, 0, 255}},
                 {{9, 9, 9, 7}, kNothing, {}, {9, 9, 9, 7}},
                 {{200, 0, 0, 51}, kKit, {}, {120, 80, 80, 214}},
                 {{0, 0, 0, 51}, kKit, engine::Colour{1, 0, 0}, {131, 80, 80, 255}}};
    for (const auto& [stamped, before, tint, result] : cases) {
        Picture stamp(2, 2), kit(2, 2);
        // The stamp's lower left pixel, (0, 1), lands on the upper right one of the kit, (1, 0).
        // The other three fall outside and have to be cut off.
        std::ranges::copy(before, kit.Pixel(1, 0));
        std::ranges::copy(stamped, stamp.Pixel(0, 1));
        StampImage(kit, 1, 1, stamp, tint); // most of it lies beyond the edge
        const uint8_t* pixel = kit.Pixel(1, 0);
        EXPECT_EQ((Pixel{pixel[0], pixel[1], pixel[2], pixel[3]}), result) << &stamped - &cases[0].stamp;
    }
}
