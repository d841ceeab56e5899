/*
 * Plays a match with both its 3D view and its screen, and checks that the marks drawn for the user
 * agree with what happens on the pitch. The constructor builds match, view and screen in this
 * order, since each needs the one before, and runs past the start. The tests then drive the match
 * by keys or by writing its state, and compare positions in the scene.
 */
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "hud/MatchPanelView.h"
#include "hud/ScreenPackages.h"
#include "presentation/MatchView.h"

using namespace drevan;
using engine::Vector3;

namespace {

class PlayerHubTest : public LaunchedMatch {
protected:
    PlayerHubTest()
    {
        AddScreenPackages(engine);
        SetLanguage(2);
        MatchSetting::Instance().SetAutoModeFlag(false);
        PrepareMatch(state, "friendly");
        launch.InitGame(NewData(), DemoContent(), {.seed = 7});
        view = &MatchView::Create(engine.scene, launch);
        screen = &MatchPanelView::Create(engine.scene, launch, view)->Object();
        launch.GameStart();
        Run(200);
    }
    // Each frame lasts a thirtieth of a second, so the 200 frames of the constructor are about 6.7
    // seconds.
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i)
            engine.Frame(1 / 30.0);
    }

    // The component belongs to the scene. As a member initializer, this runs before the
    // constructor's body, which already uses it.
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    MatchView* view = nullptr;
    const engine::SceneObject* screen = nullptr;
};

} // namespace

/// The user holds a button to take a corner, and the cross hair shows where the ball will land.
TEST_F(PlayerHubTest, ACornerLandsAtTheCrossHair)
{
    launch.Do([](Match& match) {
        match.ClearBallInPlay();
        // Clears the whole state first, so that nothing of an earlier set piece remains, then
        // fills in the corner. The three times must follow one another: stopped, placed, resumed.
        RefereeState& referee = State(match.referee) = {};
        referee.setPieceType = SetPieceType::Corner;
        referee.side = 0;
        referee.position = {match.UserTeam().AttackSide() * int64_t{550000}, 350000, 0};
        referee.stopTime = match.SimTime();
        referee.placeTime = match.SimTime() + 1000;
        referee.resumeTime = match.SimTime() + 2000;
    });
    const auto find = [&](const char* part) -> const engine::SceneObject& { return *screen->FindBelow(part); };
    const engine::SceneObject &arrow = find("PlacekickArrow(Clone)"), &cross = find("CrossHair(Clone)");
    for (int i = 0; i < 300 && !arrow.IsActive(); ++i)
        Run(1);
    ASSERT_TRUE(arrow.IsActive());

    int32_t charge = 0;
    // Reads the charge from within the match. While the user has no player, the last value stays.
    const TestWatcher watcher(launch, [&](Match& match) {
        if (const MatchPlayer* taker = match.UserTeam().CurrentUserPlayer())
            charge = taker->Controller().State().action.chargeMs;
    });
    engine.input.Press("S");
    // The cross hair has to appear once the charge reaches 100: at 99 it is still hidden. The
    // limit of 100 frames ends the loop if no charge builds up.
    for (int i = 0; i < 100 && charge < 250; ++i) {
        EXPECT_EQ(cross.IsActive(), charge >= 100) << charge;
        Run(1);
    }
    const Vector3 ball = view->GetBall().Object().transform.Position(), mark = cross.transform.Position();
    const float distance = (mark - Vector3{ball.x, 0, ball.z}).Length();
    EXPECT_NEAR(distance, 25.6f, 0.5f); // metres, after a quarter of a second
    engine.input.Release("S");
    Run(10);
    EXPECT_TRUE(cross.IsActive()) << "the cross hair stays during the run-up";

    float highest = 0;
    Vector3 now;
    // The ball starts on the ground, so a low height alone doesn't mean it has landed. It must
    // have risen to 1 first: with heights of 0.1, 4 and 0.2, the loop ends at 0.2.
    for (int i = 0; i < 200 && (highest < 1 || now.y > 0.3f); ++i) {
        Run(1);
        now = view->GetBall().Object().transform.Position();
        highest = std::max(highest, now.y);
    }
    EXPECT_LT((Vector3{now.x, 0, now.z} - mark).Length(), 5) << "the ball lands near the cross hair";
}

/// The skill of a playmaker improves his passes for a while and marks his passing range on the grass.
TEST_F(PlayerHubTest, ASkillMarksTheGrassAroundThePlayer)
{
    const engine::SceneObject* mark = nullptr;
    // Holds the key for three frames and releases it for three, again and again, until the mark
    // appears or 2000 frames have passed.
    for (int i = 0; i < 2000 && !mark; ++i) {
        if (i % 6 == 0) engine.input.Press("S");
        if (i % 6 == 3) engine.input.Release("S");
        Run(1);
        mark = view->Object().FindBelow("SkillUI/PassRange");
    }
    ASSERT_TRUE(mark);
    const Vector3 user = view->Player(view->Facts().userPlayer)->Object().transform.Position();
    EXPECT_LT((mark->transform.Position() - user).Length(), 1);
}

TEST_F(PlayerHubTest, TheArrowFollowsTheInputOfALesson)
{
    launch.Do([](Match& match) {
        match.UserTeam().ReleaseUserControl(true);
        match.AttachInputDevice(match.UserSide(), 1);
        // The lesson's input is written straight into device 1, without a key. The second
        // component of a direction in the match corresponds to z in the scene.
        match.inputs.devices[1].direction = {0, 10000, 0};
    });
    Run(5);
    const engine::SceneObject& arrow = *screen->FindBelow("Root")->Find("Default/Rotate");
    EXPECT_TRUE(arrow.IsActive());
    // The arrow's forward axis may be off by about 8 degrees, whose cosine is 0.99.
    EXPECT_GT((arrow.transform.Rotation() * Vector3{0, 0, 1}).z, 0.99f);
}
