/*
 * Starts the whole application and checks what then works, which reason is logged when a start
 * fails, and how settings and garbage are handled. The tests give a TestApplication its main
 * script, may change its files or managers, and only then call Start. The global allocation
 * functions are replaced so that a test can make large allocations fail. Most results are read
 * back through script calls or from a LogCapture.
 */
#include "app/MainManager.h"

#include "app/scripts/LuaManager.h"
#include "app/TestApplication.h"
#include "data/AppConst.h"
#include "data/PitchAreaMgr.h"
#include "engine/Log.h"
#include "script/Value.h"
#include "stage/screen/ScreenSounds.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <new>

using namespace drevan;
using engine::LogCapture;
using engine::LogLevel;
using script::Value;

namespace {

// Initialised at compile time, so the limit is already in force for allocations made before main.
// It is atomic because other threads allocate too.
std::atomic<size_t> largestAllocation = SIZE_MAX; ///< in bytes; anything larger fails

// Replaces a file with text that isn't an asset package, so that opening it must fail.
void Spoil(const char* file) { engine::WriteFile(Util::DataPath() + file, "spoilt"); }

} // namespace

// If these were inlined, the compiler would warn of mismatched allocations.
[[gnu::noinline]] void* operator new(size_t size)
{
    // This replaces the operator for the whole program, so the limit must be lifted again as soon
    // as a test no longer needs it.
    void* memory = size <= largestAllocation ? std::malloc(size) : nullptr;
    return memory ? memory : throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    return size <= largestAllocation ? std::malloc(size) : nullptr;
}
// The memory comes from malloc and so must go back through free. Both forms are replaced, as the
// compiler may call either.
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

TEST(MainManager, StartsEverything)
{
    // Declared before the application, so that it still records while the application ends.
    LogCapture log;
    auto application = std::make_unique<TestApplication>(R"(
        local other = require "System/Reflection/Other"
        Game = {SetDefaultGraphics = type, Greet = other}
        function Game.OnDestroy()
            LuaHelper.GetGameSDKManager():OnLogOut()
            Util.LogError("bye")
        end
        function Main() Starts = (Starts or 0) + 1 end
        function Game.CountStarts() return Starts end
    )");
    // Must be saved before Start, as the main script requires this module as soon as it runs. The
    // folders of the module's name become part of the package's name.
    TestApplication::SaveScript("lua_system_reflection", "Other", "return LTLocalization.GetText");
    ASSERT_TRUE(application->Start());
    EXPECT_EQ(Util::CallMethod("Game", "Greet", {"Hello"}), std::vector<Value>{"Good day"});
    EXPECT_GT(PitchAreaMgr::AreaCount(), 0);
    EXPECT_FALSE(AppConst::DebugMode || AppConst::IsEditModel);
    EXPECT_TRUE(application->root->LoadEnd);

    // The new scene is empty, so whatever is found after the change must have been kept from the
    // old one.
    application->engine.scene.Define("Next", [](engine::Scene&) {});
    application->engine.scene.Load("Next");
    application->engine.Frame(0.01);
    EXPECT_EQ(MainManager::Instance(), application->root); // survives, and so do the managers on the same object
    EXPECT_TRUE(application->engine.scene.Find("DontDestoryRoot"));

    // The scripts can start again, as after an update.
    engine::Facade& facade = *application->engine.facade;
    application->root->LuaManager()->Close();
    // With the scripts closed, a call returns no values instead of failing.
    EXPECT_TRUE(Util::CallMethod("Game", "CountStarts").empty());
    facade.RemoveManager("LuaManager");
    EXPECT_TRUE(facade.AddManager<LuaManager>("LuaManager").InitStart());
    application->engine.Frame(0.01);
    // A count of 1 rather than 2 shows that the scripts run in a new state, without the globals of
    // the old one.
    EXPECT_EQ(Util::CallMethod("Game", "CountStarts"), std::vector<Value>{1});
    // Must be checked before the application ends, as OnDestroy logs an error on purpose.
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);

    // Ending the application calls Game.OnDestroy, which still has to find the script functions
    // and managers that it uses.
    application.reset();
    EXPECT_TRUE(log.Contains("bye"));
}

