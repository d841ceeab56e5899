/*
 * Checks that neither the manager of native panels nor that of script panels makes a second panel
 * while one exists, and that closed panels go away and can be opened again. Panels are counted by
 * name among the children of the object tagged GuiCamera. The tests run a frame between closing a
 * panel and counting, so that the removal has been carried out. The last test checks the width
 * that remains beside a notch.
 */
#include "ui/PanelManager.h"

#include "engine/Log.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "ui/LuaBehaviour.h"
#include "ui/panels/CmWaitView.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

#include <thread>

using namespace drevan;

namespace {

class PanelManagerTest : public testing::Test, public PanelStage {
protected:
    size_t Count(const std::string& name) const
    {
        const auto& panels = engine.scene.FindByTag("GuiCamera")->Children();
        return size_t(std::ranges::count(panels, name, [](const auto& panel) { return panel->name; }));
    }
    void Create(const script::Function& func = {})
    {
        panels->CreatePanel("Common", "Shop", "Window", script::Table(), true, func, 0);
    }
    bool Has(const char* package) { return engine.Get<stage::UiPackages>().Has(package); }
};

} // namespace

TEST_F(PanelManagerTest, OpensEachPanelOnce)
{
    constexpr auto kWait = UiPanelKind::CmWait;
    auto* view = manager->Creat<CmWaitView>(kWait);
    ASSERT_TRUE(view);
    // While the view lives, a second call returns the same one and builds nothing.
    EXPECT_EQ(manager->Creat<CmWaitView>(kWait), view);
    EXPECT_EQ(Count("CmWaitPanel"), 1);
    manager->Hide(kWait);
    EXPECT_FALSE(view->UIPanel->IsShown());
    manager->Show(kWait);
    EXPECT_TRUE(view->UIPanel->IsShown());
    // CmWait is not of this type and has to survive. Closing its own type, Resident, also removes
    // its package.
    manager->ClosePanels(PanelType::SceneMian);
    EXPECT_EQ(CmWaitView::Instance(), view);
    manager->ClosePanels(PanelType::Resident);
    EXPECT_FALSE(Has("CmWait"));
    Frames(1);
    EXPECT_EQ(Count("CmWaitPanel"), 0);

    view = manager->Creat<CmWaitView>(kWait);
    view->Object().Destroy(); // bypasses UIManager
    Frames(1);
    EXPECT_FALSE(CmWaitView::Instance());
    // The view was destroyed without the manager's help, so the manager must not rely on having
    // created it before, but build a new one.
    manager->ShowWait("Again");
    EXPECT_TRUE(CmWaitView::Instance());

    const engine::LogCapture log;
    EXPECT_FALSE(manager->Creat<View>(UiPanelKind::Login)); // no package
    EXPECT_GT(log.Lines().size(), 0);
}

TEST_F(PanelManagerTest, CreatesEachScriptPanelOnce)
{
    ASSERT_TRUE(scripts->Run("count = 0 function Opened(_, panel) count = count + 1 end", "test"));
    const engine::LogCapture log;
    // This attempt fails, and it must leave nothing behind that blocks the same panel once the
    // package is there.
    Create();
    EXPECT_TRUE(log.Contains("PanelManager CreatePanel Error : Shop")); // the package isn't there yet
    atlases->AddPackage("Common", "canvas_common", "Test");
    for (int i = 0; i < 2; ++i)
        Create();
    EXPECT_EQ(Count("ShopPanel"), 1);
    // The panel exists, but its canvas starts hidden.
    EXPECT_FALSE(Find("ShopPanel")->GetComponent<stage::Canvas>()->IsShown());
    panels->ClosePanel("Whatever", "Shop");
    // The panel closed just before must not pass for an open one, or this call would do nothing
    // and no panel would be left after the frame.
    Create(); // in the same frame
    Frames(1);
    EXPECT_EQ(Count("ShopPanel"), 1);
    Find("ShopPanel")->GetComponent<View>()->UIPanel = nullptr; // as scripts may do
    // Closing has to work without UIPanel. The first argument is not the panel's package, Common,
    // so the second one alone decides which panel is meant.
    panels->ClosePanel("Whatever", "Shop");
    Frames(1);
    EXPECT_EQ(Count("ShopPanel"), 0);

    for (int i = 0; i < 2; ++i) // the second call comes before the first panel is there
        panels->CreatePanelAsyncEntry("CmWait", "SceneAllAB", script::Table(), false, {}, 0);
    for (int i = 0; i < 5000 && !Find("CmWaitPanel"); ++i) {
        Frames(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // Gives a second panel time to appear, in case the second call started one.
    Frames(5);
    EXPECT_EQ(Count("CmWaitPanel"), 1);
    panels->ClosePanel("CmWait", "CmWait");
    panels->RemovePackage("CmWait");
    EXPECT_FALSE(Has("CmWait"));
}

TEST_F(PanelManagerTest, LeavesRoomForANotch)
{
    AppConst::IsNotchInScreen = true;
    AppConst::NotchScreenScaleX = 0.9f;
    engine::SceneObject& component = engine.scene.Create("Main", engine.scene.FindByTag("GuiCamera"));
    component.AddComponent<stage::Widget>();
    auto& content = engine.scene.Create("UI", &component).AddComponent<stage::Widget>(engine::Vector2());
    // Anchored from corner to corner, the content follows the width of its parent, so a smaller
    // width comes from the adaption.
    content.anchor = {0, 0};
    content.anchorTo = {1, 1};
    PanelManager::ScreenAdaption(component);
    // The adaption has been made by now. The flag is static and must not reach other tests.
    AppConst::IsNotchInScreen = false;
    // Areas are read after rendering, which lays out the widgets at this width.
    Render(1560, 720);
    // 1560 * 0.9 = 1404: the child named UI gives way to the notch, while its parent keeps the
    // full width.
    EXPECT_NEAR(content.Area().Size().x, 1404, 0.1f);
    EXPECT_NEAR(component.GetComponent<stage::Widget>()->Area().Size().x, 1560, 0.1f);
}
