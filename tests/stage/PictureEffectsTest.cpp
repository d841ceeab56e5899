/*
 * Renders a small scene of 64 by 64 pixels with one effect at a time and checks pixels whose place
 * follows from the geometry. The fixture adds the square that several tests look at, and At
 * renders a new picture for each call. Effects that depend on time or input first need an engine
 * frame after a change, so tests call Frame before they look.
 */
#include "stage/effects/Box.h"
#include "stage/effects/Glow.h"
#include "stage/effects/ImageEffect_BlurBox.h"
#include "stage/effects/UpdateShadow.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"
#include "stage/motion/AnimatedTextureUV.h"
#include "stage/screen/BloodImage.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Slider.h"
#include "stage/screen/Widget.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace drevan::stage;
using engine::Asset;
using engine::SceneObject;
using engine::Vector3;

namespace {

class PictureEffects : public testing::Test {
protected:
    PictureEffects()
    {
        stage.camera.background = {0, 0, 0};
        stage.Render(64, 64); // the textures of effects have the size of the last picture
    }
    /// Adds a white square of 2 m by 2 m. It fills the middle half of the picture's width and height.
    SceneObject& AddSquare(const Asset<Material>& material = Asset<Material>::Make("Flat"))
    {
        // At 3.46 m, a view of 60 degrees is 4 m high. The square thus covers columns and rows 16
        // to 47, which the tests below rely on.
        MeshBuilder shapes;
        shapes.AddFace({Vector3{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}});
        return stage.Add<MeshRenderer>("Square", {0, 0, 3.46f}, shapes.Build(), std::vector{material}).Object();
    }
    // Draws the whole scene again for one pixel, so two calls can compare states before and after
    // a change.
    std::array<int, 3> At(int x, int y)
    {
        const engine::Picture picture = stage.Render(64, 64);
        const uint8_t* pixel = picture.Pixel(x, y);
        return {pixel[0], pixel[1], pixel[2]};
    }

    TestStage stage;
};

} // namespace

TEST_F(PictureEffects, ObjectsUnderTheMouseGlow)
{
    SceneObject& square = AddSquare();
    square.tag = GlowPrePass::kTag;
    square.AddComponent<Box>();
    auto& glow = square.AddComponent<GlowObject>();
    glow.GlowColor = {0, 1, 0};
    SceneObject& before = stage.engine.scene.Create("Before");
    // The order of -1 makes this camera draw before the main one, whose GlowComposite needs the
    // finished result of the GlowPrePass.
    before.AddComponent<Camera>().order = -1;
    before.AddComponent<GlowPrePass>();
    stage.camera.Object().AddComponent<GlowComposite>();
    stage.engine.Frame(0.1);
    EXPECT_EQ(At(12, 32)[1], 0);

    // The colour changes gradually, so this runs a full second to let it arrive.
    const auto pointAt = [&](engine::Vector2 place) {
        stage.engine.input.mouse = place;
        for (int i = 0; i < 20; ++i)
            stage.engine.Frame(0.05);
    };
    pointAt({32, 32});
    EXPECT_EQ(glow.CurrentColor(), glow.GlowColor);
    // Column 13 is 3 pixels left of the square and column 2 is 14 pixels left. The glow must be
    // pure green and fade with distance.
    const auto near = At(13, 32), far = At(2, 32);
    EXPECT_TRUE(near[1] > 60 && near[0] == 0) << near[1];
    EXPECT_LT(far[1], near[1] / 2);
    pointAt({1, 1});
    EXPECT_EQ(At(13, 32)[1], 0);

    // Without the first camera there is nothing to composite, but the main camera must still show
    // the square.
    before.Destroy();
    stage.engine.Frame(0.1);
    EXPECT_EQ(GlowPrePass::Current(), nullptr);
    EXPECT_EQ(At(32, 32)[1], 255);
}

TEST_F(PictureEffects, ABoxBlurSoftensEdges)
{
    AddSquare();
    auto& blur = stage.camera.Object().AddComponent<ImageEffect_BlurBox>();
    stage.engine.Frame(0.1);
    EXPECT_TRUE(At(13, 32)[0] > 20 && At(18, 32)[0] < 235);
    // The blur works at an eighth of the size, rounded down: 2340 / 8 = 292.5 becomes 292.
    EXPECT_EQ(ImageEffect_BlurBox::BlurredSize({1080, 2340}), std::pair(135, 292));
    blur.BlurSize = 0;
    // With values from 0 to 255, this sum only fits if the first is 0 and the second 255.
    EXPECT_EQ(At(13, 32)[0] + 255, At(18, 32)[0]); // black outside of the square, white inside
}

