/*
 * Builds a small screen from a package held in memory and checks what its lookups return when the
 * prefab has the part, lacks it or has it with another type. The lookups run while the screen is
 * constructed, so the package must be registered and the log captured before that.
 */
#include "ui/Layout.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/UiPackages.h"

#include <gtest/gtest.h>

using namespace drevan;
using stage::Button;
using stage::Label;

/// A screen works even if its prefab lacks parts. One line in the log names them all.
TEST(LayoutTest, ReportsAndReplacesMissingParts)
{
    struct Panel : Layout {
        explicit Panel(engine::SceneObject& screen) : Layout(screen, "ui://Test/Panel") {}
        Label &clock = Get<Label>("Top/Clock"), &misspelt = Get<Label>("Top/Klock");
        // Without a path the lookup means the screen's own object. Top/Clock exists but has no
        // Button, so it counts as lacking too.
        Button &own = Get<Button>(), &other = Get<Button>("Top/Clock");
        // The index is appended to the name: Name0 is in the prefab, Name1 is not.
        std::array<Label*, 2> names = GetRow<Label, 2>("Name");
    };
    engine::PackageWriter writer;
    writer.Add("Test_ui.bytes", "<Package name='Test'/>");
    writer.Add("Panel.prefab", R"(
<Object name="Panel">
  <Button/>
  <Object name="Top"><Object name="Clock"><Label text="45:00"/></Object></Object>
  <Object name="Name0"><Label text="Home"/></Object>
</Object>)");
    engine::Engine engine;
    const auto package = engine::AssetPackage::Open(*writer.Bytes(), "test");
    ASSERT_TRUE(engine.Get<stage::UiPackages>().Add(*package, "Test_ui.bytes"));

    const engine::LogCapture log;
    Panel panel(engine.scene.Create("Screen"));
    EXPECT_EQ(panel.clock.text, "45:00");
    EXPECT_EQ(panel.names[0]->text, "Home");
    EXPECT_EQ(&panel.own.Object(), &panel.Object());
    panel.misspelt.text = "0:00";
    panel.misspelt.Object().SetActive(true);
    panel.other.onClick = [] {};
    EXPECT_FALSE(panel.misspelt.Object().IsActive());
    for (int i = 0; i < 3; ++i)
        engine.Frame(0.1);
    ASSERT_EQ(log.Lines().size(), 1);
    // The parts are named in the order in which the members are declared.
    EXPECT_EQ(log.Lines()[0].text, "ui://Test/Panel lacks Top/Klock (Label), Top/Clock (Button), Name1 (Label)");
}
