/*
 * Builds small scenes and checks what a camera shows of them, mostly by single pixels. The
 * fixture's background is black, so an empty result of SeenAt means that nothing bright is at that
 * place. SeenAt renders anew at each call, which lets a test change a setting and look again
 * without running a frame. Other tests read vertices, particle counts or hits of rays directly,
 * and the last one compares a whole scene with a stored picture.
 */
#include "stage/effects/Box.h"
#include "stage/effects/Line.h"
#include "stage/effects/Particles.h"
#include "stage/ImageEffect.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace drevan::stage;
using engine::Asset;
using engine::SceneObject;
using engine::Vector3;

namespace {

/// Tints the frame red.
struct Tint : ImageEffect {
    void OnFrameDrawn(const DrawnFrame& frame) override
    {
        // The material reads the copy while it draws over the frame, so the copy has to be made
        // first.
        frame.CopyTo(*copy);
        frame.Cover(*material);
    }
    // This must stay above the material, whose initialiser uses it: members are initialised in the
    // order of their declaration.
    const Asset<Texture> copy = Asset<Texture>::Make(32, 32);
    const Asset<Material> material = Asset<Material>::Make("Flat", engine::Colour{1, 0, 0}, copy);
};

class EffectsTest : public testing::Test {
protected:
    EffectsTest() { stage.camera.background = {0, 0, 0}; }

    /// Adds a square of 2 m by 2 m. Its upper half is green, its lower half white.
    MeshRenderer& AddFlag(Vector3 place, const Asset<Material>& material = Asset<Material>::Make("Flat"))
    {
        MeshBuilder shapes;
        shapes.AddFace({Vector3{-1, -1, 0}, {1, -1, 0}, {1, 0, 0}, {-1, 0, 0}});
        // A colour applies to the faces that are added after it, so the first face keeps the
        // builder's white.
        shapes.colour = {0, 1, 0};
        shapes.AddFace({Vector3{-1, 0, 0}, {1, 0, 0}, {1, 1, 0}, {-1, 1, 0}});
        return stage.Add<MeshRenderer>("Flag", place, shapes.Build(), std::vector{material});
    }
    /// Returns the bright colour channels of a pixel in a picture of 64 x 64, such as "rgb" for white.
    std::string SeenAt(int x, int y)
    {
        // Row 0 is the top of the picture, so small values of y show the green half of a flag.
        const engine::Picture picture = stage.Render(64, 64);
        std::string seen;
        for (int i = 0; i < 3; ++i)
            if (picture.Pixel(x, y)[i] > 128) seen += "rgb"[i];
        return seen;
    }

    TestStage stage;
};

} // namespace

TEST_F(EffectsTest, CamerasDrawIntoTexturesThatOthersShow)
{
    AddFlag({0, 0, 4}).Object().layer = 1;
    const auto screen = Asset<Texture>::Make(32, 32);
    auto& filming = stage.engine.scene.Create("Filming").AddComponent<Camera>();
    filming.target = screen;
    // This number doesn't make the camera draw too late for the others. After flatHeight changes
    // below, a single render has to show the new view on the screen already, so the camera with a
    // target must come first.
    filming.order = 9;
    // A camera's layers are a mask of bits, while an object's layer is a number. This camera sees
    // just layer 1 and the main camera just layer 0, so the flag can only be seen by way of the
    // texture.
    filming.layers = 1 << 1;
    filming.flatHeight = 2;
    filming.background = {0, 0, 0};
    stage.camera.layers = 1;

    MeshBuilder shapes;
    shapes.AddFace({Vector3{-2, -2, 0}, {2, -2, 0}, {2, 2, 0}, {-2, 2, 0}});
    stage.Add<MeshRenderer>("Screen", {0, 0, 4}, shapes.Build(),
                            std::vector{Asset<Material>::Make("Flat", engine::Colour(), screen)});
    EXPECT_EQ(SeenAt(32, 10), "g");
    EXPECT_EQ(SeenAt(32, 54), "rgb");
    filming.flatHeight = 4; // now the flag only fills the middle of the picture
    // The film is now 4 m high, as is the screen, so the flag reaches just 1 m up from the middle.
    // Row 10 lies above that, row 24 within it.
    EXPECT_EQ(SeenAt(32, 10), "");
    EXPECT_EQ(SeenAt(32, 24), "g");
}

