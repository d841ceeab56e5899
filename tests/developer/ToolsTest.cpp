#include "developer/Tools.h"

#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "developer/AnimationViewer.h"
#include "engine/Log.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Button.h"
#include "stage/screen/UiPackages.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

struct ToolsTest : testing::Test, PanelStage {
    ToolsTest()
    {
        Tools::Register(engine);
        for (const std::string package : {"Common", "Tools", "TreeView"})
            atlases->AddPackage(package, "canvas_" + engine::ToLower(package), "Test");
    }
};

} // namespace

TEST_F(ToolsTest, OpensPackagesAndFolders)
{
    auto& tools = engine.scene.Create("Tools").AddComponent<Tools>();
    Frames(1);
    tools.TogglePackages();
    Frames(2);
    engine::Picture sheet(1280, 360);
    AddTo(sheet, 0);
    tools.TogglePackages();
    tools.Object().Children().front()->GetComponent<stage::Button>()->onClick();
    Frames(2);
    AddTo(sheet, 1);
    EXPECT_TRUE(stage::LooksLike(sheet, "tools"));
}

TEST_F(ToolsTest, PlaysAnyClipAndShowsTheBallAtTheFoot)
{
    ConfigMgr::Instance().ReadBinDone(DemoTables());
    engine::SceneObject& object =
        engine.Get<stage::UiPackages>().Load<stage::Prefab>("ui://Tools/AnimationViewer")->Instantiate();
    Frames(1);
    auto& viewer = *object.GetComponent<AnimationViewer>();
    const std::string folder = DREVAN_SOURCE_DIR "/content/clips/";
    ASSERT_TRUE(viewer.LoadAnimation(folder + "set/shot_across_idle.txt"));
    const auto ball = [&] { return object.Find("Ball"); };
    for (int i = 0; i < 100 && !ball()->IsActive(); ++i)
        Frames(1);
    ASSERT_TRUE(ball()->IsActive());
    EXPECT_TRUE(stage::LooksLike(Look(640, 360), "animation-viewer"));

    engine::LogCapture log;
    EXPECT_FALSE(viewer.LoadAnimation(folder + "movements.txt"));
    EXPECT_FALSE(viewer.LoadAnimation(folder));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    ConfigMgr::Instance().Clear();
}
