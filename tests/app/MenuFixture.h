#pragma once

#include "app/MainManager.h"
#include "app/ShortGame.h"
#include "data/AppConst.h"
#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "match/Match.h"
#include "services/MatchDataManager.h"
#include "stage/Graphics.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Widget.h"

#include <gtest/gtest.h>

#include <thread>

namespace drevan {

/// The fixture for tests that use the game's menus. The whole game runs, but without a window, a sound device or a
/// network.
class MenuFixture : public testing::Test {
protected:
    ~MenuFixture() override
    {
        engine.reset();        // first, as a match may still be running
        MatchSetting::Reset(); // otherwise the next test would begin with the settings of the last match
        AppConst::IsNotchInScreen = false;
        GameDefines::CalculateMatchTime({}); // back to the default times
    }

    /// Starts the game at a destination as in MainManager, such as "show/Squad". A new user hasn't played the tutorial
    /// yet.
    void Start(const std::string& language = "en", const std::string& destination = "menu", bool isNew = false)
    {
        engine.reset();
        MatchSetting::Reset();
        engine = std::make_unique<engine::Engine>();
        engine->persistentFolder = game.folder.path.string();
        engine->resources.AddFolder(game.folder.path.string() + "/resources");
        engine->settings.SetString(AppConst::SettingKey("SystemLanguage"), language);
        engine->settings.SetInt("FirstMatch", !isNew);
        root = &MainManager::CreateScene(engine->scene);
        AppConst::LoginServerIP.clear();
        root->destination = destination;
        ASSERT_TRUE(WaitForMain());
    }

    void Run(double seconds)
    {
        constexpr double kFrame = 1.0 / 60; // with longer frames, the game would suggest simpler graphics
        for (double time = 0; time < seconds; time += kFrame)
            engine->Frame(kFrame);
    }
    bool RunUntil(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 10000 && !condition(); ++i) {
            Run(0.06);
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // for other threads, which read files
        }
        return condition();
    }

    /// Returns an object of a menu, or null if the menu isn't open or has no such object.
    engine::SceneObject* Find(const std::string& menu, const std::string& path) const
    {
        return engine->scene.Find(menu + "Panel/" + menu + "/UI" + (path.empty() ? "" : "/" + path));
    }
    bool IsShown(const std::string& menu) const
    {
        const engine::SceneObject* panel = engine->scene.Find(menu + "Panel");
        return panel && panel->GetComponent<stage::Canvas>()->IsShown();
    }

    bool WaitForMain()
    {
        const bool hasAppeared =
            RunUntil([&] { return Find("Main", "Entries/Play") && !engine->scene.Find("Loading"); });
        Run(1.5); // until nothing moves any more
        return hasAppeared;
    }

    /// Ends the match that a menu has started, and waits for the result to be shown.
    void EndMatch()
    {
        ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
        EXPECT_FALSE(IsShown("Match"));
        Launch::Instance()->Do([](Match& match) { match.outbox.Send(MatchEnded{MatchEndType::MatchEnd}); });
        ASSERT_TRUE(RunUntil([&] { return IsShown("Finish"); }));
        EXPECT_EQ(engine->facade->GetManager<MatchDataManager>("MatchDataManager")->GetFormatMatchTimeMs(), "90:00");
    }

    void AddNotch()
    {
        Run(3); // until the real screen has been measured
        AppConst::IsNotchInScreen = true;
        AppConst::NotchScreenScaleX = 0.94f;
    }

    /// Touches an object of a menu at the place where it is seen.
    void Touch(const std::string& menu, const std::string& path, int times = 1)
    {
        TakePicture();
        const engine::SceneObject* object = Find(menu, path);
        ASSERT_TRUE(object) << menu << ": " << path;
        Touch(*object, times);
    }
    /// Returns the pixel that shows the middle of an object in the last picture.
    engine::Vector2 PixelOf(const engine::SceneObject& object) const
    {
        const stage::Canvas& canvas = *stage::Canvas::Of(object);
        const engine::Vector2 middle = object.GetComponent<stage::Widget>()->Area().At({0.5f, 0.5f});
        const engine::Vector3 at = canvas.Object().transform.ToLocal(object.transform.ToWorld({middle.x, middle.y, 0}));
        const float scale = float(height) / canvas.Size().y;
        return {float(width) / 2 + at.x * scale, float(height) / 2 + at.y * scale};
    }
    void Touch(const engine::SceneObject& object, int times = 1)
    {
        const engine::Vector2 pixel = PixelOf(object);
        for (int i = 0; i < times; ++i) {
            engine->input.BeginTouch(1, pixel);
            engine->Frame(0.03);
            engine->input.EndTouch(1);
            engine->Frame(0.03);
        }
        Run(0.4);
    }
    void Press(const char* key)
    {
        engine->input.Press(key);
        engine->Frame(0.03);
        engine->input.Release(key);
        Run(0.4);
    }
    engine::Picture TakePicture() const { return *engine->Get<stage::Graphics>().TakePicture(width, height); }

    const ShortGame game;
    std::unique_ptr<engine::Engine> engine;
    MainManager* root = nullptr;
    int width = 1280, height = 720;
};

} // namespace drevan