TEST_F(EffectsTest, CamerasChangeWhatTheyShow)
{
    AddFlag({0, 0, 1.7f});
    EXPECT_EQ(SeenAt(32, 60), "rgb");
    auto& tint = stage.camera.Object().AddComponent<Tint>();
    EXPECT_EQ(SeenAt(32, 60), "r");
    // Green times red is black, so the effect multiplies the frame instead of painting over it.
    EXPECT_EQ(SeenAt(32, 4), "");
    tint.SetEnabled(false);

    AddFlag({0, 0, 1.6f}).Object().tag = "Glowable"; // hides the first flag
    stage.camera.onlyTag = "Glowable";
    stage.camera.shader = "Spark"; // sparks are round, so nothing is in the corners
    EXPECT_EQ(SeenAt(2, 60), "");
    // No object has this tag, so nothing is left to draw.
    stage.camera.onlyTag = "None";
    stage.camera.shader = "";
    EXPECT_EQ(SeenAt(32, 60), "");
}

TEST_F(EffectsTest, TheSunLightsOnlyItsLayers)
{
    MeshBuilder shapes;
    shapes.colour = {0.5f, 0.5f, 0.5f};
    shapes.AddFace({Vector3{-5, 0, 1}, {5, 0, 1}, {5, 0, 11}, {-5, 0, 11}});
    const auto grass = Asset<Material>::Make("Lit");
    grass->queue = Material::kGround;
    stage.Add<MeshRenderer>("Ground", {}, shapes.Build(), std::vector{grass});
    shapes.AddBox({-1, 1, 5}, {1, 1.1f, 7});
    SceneObject& roof =
        stage.Add<MeshRenderer>("Roof", {}, shapes.Build(), std::vector{Asset<Material>::Make("GroundShadow")})
            .Object();
    stage.camera.Object().transform.SetLocalPosition({0, 9, 6});
    stage.camera.Object().transform.SetLocalRotation(engine::Quaternion::FromEuler({90, 0, 0}));
    Light& sun = *stage.engine.scene.Find("Sun")->GetComponent<Light>();
    const auto brightness = [&] { return int(stage.Render(64, 64).Pixel(34, 29)[0]); }; // in the shadow
    const int shaded = brightness();
    // The camera is 9 m above the ground. At a distance of 5 the shadow is left out, at 50 it is
    // drawn.
    stage.engine.quality.shadowDistance = 5;
    const int sunny = brightness();
    EXPECT_GT(sunny, shaded + 50);
    stage.engine.quality.shadowDistance = 50;
    roof.layer = 2;
    // All layers but the roof's: the roof no longer casts a shadow, and the ground is as bright as
    // without one.
    sun.layers = ~(1u << 2);
    EXPECT_EQ(brightness(), sunny);
    // Now the sun shines on the roof's layer alone, so the ground loses its light even without a
    // shadow.
    sun.layers = 1 << 2;
    EXPECT_LT(brightness(), sunny - 50);
}

TEST_F(EffectsTest, WidgetsAndScreensCanStandInTheWorld)
{
    SceneObject& poster = stage.Add<Widget>("Poster", {0, 0, 3}, engine::Vector2{1, 1}).Object();
    poster.AddComponent<Image>(Asset<Sprite>(), engine::Colour{0, 0, 1});
    EXPECT_EQ(SeenAt(32, 32), "b");
    poster.SetActive(false);

    auto& canvas = stage.Add<Canvas>("Canvas", {});
    canvas.camera = &stage.camera;
    SceneObject& sign = stage.engine.scene.Create("Sign", &canvas.Object());
    sign.AddComponent<Widget>(engine::Vector2{1280, 1280});
    sign.AddComponent<Image>(Asset<Sprite>(), engine::Colour{1, 0, 0});
    AddFlag({0, 0, 4}).materials[0]->blend = Blend::Opaque;
    EXPECT_EQ(SeenAt(32, 40), "r");
    // This moves the canvas from in front of the flag, which is 4 m away, to behind it.
    canvas.distance = 5;
    EXPECT_EQ(SeenAt(32, 40), "rgb"); // the flag stands in front of the sign
    // The sign still reaches the edge of the picture, which the flag leaves free.
    EXPECT_EQ(SeenAt(2, 32), "r");
    canvas.distance = 3;
    EXPECT_EQ(SeenAt(32, 40), "r");
    // Turned by 80 degrees, the sign shows only about 0.17 of its width, so it no longer reaches
    // the edge.
    sign.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, 80, 0}));
    EXPECT_EQ(SeenAt(2, 32), "");
    // This is the middle of the last picture, of 64 x 64 pixels, where the narrow sign can still
    // be hit.
    EXPECT_EQ(stage.engine.Get<Pointer>().At({32, 32}), &sign);
}

