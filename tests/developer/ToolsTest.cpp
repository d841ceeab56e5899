/*
 * Opens the debugging tools, lets frames pass and checks what they draw and what they change. The
 * tests on the fixture register the tools on a small stage, add them to new objects and compare
 * pictures with stored ones. The last two tests start a whole game instead, put the tools below
 * the root that holds the game's managers, and wait for scenes and panels to appear. The demo
 * tables live in a singleton, so tests that load them also clear them.
 */
#include "developer/Tools.h"

#include "app/RealGame.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "data/MatchData.h"
#include "developer/AnimationViewer.h"
#include "developer/DeveloperWindows.h"
#include "developer/FileDialog.h"
#include "developer/RecordingSkillsVideoTool.h"
#include "developer/SceneBattleDebug.h"
#include "driver/Launch.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "script/State.h"
#include "services/MatchDataManager.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/TextField.h"
#include "stage/screen/UiPackages.h"
#include "ui/Layout.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

#include <regex>

using namespace drevan;

namespace {

struct ToolsTest : testing::Test, PanelStage {
    ToolsTest()
    {
        Tools::Register(engine);
        // The atlas names are in lower case, so the package "TreeView" gets "canvas_treeview".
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
    // This has room for two pictures of 640 by 360, in the cells 0 and 1.
    engine::Picture sheet(1280, 360);
    AddTo(sheet, 0);
    tools.TogglePackages();
    // The second toggle has undone the first, so the next picture shows what this click brings up.
    // The click relies on the first child having a button.
    tools.Object().Children().front()->GetComponent<stage::Button>()->onClick();
    Frames(2);
    AddTo(sheet, 1);
    EXPECT_TRUE(stage::LooksLike(sheet, "tools"));
}

TEST_F(ToolsTest, MatchStoredPictures)
{
    ConfigMgr::Instance().ReadBinDone(DemoTables());
    engine.facade->AddManager<MatchDataManager>("MatchDataManager");
    auto& tools = engine.scene.Create("Tools").AddComponent<Tools>();
    Frames(1);
    // Six cells of 640 by 360, numbered 0 to 5. They are filled out of order, so a new picture
    // needs a free number rather than the next one.
    engine::Picture sheet(1280, 1080);
    AddTo(sheet, 0);                 // only lays out the screen, as the next picture replaces this one
    engine.input.mouse = {264, 345}; // over the only button
    tools.Toggle<UiTouchTarget>();
    Frames(1);
    AddTo(sheet, 0);
    tools.Toggle<UiTouchTarget>();
    Frames(1);

    tools.Toggle<MemoryProfile>();
    Frames(1);
    // Each run of digits and dots becomes a single 0, so "12.5" and "1024" look the same in the
    // picture. This has to come after the frame that fills the labels and right before the picture
    // is taken.
    for (auto* label : engine.scene.Find("DebugScreen")->GetComponentsBelow<stage::Label>())
        label->text = std::regex_replace(label->text, std::regex("[0-9.]+"), "0"); // the numbers differ each time
    AddTo(sheet, 5);
    tools.Toggle<MemoryProfile>();

    Layout score(tools.Object(), "ui://Tools/SceneBattleDebug");
    score.Object().AddComponent<SceneBattleDebug>();
    Frames(2);
    AddTo(sheet, 1);
    score.Object().Destroy();

    // The folder belongs to the source tree, so the stored picture depends on what that folder
    // holds.
    FileDialog::GetOpenFileName(tools.Object(), DREVAN_SOURCE_DIR "/content/clips", {});
    Frames(2);
    AddTo(sheet, 2);
    tools.Object().Destroy();

    // The first scene goes to cell 3 and the second to cell 4. Each is destroyed, and a frame
    // passes, before the next one is loaded.
    for (int number = 3; const std::string scene : {"AnimatorStart", "Cameras"}) {
        engine::SceneObject& shown =
            engine.Get<stage::UiPackages>().Load<stage::Prefab>("ui://Tools/" + scene)->Instantiate();
        Frames(20);
        AddTo(sheet, number++);
        shown.Destroy();
        Frames(1);
    }
    EXPECT_TRUE(stage::LooksLike(sheet, "tools-more"));
    // The checks above don't end the test when they fail, so the tables are cleared even if the
    // picture differs.
    ConfigMgr::Instance().Clear();
}

TEST_F(ToolsTest, HideTheControlsOverAMatch)
{
    // Two empty objects are enough here, as the tool finds them by their names. Only the stick is
    // to be hidden, because only hidesStick is set.
    const engine::SceneObject& stick = engine.scene.Create("TouchControlsCanvas");
    const engine::SceneObject& bars = engine.scene.Create("MatchCanvas");
    auto& tool = engine.scene.Create("Tool").AddComponent<RecordingSkillsVideoTool>();
    tool.hidesStick = true;
    Frames(2); // the objects are found in the first frame
    EXPECT_TRUE(!stick.IsActive() && bars.IsActive());
    tool.isOn = false;
    Frames(2);
    EXPECT_TRUE(stick.IsActive());
    tool.isOn = true;
    Frames(2);
    // The tool was switched on again so that it goes away while the stick is hidden. Its removal
    // has to bring the stick back, just as switching it off does.
    tool.Destroy();
    Frames(1);
    EXPECT_TRUE(stick.IsActive());
}

TEST_F(ToolsTest, PlaysAnyClipAndShowsTheBallAtTheFoot)
{
    ConfigMgr::Instance().ReadBinDone(DemoTables());
    engine::SceneObject& object =
        engine.Get<stage::UiPackages>().Load<stage::Prefab>("ui://Tools/AnimationViewer")->Instantiate();
    Frames(1);
    auto& viewer = *object.GetComponent<AnimationViewer>();
    const std::string folder = DREVAN_SOURCE_DIR "/content/clips/";
    for (const auto& file : std::filesystem::directory_iterator(folder + "set")) {
        // A clip that fails doesn't stop the loop, so one run names all the broken files.
        EXPECT_TRUE(viewer.LoadAnimation(file.path())) << file.path();
        Frames(1);
    }
    ASSERT_TRUE(viewer.LoadAnimation(folder + "set/shot_across_idle.txt"));
    const auto ball = [&] { return object.Find("Ball"); };
    // The ball appears only at some point of the clip. The limit of 100 frames makes the test fail
    // rather than hang if it never does.
    for (int i = 0; i < 100 && !ball()->IsActive(); ++i)
        Frames(1);
    ASSERT_TRUE(ball()->IsActive());
    EXPECT_TRUE(stage::LooksLike(Render(640, 360), "animation-viewer"));

    engine.input.BeginTouch(1, {416, 32}); // the middle of the slider
    // The touch has to last for a frame, or the slider would have no chance to see it.
    Frames(1);
    engine.input.EndTouch(1);
    EXPECT_EQ(object.Find("Canvas/PlayBtn/Text")->GetComponent<stage::Label>()->text, "Play")
        << "touching the slider should pause the clip";

    engine::LogCapture log;
    // Neither a file of another kind nor a folder is a clip. Each is refused with one error, which
    // makes two.
    EXPECT_FALSE(viewer.LoadAnimation(folder + "movements.txt"));
    EXPECT_FALSE(viewer.LoadAnimation(folder));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    ConfigMgr::Instance().Clear();
}

TEST(ToolsInTheGame, LeadFromTheMenuToTheirScenes)
{
    RealGame game;
    Tools::Register(game.engine);
    const auto menu = [&] { return game.engine.scene.Find("MainPanel"); };
    ASSERT_TRUE(game.RunUntil(menu));
    game.engine.resources.Load<stage::Prefab>("Tools")->Instantiate(game.root->DontDestoryRoot);
    // The prefab was added last, so the tools are the last child of the root.
    game.root->DontDestoryRoot->Children().back()->GetComponent<Tools>()->LoadScene("AnimationViewer");
    EXPECT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("AnimationViewer"); }));
    EXPECT_FALSE(menu()); // it would cover everything
}

