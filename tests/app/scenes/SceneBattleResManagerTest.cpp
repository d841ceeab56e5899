/*
 * Writes two small packages, loads them as for a usual match and then as for a tutorial, and
 * checks the progress reports, the templates on offer and that Clear removes them. Both rounds use
 * the same manager, so the second also shows that it can load again after Clear.
 */
#include "services/SceneBattleResManager.h"

#include "app/TestApplication.h"
#include "data/MatchSetting.h"
#include "presentation/EffectHelper.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(SceneBattleResManager, LoadsTheTemplatesOfAMatch)
{
    using Templates = SceneBattleResManager;
    TestApplication application("Game = {SetDefaultGraphics = type, OnDestroy = type} function Main() end");
    engine::PackageWriter ofMatches, ofTutorials;
    for (const char* name :
         {Templates::TouchControlsCanvas, Templates::MatchCanvasName, Templates::MatchMaskName, Templates::TeamLogo})
        ofMatches.Add(std::string(name) + ".prefab", "<Object/>");
    ofMatches.Add("Fx_new.prefab", "<Object/>");
    ofMatches.Save(Util::DataPath() + "scenebattleprefab.morva3d");
    ofTutorials.Add("Canvas_Guide.prefab", "<Object/>");
    ofTutorials.Add("first.xml", "<Process/>");
    ofTutorials.Save(Util::DataPath() + "scenefirstmatchprefab.morva3d");
    ASSERT_TRUE(application.Start());

    Templates& templates = *application.root->SceneBattleResManager();
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetBgMusic(true);
    for (const bool isTutorial : {false, true}) {
        // This setting alone decides whether the guide's package is loaded as well.
        setting.RecorderEnable = isTutorial;
        std::vector<std::string> reports;
        bool isOver = false;
        // The routine uses the captures of this lambda after it has been suspended, so the lambda
        // has to stay in a variable until isOver is set.
        const auto load = [&]() -> engine::Routine {
            co_await templates.LoadRes(47, 65, [&](float value) { reports.push_back(fmt::format("{:.1f}", value)); });
            isOver = true;
        };
        application.root->StartRoutine(load());
        application.RunUntil([&] { return isOver; });
        // The progress goes from 47 to 65 percent in equal steps. A tutorial has two steps more.
        const std::vector<std::string> usual = {"50.6", "54.2", "57.8", "61.4", "65.0", "65.0"};
        // The 18 percent are divided by 5 or 7 steps: 47 + 3.6 = 50.6 at first in a usual match,
        // 47 + 2.57 = 49.6 in a tutorial. The end is reported once more, hence 65.0 twice.
        const std::vector<std::string> withGuide = {"49.6", "52.1", "54.7", "57.3", "59.9", "62.4", "65.0", "65.0"};
        EXPECT_EQ(reports, isTutorial ? withGuide : usual);
        EXPECT_TRUE(templates.GetObj(Templates::MatchCanvasName));
        // Repeated requests have to give the same object, not a new copy each time.
        EXPECT_EQ(templates.GetObj(Templates::MatchCanvasName), templates.GetObj(Templates::MatchCanvasName));
        EXPECT_EQ(bool(templates.GetObj(Templates::Canvas_GuideName)), isTutorial);
        EffectHelper effects(application.root->Object());
        EXPECT_TRUE(effects.SpawnEffect("Fx_new", application.root->Object()))
            << "not built in: it came with an update";
        effects.Clear();
        EXPECT_EQ(templates.GetRecordText("first.xml", Templates::SceneFirstMatchPath).has_value(), isTutorial);
        templates.Clear();
        EXPECT_FALSE(templates.GetObj(Templates::MatchCanvasName));
        EXPECT_FALSE(templates.GetRecordText("first.xml", Templates::SceneFirstMatchPath));
    }
    // The settings are shared by the whole program, so later tests must not find the tutorial
    // switched on.
    setting.RecorderEnable = false;
}