TEST_F(EffectsTest, MaterialsDefineTheirBlending)
{
    // White at an alpha of 0.4 over black gives about 102, which is below the 128 that SeenAt asks
    // for. So "rgb" means that the alpha didn't dim the colour.
    const auto flat = Asset<Material>::Make("Flat", engine::Colour{1, 1, 1, 0.4f});
    AddFlag({0, 0, 1.7f}, flat);
    // Transparent expects colours that are already multiplied by their alpha. These aren't, so they stay bright.
    const std::pair<Blend, const char*> blends[] = {{Blend::OfShader, ""},
                                                    {Blend::Opaque, "rgb"},
                                                    {Blend::Cutout, ""},
                                                    {Blend::Fade, ""},
                                                    {Blend::Transparent, "rgb"}};
    for (const auto& [blend, seen] : blends) {
        flat->blend = blend;
        EXPECT_EQ(SeenAt(32, 60), seen) << int(blend);
    }
}

TEST_F(EffectsTest, PosesAreBakedAndMeshesMerged)
{
    MeshBuilder shapes;
    shapes.AddBox({-1, 0, 0}, {1, 1, 1});
    // The offset takes the mesh into the space of its bone, before the bone's own place in the
    // scene is applied.
    const auto skinned = shapes.Build({{"arm", {.origin = {0, -1, 0}}}});
    shapes.AddBox({0, 0, 0}, {1, 1, 1});
    const auto plain = shapes.Build();

    SceneObject& body = stage.engine.scene.Create("Body");
    body.transform.SetLocalPosition({5, 0, 0});
    SceneObject& arm = stage.engine.scene.Create("arm", &body);
    arm.transform.SetLocalPosition({0, 3, 0});
    SceneObject& bag = stage.engine.scene.Create("bag", &body);
    bag.transform.SetLocalPosition({0, 0, 7});
    const Mesh::Part parts[] = {{skinned.Get(), {}, ""}, {skinned.Get(), {}, ""}, {plain.Get(), {}, "bag"}};
    const auto merged = Mesh::Merge(parts);
    ASSERT_TRUE(merged);
    // Both skinned parts share the bone "arm", which must not be listed twice. The plain part has
    // no bones of its own and hangs on "bag" as a whole.
    EXPECT_EQ(merged->Bones().size(), 2u);
    const auto baked = body.AddComponent<MeshRenderer>(merged, std::vector<Asset<Material>>()).Bake();
    EXPECT_EQ(baked->Vertices()[0].position.y, 2);  // 3 from the arm's position, minus 1 from its `fromMesh`
    EXPECT_EQ(baked->Vertices()[50].position.z, 7); // each box has 24 vertices, so this is the bag

    const Mesh::Part moved[] = {{plain.Get(), {}, ""}, {plain.Get(), {.origin = {9, 0, 0}}, ""}};
    // Vertex 24 is the first of the second part. This also relies on Build emptying the builder:
    // if the plain mesh still contained the earlier box, the second part would begin at 48.
    EXPECT_EQ(Mesh::Merge(moved)->Vertices()[24].position.x, 9);
    // The box is drawn only until the next frame, without any object in the scene. The offset puts
    // the middle of its front in the middle of the view.
    stage.engine.Get<Graphics>().DrawOnce(plain, Asset<Material>::Make("Flat"), {.origin = {-0.5f, -0.5f, 2}});
    EXPECT_EQ(SeenAt(32, 32), "rgb");
    stage.engine.Frame(0.1);
    EXPECT_EQ(SeenAt(32, 32), "");
}

