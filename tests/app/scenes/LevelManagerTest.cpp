#include "app/scenes/LevelManager.h"
#include "app/TestApplication.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"
#include "script/Value.h"
#include "services/MatchDataManager.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

/// Records which functions are called, and offers a loading bar that shows the reported progress at once.
const char* const kScripts = R"(
    called = ""
    local function module(name, given)
        _G[name] = setmetatable(given, {__index = function(_, key)
            return function() called = called .. key .. " " end
        end})
    end
    module("MatchModule", {})
    module("Event", {})
    local bar
    module("Network", {
        CSMatchLoading = function(side, stage) called = called .. side .. ":" .. stage .. " " end,
    })
    module("Game", {
        SetDefaultGraphics = type, OnDestroy = type, CreateNPCTeamData = type,
        ShowLoadingPanel = function()
            local object = SceneObject.Create("Panel")
            object:SurviveLoads()
            bar = Prefab.Load("Bar"):Instantiate(object):GetComponent("Slider")
        end,
        GetLoadProgressBar = function() return bar end,
        EventBrocast = function(event, value)
            if event == "ChangeLoadingValue" then bar:Set(value) else called = called .. event .. " " end
        end,
        CanLoadStoryAsset = function() return 0 end,
    })
    function Main() end
    function Game.TakeCalled()
        local all = called
        called = ""
        return all
    end
)";

class LevelManagerTest : public testing::Test {
protected:
    LevelManagerTest()
    {
        application.engine.resources.Add("Bar", "<Object><Slider/></Object>");
        EXPECT_TRUE(application.Start());
        application.root->destination = "menu";
        levels = application.root->LevelManager();
        Called();
    }
    /// Returns the names of the functions that have been called since this was last called.
    std::string Called() { return Util::CallMethod("Game", "TakeCalled").at(0).As<std::string>(); }
    /// Waits until the main scene is ready. Returns the time that it took.
    double WaitForSceneMain()
    {
        const double start = application.engine.clock.Time();
        application.RunUntil([&] { return levels->InSceneMain(); });
        return application.engine.clock.Time() - start;
    }

    engine::LogCapture log;
    TestApplication application{kScripts};
    LevelManager* levels = nullptr;
};

/// A report such as "0:30" means that side 0 has loaded 30 percent. Once everything is loaded, the next report only
/// comes when the loading bar is full.
TEST_F(LevelManagerTest, ReportsOneLoadingStagePerFrame)
{
    for (const auto& [progress, stages] :
         std::initializer_list<std::pair<float, const char*>>{{70, "0:30 0:60 "}, {85, "0:30 0:60 0:80 "}, {100, ""}})
    {
        MatchSetting::Instance().SetMatchEndType(MatchEndType::MatchForceEnd); // the user gave up the last match
        levels->LoadScene(EScene::SceneBattle_new);
        EXPECT_EQ(MatchSetting::Instance().MatchEndType, MatchEndType::None);
        levels->ExLoadResourceValue(20);
        application.engine.Frame(0.01); // loads the scene at its end
        Called();
        levels->ExLoadResourceValue(progress);
        std::string all;
        for (int i = 0; i < 5; ++i) {
            application.engine.Frame(0.01);
            std::string now = Called();
            now.erase(std::min(now.find("OnCS"), now.size())); // without data, the match may already have been left
            EXPECT_LE(std::ranges::count(now, ':'), 1);
            all += now;
        }
        EXPECT_EQ(all, stages);
    }
}

TEST_F(LevelManagerTest, TheMainSceneComesWithItsPanel)
{
    levels->LoadScene(EScene::SceneMain);
    EXPECT_FALSE(levels->InSceneMain());
    EXPECT_LT(WaitForSceneMain(), 3);
    EXPECT_EQ(Called(), "EnterSceneMainPre Login_Close EnterSceneMain InitMatch ");

    // The scene doesn't wait for a loading panel that has been closed.
    levels->LoadScene(EScene::SceneMain);
    application.engine.Frame(0.1);
    application.engine.scene.Find("Panel")->Destroy();
    EXPECT_LT(WaitForSceneMain(), 3);

    // The scene isn't ready before the server has answered the login.
    levels->LoadScene(EScene::SceneMain);
    levels->SetWaitLoginMsg(true);
    Called();
    for (int i = 0; i < 90; ++i)
        application.engine.Frame(0.1);
    EXPECT_FALSE(levels->InSceneMain());
    EXPECT_EQ(Called(), "EnterSceneMainPre OnReRequestLoginMsg OnReRequestLoginMsg ");
    levels->SetWaitLoginMsg(false);
    EXPECT_LT(WaitForSceneMain(), 5.1);
}

/// This happens when the connection is restored while a match is being loaded.
TEST_F(LevelManagerTest, ASecondLoadCancelsTheFirst)
{
    levels->LoadScene(EScene::SceneBattle_new);
    for (int i = 0; i < 3; ++i)
        application.engine.Frame(0.01);
    levels->LoadScene(EScene::SceneMain);
    Called();
    WaitForSceneMain();
    EXPECT_EQ(Called(), "EnterSceneMainPre Login_Close EnterSceneMain InitMatch ");
    EXPECT_FALSE(application.engine.scene.Find("Battle"));
}

TEST_F(LevelManagerTest, LeavesAMatchThatCannotBegin)
{
    levels->LoadScene(EScene::SceneBattle_new);
    application.RunUntil([&] { return log.Contains("Can't start a match"); });
    const std::string called = Called();
    EXPECT_TRUE(called.ends_with("OnCSGetTeamData ")) << called; // and no EnterSceneBattle
}

TEST_F(LevelManagerTest, CanReturnToTheLoginInAnyFrame)
{
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i)
            application.engine.Frame(0.25); // long enough for a loading bar to fill up in a few frames
    };
    for (const EScene from : {EScene::SceneMain, EScene::SceneBattle_new, EScene::Empty}) {
        for (int frames = 0; frames < 15; ++frames) { // by then, every scene is loaded
            SCOPED_TRACE(frames);
            levels->LoadScene(from);
            run(frames);
            levels->ToLogin();
            Called();
            run(15);
            ASSERT_EQ(Called(), "Login_Close CloseLoading ShowLoginPanel ");
            ASSERT_EQ(levels->CurrentScene, EScene::Empty);
        }
    }
}

} // namespace
