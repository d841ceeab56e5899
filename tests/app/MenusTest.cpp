#include "app/LuaManager.h"
#include "app/MainManager.h"
#include "app/ShortGame.h"
#include "data/AppConst.h"
#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "script/Machine.h"
#include "script/State.h"
#include "stage/Below.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Selector.h"
#include "stage/screen/Widget.h"
#include "ui/AtlasManager.h"
#include "ui/Util.h"

#include <gtest/gtest.h>

#include <thread>

using namespace drevan;
using engine::Picture;

namespace {

/// The whole game without a window, a sound device and a network, and somebody who uses its menus.
class MenusTest : public testing::Test {
protected:
    ~MenusTest() override
    {
        AppConst::IsNotchInScreen = false;
        GameDefines::CalculateMatchTime({});
    }

    void Start(const std::string& language = "en", const std::string& destination = "menu")
    {
        engine.reset();
        MatchSetting::Reset();
        engine = std::make_unique<engine::Engine>();
        engine->persistentFolder = game.folder.path.string();
        engine->resources.AddFolder(game.folder.path.string() + "/resources");
        engine->settings.SetString(AppConst::SettingKey("SystemLanguage"), language);
        root = &MainManager::CreateScene(engine->scene);
        AppConst::LoginServerIP.clear();
        root->destination = destination;
        ASSERT_TRUE(WaitForMain());
    }

    void Run(double seconds)
    {
        constexpr double kFrame = 1.0 / 60; // or the game would propose simpler pictures
        for (double time = 0; time < seconds; time += kFrame)
            engine->Frame(kFrame);
    }
    bool RunUntil(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 10000 && !condition(); ++i) {
            Run(0.06);
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // other threads read files
        }
        return condition();
    }

    /// Null when the menu isn't open, or hasn't got that.
    engine::SceneObject* Find(const std::string& menu, const std::string& place) const
    {
        return engine->scene.Find(menu + "Panel/" + menu + "/UI/" + place);
    }
    bool IsShown(const std::string& menu) const
    {
        const engine::SceneObject* panel = engine->scene.Find(menu + "Panel");
        return panel && panel->GetComponent<stage::Canvas>()->IsShown();
    }

    bool WaitForMain()
    {
        const bool isThere = RunUntil([&] { return Find("Main", "Entries/Play"); });
        Run(1.5); // until the loading panel has gone
        return isThere;
    }

    /// With a finger, at the place where it is seen.
    void Touch(const std::string& menu, const std::string& place, int times = 1)
    {
        TakePicture();
        const engine::SceneObject* object = Find(menu, place);
        ASSERT_TRUE(object) << menu << ": " << place;
        const stage::Canvas& canvas = *stage::Canvas::Of(*object);
        const engine::Vector2 middle = object->GetComponent<stage::Widget>()->Area().At({0.5f, 0.5f});
        const engine::Vector3 at =
            canvas.Object().transform.ToLocal(object->transform.ToWorld({middle.x, middle.y, 0}));
        const float scale = float(height) / canvas.Size().y;
        const engine::Vector2 pixel{float(width) / 2 + at.x * scale, float(height) / 2 + at.y * scale};
        for (int i = 0; i < times; ++i) {
            engine->input.BeginTouch(1, pixel);
            engine->Frame(0.03);
            engine->input.EndTouch(1);
            engine->Frame(0.03);
        }
        Run(0.2);
    }
    void Press(const char* key)
    {
        engine->input.Press(key);
        engine->Frame(0.03);
        engine->input.Release(key);
        Run(0.2);
    }
    Picture TakePicture() const { return *engine->Get<stage::Graphics>().TakePicture(width, height); }

    const ShortGame game;
    std::unique_ptr<engine::Engine> engine;
    MainManager* root = nullptr;
    int width = 1280, height = 720;
};

} // namespace

TEST_F(MenusTest, TouchesLeadThroughEachMenuIntoAMatchAndBack)
{
    Start();
    for (const std::string menu : {"Squad", "Settings"}) {
        Touch("Main", "Entries/" + menu, 2);
        EXPECT_TRUE(IsShown(menu) && !IsShown("Main"));
        Touch(menu, "Header/Back", 2);
        EXPECT_TRUE(IsShown("Main")) << menu;
    }
    Touch("Main", "Next/Choose");
    Touch("Match", "Computer/Kinds/friendly");
    Touch("Match", "Computer/Play", 2);
    ASSERT_TRUE(RunUntil([] { return Launch::Instance(); }));
    EXPECT_EQ(Launch::Instance()->Options().difficulty, 60);
    EXPECT_FALSE(IsShown("Match"));
    ASSERT_TRUE(RunUntil([&] { return root->IsMatchStart(); }));
    Launch::Instance()->Do([](Match& match) { match.outbox.Send(MatchEnded{MatchEndType::MatchEnd}); });
    ASSERT_TRUE(RunUntil([&] { return IsShown("Finish"); }));
    Touch("Finish", "GoOn");
    ASSERT_TRUE(WaitForMain());
    EXPECT_FALSE(Launch::Instance());
}