TEST(ToolsInTheGame, EndAMatchWithAnyScore)
{
    RealGame game;
    Tools::Register(game.engine);
    ASSERT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("MainPanel"); }));
    game.engine.resources.Load<stage::Prefab>("Tools")->Instantiate(game.root->DontDestoryRoot);
    game.root->LuaManager()->GetState()->Run("Game.Play {kind = 'friendly'}", "test");
    ASSERT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InMatch(); }));
    game.root->DontDestoryRoot->Children().back()->GetComponent<Tools>()->ToggleScore();
    game.engine.Frame(0.03);
    Launch& launch = *Launch::Instance();
    // The score typed here is applied when the match ends, which the next line brings about by
    // sending the message itself.
    launch.Object().FindBelow("Socre0")->GetComponent<stage::TextField>()->text = "7";
    launch.Do([](Match& match) { match.outbox.Send(MatchEnded{MatchEndType::MatchEnd}); });
    ASSERT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("FinishPanel"); }));
    EXPECT_EQ(game.root->MatchDataManager()->MatchData()->GetGoalCount(0), 7);
    launch.Object().FindBelow("Socre0")->GetComponent<stage::TextField>()->text = "5";
    // By now the match has ended, so the new score is applied by calling the tool directly.
    launch.Object().GetComponentsBelow<SceneBattleDebug>().front()->ShowResult();
    EXPECT_EQ(game.root->MatchDataManager()->MatchData()->GetGoalCount(0), 5) << "also after the match";
}
