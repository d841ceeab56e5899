/*
 * Builds widgets from prefabs written in the tests and checks how they follow the language,
 * scripts, calls and touches. Make registers the prefab as a resource, puts an instance below the
 * object tagged GuiCamera and runs one frame, so the widgets have started when it returns.
 * Packages and script functions that they need at their start must therefore be there before Make
 * is called.
 */
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/UiPackages.h"
#include "ui/PanelStage.h"
#include "ui/widgets/CanvasSelector.h"
#include "ui/widgets/FontLoader.h"
#include "ui/widgets/LocalizedText.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

class WidgetsTest : public testing::Test, public PanelStage {
protected:
    const engine::SceneObject& Make(const char* prefab)
    {
        // Each test calls Make once, so one fixed resource name is enough.
        engine.resources.Add("Made", prefab);
        const engine::SceneObject& made =
            engine.resources.Load<stage::Prefab>("Made")->Instantiate(engine.scene.FindByTag("GuiCamera"));
        Frames(1);
        return made;
    }
};

} // namespace

TEST_F(WidgetsTest, TextsFollowTheLanguage)
{
    const engine::SceneObject& made = Make(R"(
        <Object>
          <Object name="Bold"><LocalizedText localization="Confirm" style="Bold"/></Object>
          <Object name="Italic"><LocalizedText text="Plain" style="Italic"/></Object>
        </Object>)");
    const auto& bold = *made.Find("Bold")->GetComponent<LocalizedText>();
    const auto& italic = *made.Find("Italic")->GetComponent<LocalizedText>();
    // Confirm is a key, and OK is its English text. The other object has no key and keeps the text
    // from its prefab.
    EXPECT_EQ(bold.text, "OK");
    EXPECT_EQ(bold.font, "Bold");
    EXPECT_EQ(italic.text, "Plain");
    EXPECT_EQ(italic.font, "Regular");
    // The weight is already in the chosen font, so the style goes back to Normal.
    EXPECT_EQ(bold.style, FontStyle::Normal);

    AppConst::systemLanguage = "ko";
    FontLoader::LoadFonts();
    EXPECT_EQ(FontLoader::BoldFont(), "KoreanBold");
    AppConst::systemLanguage = "en";
    // Fonts are static and follow the language only when this is called, so it also restores them
    // for later tests.
    FontLoader::LoadFonts();
}

TEST_F(WidgetsTest, PicturesFollowLanguageAndScripts)
{
    // The script gives a bare name, which the widget has to match with the full addresses in its
    // list.
    scripts->Run("Game = {GetSecretaryImageName = function() return 'icon-tick' end}", "test");
    atlases->AddPackage("Common", "canvas_common", "Test");
    // PanelStage sets the language index to 2. It counts from one, so it means the second sprite.
    const engine::SceneObject& made = Make(R"(
        <Object>
          <Object name="Language"><Image/><ImageWithLocalizaton sprites="ui://Common/icon-pass ui://Common/icon-tick"/></Object>
          <Object name="Secretary"><Image/><SecretaryImage images="ui://Common/icon-pass ui://Common/icon-tick"/></Object>
        </Object>)");
    // The second picture is for English, and the one that the script names.
    const auto tick = engine.Get<stage::UiPackages>().Load<stage::Sprite>("ui://Common/icon-tick");
    // Without this check a sprite that failed to load would equal an image that has none.
    ASSERT_TRUE(tick);
    for (const char* name : {"Language", "Secretary"})
        EXPECT_EQ(made.Find(name)->GetComponent<stage::Image>()->sprite, tick);
}

TEST_F(WidgetsTest, SelectorsWrapAround)
{
    const engine::SceneObject& made = Make(R"(
        <Object>
          <CanvasSelectorGroup/>
          <Object name="First"><CanvasChildSelector/><Object name="Up"/><Object name="Down"/></Object>
          <Object name="Second"><CanvasChildSelector index="1"/><Object name="Up"/><Object name="Down"/></Object>
        </Object>)");
    auto& group = *made.GetComponent<CanvasSelector>();
    EXPECT_TRUE(made.Find("Second/Down")->IsActive());
    group.NextValue();
    group.NextValue();
    EXPECT_EQ(group.Index(), 0);
    // Second began at its own index 1. Two steps from there would lead back to Down, so Up shows
    // that it takes over the group's index, which went from 0 to 1 and back to 0.
    EXPECT_TRUE(made.Find("Second/Up")->IsActive());
    EXPECT_FALSE(made.Find("Second/Down")->IsActive());
    // A remainder by the number of options would divide by zero here, so an empty selector has to
    // be handled apart.
    CanvasSelector().NextValue(); // has no options
}

TEST_F(WidgetsTest, TouchAreasCanBePolygonsAndExtensions)
{
    const engine::SceneObject& made = Make(R"(
        <Object>
          <Object name="Triangle"><Widget size="200 200" anchor="0.5 0.5"/><UIPolygon points="-100 -100, 100 -100, 0 100"/></Object>
          <Object name="Button" at="300 0">
            <Widget size="60 60" anchor="0.5 0.5"/><Button/>
            <Object name="More" at="100 0"><Widget size="60 60" anchor="0.5 0.5"/><TouchButtonExtend/></Object>
          </Object>
        </Object>)");
    // Lays out the widgets at 1280 by 720, which the pointer needs to find them. The prefab's
    // origin is then at (640, 360).
    Render();
    const auto& pointer = engine.Get<stage::Pointer>();
    EXPECT_EQ(pointer.At({640, 360}), made.Find("Triangle"));
    // Touches count from the top, so this point is 80 left of the middle and 80 above it. That is
    // inside the widget's square, but at this height the triangle reaches only 10 to either side.
    EXPECT_NE(pointer.At({560, 280}), made.Find("Triangle"));
    EXPECT_NE(pointer.At({720, 280}), made.Find("Triangle"));

    int clicks = 0;
    made.Find("Button")->GetComponent<stage::Button>()->onClick = [&] { ++clicks; };
    // The extension's middle is at 640 + 300 + 100 = 1040. The button itself ends at 970, so the
    // click can reach it only through the extension.
    engine.input.BeginTouch(1, {1040, 360});
    Frames(1);
    engine.input.EndTouch(1);
    Frames(1);
    EXPECT_EQ(clicks, 1);
}