TEST_F(PictureEffects, ShadowsFallOnThePlaneAndFade)
{
    stage.camera.background = {1, 1, 1};
    // The camera looks straight down from 3.46 m, so 1 m on the ground is 16 pixels.
    stage.camera.Object().transform.SetLocalPosition({0, 3.46f, 0});
    stage.camera.Object().transform.SetLocalRotation(engine::Quaternion::FromEuler({90, 0, 0}));
    MeshBuilder shapes;
    // A roof of 2 m by 0.6 m at a height of 1 m. Its shadow covers about columns 16 to 47 and rows
    // 27 to 36.
    shapes.AddFace({Vector3{-1, 1, -0.3f}, {1, 1, -0.3f}, {1, 1, 0.3f}, {-1, 1, 0.3f}});
    SceneObject& roof =
        stage.Add<MeshRenderer>("Roof", {}, shapes.Build(), std::vector{Asset<Material>::Make("ProjectedShadow")})
            .Object();
    roof.AddComponent<UpdateShadow>().shadowPlane = {0, 1, 0, 0};
    stage.engine.Frame(0.1); // without a light, shadows fall straight down
    EXPECT_LT(At(32, 32)[0], 120);
    // Column 20 is still under the roof, 0.75 m from its middle, but the shadow is already weaker
    // there.
    EXPECT_GT(At(20, 32)[0], At(32, 32)[0] + 30);
    EXPECT_EQ(At(32, 12)[0], 255);
    SceneObject& sun = stage.engine.scene.Create("Light");
    sun.tag = "MainLight";
    // The light falls at 45 degrees, so from a height of 1 m the shadow moves by 1 m, which is 16
    // pixels from row 32 to row 16.
    sun.transform.SetLocalRotation(engine::Quaternion::LookRotation({0, -1, 1}));
    stage.engine.Frame(0.1);
    EXPECT_LT(At(32, 16)[0], 250); // the shadow is now 1 m farther up
    EXPECT_EQ(At(32, 32)[0], 255);
}

TEST_F(PictureEffects, SpriteSheetsPlayTheirCells)
{
    auto& sheet = AddSquare().AddComponent<AnimatedTextureUV>();
    const auto cell = [&] {
        const Material& shown = *sheet.Object().GetComponent<MeshRenderer>()->materials[0];
        // The sheet has 4 by 4 cells. Frame 5 has the offsets 0.25 and 0.25, which gives 1 + 4 *
        // 1.
        return int(shown.textureOffset.x * 4) + 4 * int(shown.textureOffset.y * 4);
    };
    sheet.SetFrame(5);
    EXPECT_EQ(cell(), 5);
    const auto play = [&] {
        std::string cells;
        sheet.Play();
        for (int i = 0; i < 18; ++i) {
            stage.engine.Frame(1 / 30.0);
            cells += char('0' + cell());
        }
        return cells + (sheet.IsPlaying() ? "+" : "");
    };
    // Each cell lasts three frames of 1/30 s. At the end the sheet returns to cell 0, or with
    // setAtEnd stays at the last one. A "+" would mean that it still plays.
    EXPECT_EQ(play(), "001112223330000000");
    sheet.setAtEnd = true;
    EXPECT_EQ(play(), "001112223333333333");
    sheet.loop = true;
    // A sheet without cells must stay at cell 0, even when it loops.
    sheet.totalCells = 0;
    EXPECT_EQ(play(), "000000000000000000+");
}

TEST_F(PictureEffects, BarsCropTheirPicture)
{
    engine::Picture halves(2, 1); // one red and one blue pixel
    // x * 2 selects red for the first pixel and blue for the second. Both become opaque.
    for (const int x : {0, 1})
        halves.Pixel(x, 0)[x * 2] = halves.Pixel(x, 0)[3] = 255;
    SceneObject& screen = stage.engine.scene.Create("Screen");
    screen.AddComponent<Canvas>();
    SceneObject& bar = stage.engine.scene.Create("Bar", &screen);
    bar.AddComponent<Widget>(engine::Vector2{1280, 1280});
    auto& slider = bar.AddComponent<Slider>();
    SceneObject& fill = stage.engine.scene.Create("fill", &bar);
    fill.AddComponent<Widget>();
    SceneObject& picture = stage.engine.scene.Create("Picture", &fill);
    auto& whole = picture.AddComponent<Widget>(engine::Vector2());
    // The picture stretches over the whole fill, so it shrinks along with it.
    whole.anchor = {0, 0};
    whole.anchorTo = {1, 1};
    auto& blood = picture.AddComponent<BloodImage>();
    blood.sprite = Asset<Sprite>::Make(Asset<Texture>::Make(std::move(halves)));
    slider.Set(50);
    stage.engine.Frame(0.1);
    EXPECT_EQ(At(4, 32), (std::array{255, 0, 0}));
    EXPECT_EQ(At(40, 32), (std::array{0, 0, 0}));
    slider.Set(25);
    stage.engine.Frame(0.1);
    // Only renders. The pixel doesn't matter, but the part of the picture to show is checked after
    // drawing.
    At(0, 0);
    EXPECT_EQ(blood.to.x, 0.25f);
}
