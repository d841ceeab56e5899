#include "hud/MatchPanelView.h"
#include "driver/LaunchedMatch.h"
#include "hud/ScreenPackages.h"
#include "stage/Label.h"

using namespace drevan;

class MatchPanelViewTest : public LaunchedMatch {
protected:
    MatchPanelViewTest() { AddScreenPackages(engine); }
};

TEST_F(MatchPanelViewTest, ShowsTheScoreOfAStoryThatBeginsAnew)
{
    state.Run("Game = {CheckClubTitleActive = function() end}", "test");
    state.Run("MatchModule.SetKind('IfHaveMatchTask', true)", "test");
    state.Run("MatchSetting.Instance:InitMatchBG {StartTime = {46, 1, 1, 0}, InitScore = {0, 1}, BackCondition = 1,"
              "BackParameter = {47, 3, 1, 0}}",
              "test");
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    launch.InitGame(NewParts(), {.seed = 7});
    const auto& panel = MatchPanelView::Create(engine.scene, launch)->Object();
    const auto score = [&] {
        const engine::SceneObject& shown = *panel.FindBelow("ScoreBoard_Small")->Find("Score");
        return shown.Find("Score1")->GetComponent<stage::Label>()->text + ":" +
               shown.Find("Score2")->GetComponent<stage::Label>()->text;
    };
    launch.GameStart();
    EXPECT_EQ(score(), "0:1");
    launch.Do([](Match& match) {
        match.data.SetGoalCount(1, 2);
        match.outbox.Send(GoalScored{.side = 1});
    });
    std::vector<std::string> scores;
    for (int i = 0; i < 300; ++i) {
        engine.Frame(1 / 30.0);
        if (scores.empty() || scores.back() != score()) scores.push_back(score());
    }
    EXPECT_EQ(scores, (std::vector<std::string>{"0:1", "0:2", "0:1"}));
}