TEST_F(MenusTest, KeysAloneLeadIntoAMatchAndBack)
{
    Start();
    for (const char* key : {"Down", "Down", "Down", "Return"}) // to the settings
        Press(key);
    ASSERT_TRUE(IsShown("Settings"));
    const bool hasRadar = MatchSetting::Instance().RadarMode;
    Press("Return");
    EXPECT_NE(MatchSetting::Instance().RadarMode, hasRadar);
    for (const char* key : {"Down", "Down", "Down", "Right"})
        Press(key);
    EXPECT_EQ(MatchSetting::Instance().TechUIShowType, 1);
    Press("Escape");
    ASSERT_TRUE(IsShown("Main"));
    for (const char* key : {"Up", "Up", "Up", "Return"})
        Press(key);
    ASSERT_TRUE(RunUntil([&] { return IsShown("Finish"); }));
    Press("Return");
    ASSERT_TRUE(WaitForMain());
}

TEST_F(MenusTest, TheUserLinesUpHisSquad)
{
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    const auto numberOf = [&](const std::string& man) {
        return Find("Squad", "Pitch/Men/" + man + "/Shirt/Number")->GetComponent<stage::Label>()->text;
    };
    EXPECT_EQ(numberOf("Man2"), "3");
    Touch("Squad", "Pitch/Men/Man2");
    Touch("Squad", "Pitch/Men/Man11");
    EXPECT_EQ(numberOf("Man2") + " " + numberOf("Man11"), "7 3");
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    EXPECT_EQ(numberOf("Man2"), "7");
}

TEST_F(MenusTest, NothingStaysOfMenusThatAreClosed)
{
    Start();
    const auto count = [&] {
        script::State& scripts = *root->LuaManager()->GetState();
        scripts.CollectGarbage();
        lua_State* lua = scripts.GetMachine().main;
        size_t references = 0;
        for (lua_pushnil(lua); lua_next(lua, LUA_REGISTRYINDEX) != 0; lua_pop(lua, 1))
            ++references;
        const size_t objects = stage::ComponentsBelow<engine::Component>(*engine->scene.FindByTag("GuiCamera")).size();
        return std::tuple(objects, references, root->AtlasManager()->GetPackages());
    };
    decltype(count()) afterFive;
    for (int i = 1; i <= 100; ++i) {
        for (const char* menu : {"Squad", "Settings", "Match"}) {
            Util::CallMethod("Game", "OpenPanel", {menu});
            Util::CallMethod("Game", "OpenPanel", {menu});
            engine->Frame(0.03);
            engine->Frame(0.03);
            EXPECT_EQ(Util::CallMethod("Game", "OneKeyReturn").at(0).As<int>(), 0);
            engine->Frame(0.03);
        }
        if (i == 5) afterFive = count();
    }
    EXPECT_EQ(count(), afterFive);
}

TEST_F(MenusTest, LookAsTheyShould)
{
    const char* const menus[] = {"Squad", "Settings", "Match"};
    const auto shoot = [&](Picture& sheet, int x, int y) { sheet.Paste(TakePicture(), x, y); };
    const auto shootAll = [&](Picture& sheet, int column, int tileWidth, int tileHeight) {
        width = tileWidth;
        height = tileHeight;
        Find("Main", "Player")->SetActive(false); // he moves
        shoot(sheet, column * width, 0);
        for (int row = 0; const char* menu : menus) {
            Util::CallMethod("Game", "OpenPanel", {menu});
            Run(0.5);
            if (auto* kinds = Find(menu, "Computer/Kinds")) kinds->SetActive(false); // others add theirs
            Run(0.1);
            shoot(sheet, column * width, ++row * height);
            Util::CallMethod("Game", "ClosePanel", {menu});
            Run(0.1);
        }
    };
    Picture sheet(640, 4 * 360);
    Start();
    shootAll(sheet, 0, 640, 360);
    EXPECT_TRUE(stage::LooksLike(sheet, "menus"));

    Picture wide(2 * 780, 4 * 360);
    for (int column = 0; const char* language : {"zh-CN", "ko"}) {
        Start(language);
        AppConst::IsNotchInScreen = true;
        AppConst::NotchScreenScaleX = 0.94f;
        Util::CallMethod("Game", "ClosePanel", {"Main"});
        Util::CallMethod("Game", "OpenPanel", {"Main"});
        Run(0.1);
        shootAll(wide, column++, 780, 360);
    }
    EXPECT_TRUE(stage::LooksLike(wide, "menus-wide"));
}
