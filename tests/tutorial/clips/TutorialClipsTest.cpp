/*
 * Runs a match beside a timeline and checks how clips react to the match and act on it. The
 * constructor starts the match and lets it run; Play then creates a scene with the components that
 * the clips work with. The tests change the match through Launch::Do, let frames pass with Run,
 * and read the result from the director, the scripts or the match itself.
 */
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "tutorial/clips/MatchFade.h"
#include "tutorial/clips/ResetPosControlAsset.h"
#include "tutorial/TutorialNames.h"
#include "tutorial/TutorialTimeline.h"

namespace drevan {
namespace {

/// A running match, and a timeline whose clips check it.
class TutorialClips : public LaunchedMatch {
protected:
    TutorialClips()
    {
        state.Run("Network = {OnCSGameResult = function() end}", "test");
        AddTutorialNames(engine);
        launch = &engine.scene.Create("Launch").AddComponent<Launch>();
        launch->InitGame(NewData(), DemoContent(), {.skipsKickOff = true});
        launch->GameStart();
        // 60 frames of 1/30 s let two seconds pass before a test begins.
        for (int i = 0; i < 60; ++i)
            engine.Frame(1 / 30.0);
    }

    stage::Director& Play(const std::string& clip)
    {
        // Each call creates another scene. The child Fade is the one that the clips name in
        // fadeTrans.
        engine::SceneObject& scene = engine.scene.Create("Scene");
        scene.AddComponent<TutorialTimeline>();
        engine.scene.Create("Fade", &scene).AddComponent<MatchFade>();
        auto& director = scene.AddComponent<stage::Director>();
        director.timeline =
            stage::Timeline::Read({"Play", "<Timeline length='20'><Track>" + clip + "</Track></Timeline>"});
        director.Play();
        return director;
    }
    void Run(double seconds)
    {
        for (double time = 0; time < seconds; time += 1 / 30.0)
            engine.Frame(1 / 30.0);
    }

    Launch* launch;
};

TEST_F(TutorialClips, ContinueOrRestartWithTheUsersAction)
{
    launch->ProcessNum = 0; // the match stops, so the user's action lasts
    // "LongPass" asks for a through ball.
    const struct {
        const char* asked;
        PlayerAction played;
        bool isRight;
    } kCases[] = {
        {"ShortPass", PlayerAction::ShortPass, true},   {"LongPass", PlayerAction::ThroughPass, true},
        {"HighPass", PlayerAction::ThroughPass, false}, {"Shoot", PlayerAction::Shot, true},
        {"Shoot", PlayerAction::Movement, false},
    };
    for (const auto& [asked, played, isRight] : kCases) {
        // Movement stands for a user who has neither passed nor shot.
        const bool hasPlayed = played != PlayerAction::Movement;
        launch->Do([&](Match& match) { State(match.BallOwner()->Body()).plan.action = played; });
        Run(0.1);
        // Frame 90 is 1.5 s into the timeline.
        stage::Director& director =
            Play(fmt::format("<ResetPosControlAsset frame='90' checkType='{}' fadeTrans='Fade' length='20'/>", asked));
        director.speed = 0; // the timeline waits for the user
        const auto& tutorial = *director.Object().GetComponent<TutorialTimeline>();
        // Only the right action may set the speed back to 1 by now. After a wrong one, the next
        // 0.3 s bring the jump to 1.5 s and speed 1; if nothing was played, the timeline still
        // waits at 0.
        Run(1.4);
        EXPECT_EQ(director.speed, isRight ? 1 : 0) << asked;
        EXPECT_EQ(tutorial.disablePauseForOnce, isRight) << asked;
        Run(0.3);
        EXPECT_TRUE(isRight || std::abs(director.Time() - (hasPlayed ? 1.5 : 0)) < 0.2) << asked;
        EXPECT_EQ(director.speed, isRight || hasPlayed ? 1 : 0) << asked;
        if (!isRight && hasPlayed) {
            // The timeline has left 1.5 s when the action is set again. Without a second jump it
            // would be beyond 4 s at the check, as 1.5 + 1 + 1.7 = 4.2.
            Run(1);
            launch->Do([&](Match& match) { State(match.BallOwner()->Body()).plan.action = played; });
            Run(1.7);
            EXPECT_NEAR(director.Time(), 1.5, 0.3) << "the second try is wrong, too";
        }
        // The next case plays in a scene of its own, so this timeline must not go on checking the
        // match.
        director.Object().Destroy();
    }
}

/// The area ends 40 m from the centre spot in the direction of +x.
TEST_F(TutorialClips, KeepTheBallInItsArea)
{
    launch->ProcessNum = 0; // stops the match
    int64_t x = 0;
    // The watcher copies the position into x, so x is only up to date after frames have run.
    const TestWatcher watcher(*launch, [&](const Match& match) { x = match.ball.CurrentPos().x; });
    // Positions count 10000 units to the metre: 400000 is the edge at 40 m and still inside,
    // 400001 is outside.
    const auto roll = [&](int64_t to) { launch->Do([to](Match& match) { match.ball.SetPosition({to, 0, 1599}); }); };
    roll(400000);
    stage::Director& director =
        Play("<ResetPosControlAsset frame='30' checkType='Position' fadeTrans='Fade' length='20'/>");
    Run(2);
    EXPECT_EQ(x, 400000);
    roll(400001);
    Run(2);
    EXPECT_EQ(x, 0) << "the ball is back in its place";
    // Frame 30 is 0.5 s. The time near 1 shows that the timeline has jumped there and run on for
    // about half a second; without the jump it would be near 4.
    EXPECT_NEAR(director.Time(), 1, 0.2) << "only once";
}

TEST_F(TutorialClips, ReportTheResultOfAMatch)
{
    // The callback must be set before the clip plays. It receives the goals of side 0 minus those
    // of side 1, here 0 - 3 = -3.
    state.Run("MatchSetting.Instance:SetCallback(function(lead) result = lead end)", "test");
    launch->Do([](Match& match) {
        match.data.SetGoalCount(0, 0);
        match.data.SetGoalCount(1, 3);
    });
    Play("<ExitControlAsset length='1'/>");
    Run(0.2);
    EXPECT_EQ(state.Globals().Get<int>("result"), -3);
    EXPECT_EQ(launch->ProcessNum, 0);
}

} // namespace
} // namespace drevan