TEST(MainManager, ReportsWhyAStartFailed)
{
    const char* const good = "function Main() end";
    // `spoil` runs between the construction of the application and its start; an empty one changes
    // nothing. `reason` is a part of the text that the log must contain.
    struct Case {
        const char* name;
        const char* script;
        std::function<void(engine::Facade&)> spoil;
        const char* reason;
    };
    const Case cases[] = {
        {"broken script", "function Main(", {}, "Main.lua:1:"},
        {"failing script", "function Main() error('oh') end", {}, "Main.lua:1: oh"},
        {"script that closes the script manager",
         "function Main() SceneObject.FindInScene('GameManager'):GetComponent('LuaManager'):Close() end",
         {},
         "The scripts closed themselves"},
        {"no Main", "", {}, "Lua function Main not exists"},
        {"no scripts", good, [](auto&) { Spoil("lua/lua64/lua.morva3d"); }, "lua.morva3d isn't an asset package"},
        {"not enough memory for the tables", good, [](auto&) { largestAllocation = 20000; },
         "ReadConfigBin: std::bad_alloc"},
        {"no texts", good, [](auto&) { Spoil("localization.morva3d"); }, "localization.morva3d isn't an asset package"},
        {"no manifest", good, [](auto&) { Spoil("PackagedAssets"); }, "PackagedAssets isn't an asset package"},
        {"wrong type of resource manager", good,
         [](engine::Facade& facade) { facade.AddManager<stage::AudioSource>("ResourceManager"); },
         "The start-up failed: std::bad_cast"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        LogCapture log;
        TestApplication application(c.script);
        // Calling an empty std::function would throw, hence the check.
        if (c.spoil) c.spoil(*application.engine.facade);
        EXPECT_FALSE(application.Start());
        // Lifted right after the start, whichever case it was. Otherwise the checks below and the
        // next cases would run out of memory too.
        largestAllocation = SIZE_MAX;
        EXPECT_TRUE(log.Contains(c.reason));
        // Removes the messages of the failed start, so that the last check sees only what the call
        // below adds.
        log.Clear();
        Util::CallMethod("Game", "OnDestroy"); // no effect, as the scripts don't run
        EXPECT_TRUE(log.Lines().empty());
    }
}

TEST(LuaBehaviour, CollectsGarbageOnceForAllPanels)
{
    // Each panel's OnDestroy puts a new table into `garbage`, whose values are weak. Nothing else
    // refers to these tables, so a collection removes them, and the length tells whether one has
    // taken place.
    LogCapture log;
    TestApplication application(R"(
        Game = {SetDefaultGraphics = type, Left = function() return #garbage end}
        function Main() end
        function Game.Leave()
            garbage = setmetatable({}, {__mode = "v"})
            for _ = 1, 3 do
                local object = SceneObject.Create("Panel")
                LuaBehaviour.AddTo(object):Init({OnDestroy = function() garbage[#garbage + 1] = {} end}, 0, nil)
                object:Destroy()
            end
        end
    )");
    ASSERT_TRUE(application.Start());
    Util::CallMethod("Game", "Leave");
    application.engine.Frame(0.01);
    // All three are still there after the first frame. If each panel collected for itself, the
    // tables of the earlier ones would be gone by now.
    EXPECT_EQ(Util::CallMethod("Game", "Left"), std::vector<Value>{3});
    application.engine.Frame(0.01);
    // A single collection in the next frame has removed all three.
    EXPECT_EQ(Util::CallMethod("Game", "Left"), std::vector<Value>{0});
}

TEST(MainManager, KeepsThePasswordSecret)
{
    const TestFolder folder;
    {
        // The inner block ends the engine before the file is read, so that the settings have been
        // written by then.
        engine::Engine engine(folder.path / "settings");
        MainManager::CreateScene(engine.scene);
        engine.settings.SetString(AppConst::Settings_UserPassWord, "open sesame");
    }
    EXPECT_EQ(engine::ReadFile(folder.path / "settings")->find("open sesame"), std::string::npos);
}

TEST(MainManager, KeepsTheSoundOffIfConfigured)
{
    for (const bool on : {true, false}) {
        engine::Engine engine;
        // Set before the scene is created, as its sound source is already checked right after
        // that. When the sound is on, nothing is set, which also tests the default.
        for (const char* sound : {"BackSound", "SoundEffect"})
            if (!on) engine.settings.SetInt(AppConst::SettingKey(sound), 0);
        const MainManager& root = MainManager::CreateScene(engine.scene);
        EXPECT_EQ(root.Object().GetComponent<stage::AudioSource>()->IsEnabled(), on);
        for (int i = 0; i < 2; ++i)
            engine.Frame(0);
        // The volume is compared with a bool, so it must be exactly 1 or 0.
        EXPECT_EQ(engine.Get<stage::ScreenSounds>().volume, on);
    }
}