TEST_F(EffectsTest, AMeshNeverUsesAnotherMeshsBones)
{
    SceneObject& body = stage.engine.scene.Create("Body");
    auto& renderer = body.AddComponent<MeshRenderer>();
    MeshBuilder shapes;
    for (const auto& [bone, height] : {std::pair("leg", 1.0f), {"arm", 3.0f}}) {
        stage.engine.scene.Create(bone, &body).transform.SetLocalPosition({0, height, 0});
        // Lets go of the old mesh before the next one is built, so the new one may get the same
        // address. A renderer that recognised meshes by address alone would then use the leg at
        // height 1 instead of the arm at height 3.
        renderer.mesh = {};
        shapes.AddBox({0, 0, 0}, {1, 1, 1});
        renderer.mesh = shapes.Build({{bone, {}}});
        EXPECT_EQ(renderer.Bake()->Vertices()[0].position.y, height);
    }
}

TEST_F(EffectsTest, ParticlesAppearMoveAndVanish)
{
    auto& dust = stage.Add<Particles>("Dust", {0, 0, 5});
    dust.rate = 100;
    dust.burst = 5;
    dust.round = 0.5f;
    dust.loops = false;
    dust.Play();
    stage.engine.Frame(0.1);
    // The burst is there at once, but the steady stream adds nothing in the first frame.
    EXPECT_EQ(dust.Count(), 5u);
    for (int i = 0; i < 5; ++i)
        stage.engine.Frame(0.1);
    // 5 from the burst and 100 per second during the round of half a second. As the effect doesn't
    // loop, it ends here, while its particles live on.
    EXPECT_NEAR(double(dust.Count()), 55, 1);
    EXPECT_FALSE(dust.IsPlaying());
    // 1.1 seconds are longer than the last particles live.
    for (int i = 0; i < 11; ++i)
        stage.engine.Frame(0.1);
    EXPECT_EQ(dust.Count(), 0u);
}

TEST_F(EffectsTest, RaysHitTheNearestBox)
{
    SceneObject& house = stage.Add<Box>("House", {0, 0, 10}).Object();
    SceneObject& tree = stage.Add<Box>("Tree", {0, 0, 5}).Object();
    house.transform.SetLocalScale({4, 4, 4});
    tree.layer = 3;
    const auto& boxes = stage.engine.Get<Boxes>();
    // Rays start at a height of 0.4 m. The result is the name of the box and the distance of the
    // hit in tenths of a metre, so "Tree45" was hit at z = 4.5, the front of a box of 1 m around z
    // = 5.
    const auto hit = [&](Vector3 direction, float length = 100, uint32_t layers = ~0u) {
        const auto found = boxes.Cast({{0, 0.4f, 0}, direction}, length, layers);
        return found ? found->box->Object().name + std::to_string(int(found->position.z * 10 + 0.5f)) : "";
    };
    // The direction needn't have a length of 1: the hit is in the same place as for {0, 0, 1}.
    EXPECT_EQ(hit({0, 0, 2}), "Tree45");
    // The mask 1 is layer 0 alone, so the ray passes through the tree on layer 3. The house is
    // scaled to 4 m, which puts its front at z = 8.
    EXPECT_EQ(hit({0, 0, 2}, 100, 1), "House80");
    // At z = 4.5 the ray has risen to 0.85 m, above the tree's top at 0.5 m. At z = 8 it is at 1.2
    // m, and the house reaches up to 2 m.
    EXPECT_EQ(hit({0, 0.1f, 1}), "House80");
    // The tree's front is 4.5 m away, just out of reach.
    EXPECT_EQ(hit({0, 0, 1}, 4), "");
    EXPECT_EQ(hit({0, 0, -1}), "");
    EXPECT_EQ(hit({1, 0, 0}), "");

    const auto& pointer = stage.engine.Get<Pointer>();
    EXPECT_EQ(pointer.At({640, 360}), &tree);
    // 120 pixels from the middle, the ray misses the small tree and meets the larger house behind
    // it.
    EXPECT_EQ(pointer.At({640, 480}), &house);
    EXPECT_EQ(pointer.At({0, 0}), nullptr);
}

/// Shows two figures, one of them behind a pane of glass, and above them a screen with a view from behind. There are
/// also sparks, a ribbon, and a ball that another camera draws over everything.
TEST(Effects, MatchStoredPictures)
{
    TestStage stage;
    const auto lit = Asset<Material>::Make("Lit"), shadow = Asset<Material>::Make("GroundShadow");
    const auto place = [](SceneObject& object, Vector3 at, Vector3 ahead) {
        object.transform.SetLocalPosition(at);
        object.transform.SetLocalRotation(engine::Quaternion::LookRotation(ahead));
    };
    place(stage.camera.Object(), {0, 2.5f, -7}, {0, -0.15f, 1});
    stage.camera.fieldOfView = 40;

    stage.AddGround();

    MeshBuilder shapes;
    shapes.colour = {0.8f, 0.2f, 0.2f};
    shapes.AddRod({0, 0.2f, 0}, {0, 1.4f, 0}, 0.2f, 0.8f);
    shapes.bone = 1;
    shapes.AddRod({0, 1.5f, 0}, {0, 2, 0}, 0.15f);
    // The neck's offset moves its joint from a height of 1.5 m to the origin, and the object
    // "neck" moves it back up. So the head turns around the joint and not around the feet.
    const auto puppet = shapes.Build({{"trunk", {}}, {"neck", {.origin = {0, -1.5f, 0}}}});
    for (const float x : {-0.8f, 0.8f}) {
        SceneObject& body = stage.Add<MeshRenderer>("Puppet", {x, 0, 0}, puppet, std::vector{lit, shadow}).Object();
        // The objects must have the names of the bones, as these are found by name.
        SceneObject& neck = stage.engine.scene.Create("neck", &stage.engine.scene.Create("trunk", &body));
        neck.transform.SetLocalPosition({0, 1.5f, 0});
        // That is 40 degrees, to opposite sides for the two figures.
        neck.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, 0, x * 50}));
    }
    // The meshes from here on are built without bones, so there is no bone 1 to refer to.
    shapes.bone = 0;

    // Twice as wide as high, like the screen of 4 m by 2 m that shows it, so the view isn't
    // distorted.
    const auto film = Asset<Texture>::Make(256, 128);
    auto& behind = stage.engine.scene.Create("Behind").AddComponent<Camera>();
    behind.target = film;
    behind.background = {0.2f, 0.2f, 0.4f};
    place(behind.Object(), {0, 1, 6}, {0, 0, -1});
    shapes.colour = {};
    shapes.AddFace({Vector3{-2, 0, 0}, {2, 0, 0}, {2, 2, 0}, {-2, 2, 0}});
    stage.Add<MeshRenderer>("Screen", {0, 2.6f, 4}, shapes.Build(),
                            std::vector{Asset<Material>::Make("Flat", engine::Colour(), film)});

    shapes.AddFace({Vector3{0.2f, 0, -1}, {1.4f, 0, -1}, {1.4f, 1.2f, -1}, {0.2f, 1.2f, -1}});
    stage.Add<MeshRenderer>("Glass", {}, shapes.Build(),
                            std::vector{Asset<Material>::Make("Flat", engine::Colour{0.4f, 0.7f, 1, 0.5f})});

    auto& sparks = stage.Add<Particles>("Sparks", {-2, 0, 0});
    sparks.burst = 40;
    // Without a steady stream, only the 40 sparks of the burst are in the picture.
    sparks.rate = 0;
    sparks.speed = {1, 3};
    sparks.colours = {{1, 0.8f, 0.3f}};
    sparks.Play();
    auto& ribbon = stage.Add<Line>("Ribbon", {});
    ribbon.points = {{1.4f, 0.1f, 0}, {2, 1.5f, 0}, {2.6f, 0.1f, 0}};
    ribbon.width = {0.2f, 0.05f};
    ribbon.endColour = {1, 0, 0};

    auto& over = stage.engine.scene.Create("Over").AddComponent<Camera>();
    over.order = 1;
    // Keeps what the main camera has drawn. Together with the higher order, this puts the ball on
    // top of the finished scene.
    over.clears = false;
    over.layers = 1 << 5;
    // At 640 x 360 the view is about 7.1 m wide, 3.55 m to each side, so the ball at x = -3 is
    // inside.
    over.flatHeight = 4;
    // Otherwise the main camera would show the ball a second time, in perspective.
    stage.camera.layers = ~over.layers;
    shapes.colour = {1, 0.8f, 0.1f};
    shapes.AddBall({}, 0.3f);
    stage.Add<MeshRenderer>("Ball", {-3, 1.5f, 3}, shapes.Build(), std::vector{lit}).Object().layer = 5;

    for (int i = 0; i < 6; ++i)
        stage.engine.Frame(0.1);
    EXPECT_TRUE(LooksLike(stage.Render(640, 360), "effects"));
}
