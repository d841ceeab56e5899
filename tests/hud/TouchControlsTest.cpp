/*
 * Plays with the on-screen controls through simulated fingers and keys, then checks what comes
 * out: axes, held buttons, the input that a match sees, and which parts of the screen are shown.
 * The first tests build a lone stick by hand. The later ones run a whole match with its panel: the
 * constructor prepares the match, Start creates the launch and the panel, and the helpers look up
 * parts by name below `screen`. Finger places count from a corner of the picture, scene places
 * from its middle.
 */
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "engine/Log.h"
#include "hud/InputOPTTool.h"
#include "hud/MatchPanelView.h"
#include "hud/ScreenPackages.h"
#include "hud/SprintJoyMgr.h"
#include "hud/TouchJoystick.h"
#include "hud/UiEmoji.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/TextField.h"

using namespace drevan;
using engine::SceneObject;
using engine::Vector2;

namespace {

/// A screen on which one pixel is one unit, with fingers that touch it.
class TouchControlsTest : public LaunchedMatch {
protected:
    // Each of these helpers runs a frame after changing the input, so the controls have already
    // reacted when it returns.
    void Touch(int finger, Vector2 place)
    {
        engine.input.BeginTouch(finger, place);
        Frames(1);
    }
    void Move(int finger, Vector2 place)
    {
        engine.input.MoveTouch(finger, place);
        Frames(1);
    }
    void Lift(int finger)
    {
        engine.input.EndTouch(finger);
        Frames(1);
    }
    // The size matters: half of it, 640 by 360, is what the tests add to turn a scene place into a
    // finger place.
    void Render() { engine.Get<stage::Graphics>().TakePicture(1280, 720); }
};

} // namespace

TEST_F(TouchControlsTest, StickMovesToADistantFinger)
{
    SceneObject& screen = engine.scene.Create("Screen");
    screen.AddComponent<stage::Canvas>();
    SceneObject& object = engine.scene.Create("Stick", &screen);
    object.AddComponent<stage::Widget>(Vector2{200, 200});
    SceneObject& knob = engine.scene.Create("Thumb", &object);
    auto& stick = object.AddComponent<TouchJoystick>();
    // With this setting the knob of a dynamic stick gets 168 units away from the centre, and the stick follows a finger
    // that is more than 210 away. The knob of a static stick gets 64 away.
    MatchSetting::Instance().JoystickRadiusType = 1;
    // The setting has changed since the component was added, so the stick is told to take it over
    // before the first touch.
    stick.UpdateSetting();
    Render();
    Frames(1);
    const engine::Vector3 home = object.transform.LocalPosition();
    // The finger lands on the middle of the stick, so the distances below are measured from there.
    const Vector2 start{640 + home.x, 360 + home.y};
    for (const auto type : {TouchJoystick::JoystickType::Dynamic, TouchJoystick::JoystickType::Static}) {
        const bool isDynamic = type == TouchJoystick::JoystickType::Dynamic;
        // 250 is 40 more than the 210 at which a dynamic stick starts to follow, so the stick
        // itself must move by 40. For the static one, 100 is beyond the knob's 64, so the knob
        // must stop there and the stick must stay.
        const float distance = isDynamic ? 250 : 100;
        stick.SetJoystickType(type);
        Touch(1, start);
        Move(1, start + Vector2{distance, 0});
        EXPECT_NEAR(object.transform.LocalPosition().x - home.x, isDynamic ? 40 : 0, 0.01f);
        // The knob may be a whole unit off, whereas the stick has to be exact to a hundredth.
        EXPECT_NEAR(knob.transform.LocalPosition().x, isDynamic ? 168 : 64, 1.01f);
        EXPECT_EQ(engine.input.Axis("Horizontal"), 1);
        Lift(1);
        Frames(1);
        EXPECT_EQ(object.transform.LocalPosition(), home);
        EXPECT_EQ(engine.input.Axis("Horizontal"), 0);
    }
}

TEST_F(TouchControlsTest, StickDirectionsActAsButtons)
{
    SceneObject& object = engine.scene.Create("SprintJoy");
    object.AddComponent<SprintJoyMgr>();
    Frames(1);
    SprintJoyMgr& stick = *SprintJoyMgr::Instance();
    // Returns the four flags in the order up, down, right, left.
    const auto pushed = [&](Vector2 direction) {
        stick.OnMove(direction);
        return std::array{stick.Through, stick.Pass, stick.LongPass, stick.Shot};
    };
    // The larger component decides: 0.7 upwards beats 0.1 sideways, so just the first flag is set.
    EXPECT_EQ(pushed({0.1f, 0.7f}), (std::array{true, false, false, false}));
    EXPECT_EQ(pushed({0.1f, -0.7f}), (std::array{false, true, false, false}));
    EXPECT_EQ(pushed({0.7f, 0.1f}), (std::array{false, false, true, false}));
    EXPECT_EQ(pushed({-0.7f, 0.1f}), (std::array{false, false, false, true}));
    // This call and the next continue the push to the left above, so their order matters: the shot
    // lasts at 0.5 and ends at 0.4.
    EXPECT_EQ(pushed({-0.5f, 0}), (std::array{false, false, false, true})) << "still pushed";
    EXPECT_EQ(pushed({-0.4f, 0}), (std::array{false, false, false, false}));
}

class TouchedMatchTest : public TouchControlsTest {
protected:
    TouchedMatchTest()
    {
        // The packages, the language and the settings have to be in place before Start builds the
        // panel. A test that needs another kind of match calls PrepareMatch again before Start.
        AddScreenPackages(engine);
        SetLanguage(2);
        MatchSetting::Instance().SetAutoModeFlag(false);
        PrepareMatch(state, "friendly");
    }
    /// Starts a match and waits until the ball is in play.
    Launch& Start()
    {
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        // The fixed seed goes with the fixed numbers of frames that the tests wait.
        launch.InitGame(NewData(), DemoContent(), {.seed = 7});
        // The scene owns the panel. This pointer is good until the object is destroyed, and the
        // next Start replaces it.
        screen = &MatchPanelView::Create(engine.scene, launch)->Object();
        launch.GameStart();
        Render();
        Frames(170);
        return launch;
    }
    Vector2 PlaceOf(const char* button) const
    {
        // Uses the place in the whole scene, not the one relative to the parent, because buttons
        // can be nested.
        const engine::Vector3 place = screen->FindBelow(button)->transform.Position();
        return {place.x + 640, place.y + 360};
    }
    // The reference points into the label itself, so it follows later changes of the text and ends
    // with the label.
    const std::string& Text(const char* button) const
    {
        return screen->FindBelow(button)->Find("Skill_2/NameText")->GetComponent<stage::Label>()->text;
    }
    bool IsShown(const char* part) const { return screen->FindBelow(part)->IsActive(); }

    SceneObject* screen = nullptr;
};

TEST_F(TouchedMatchTest, IsPlayedWithTwoFingers)
{
    Launch& launch = Start();
    EXPECT_FALSE(IsShown("New Joystick") || IsShown("Pass2")) << "the user plays with keys";
    Touch(1, {250, 300});
    Frames(1);
    EXPECT_TRUE(IsShown("New Joystick") && IsShown("Pass2"));
    EXPECT_FALSE(IsShown("Shot2"));
    EXPECT_EQ(Text("Pass2"), "Kick off");
    // A free kick may be a shot, except in the user's own half.
    for (const auto& [kind, x] :
         {std::pair(SetPieceType::FreeKick, -300000), {SetPieceType::FreeKick, 300000}, {SetPieceType::KickOff, 0}})
    {
        // Places are in 0.1 mm, so 300000 is 30 m into the opponents' half. Of the three cases
        // just that one is to offer a shot. The kick-off comes last because the rest of the test
        // goes on from it.
        launch.Do([=](Match& match) {
            State(match.referee).setPieceType = kind;
            match.ball.SetPosition({x, 0, 1599});
        });
        Frames(2);
        EXPECT_EQ(IsShown("Shot2"), x > 0);
    }
    Render();

    // The user kicks off, and the player runs wherever the thumb points.
    InputState seen;
    std::map<ButtonFunction, SwipeDirection> presses;
    // The watcher keeps the latest input and, for each button, the swipe of the last time it was
    // seen pressed. A later press therefore overwrites an earlier one.
    const TestWatcher watcher(launch, [&](const Match& match) {
        seen = match.inputs.devices[0];
        for (int i = e_ButtonFunction_LongPass; i < e_ButtonFunction_Size; ++i)
            if (const auto button = static_cast<ButtonFunction>(i); seen.Pressed(button)) presses[button] = seen.swipe;
    });
    Move(1, {250, 400});
    Frames(2);
    EXPECT_NE(seen.direction, IntVector3());
    // Finger 2 does the pressing while finger 1 stays on the stick. The swipe is sent without a
    // frame of its own, so the move and the release arrive together. The three frames afterwards
    // let the match see the press.
    const auto press = [&](const char* button, Vector2 swipe = {}) {
        Render();
        const Vector2 place = PlaceOf(button);
        Touch(2, place);
        engine.input.MoveTouch(2, place + swipe);
        Lift(2);
        Frames(3);
    };
    // This tap has no swipe. The swiped pass in the loop below replaces its entry in `presses`.
    press("Pass2");
    EXPECT_TRUE(presses.contains(e_ButtonFunction_ShortPass));

    const std::set<std::string> wanted = {"Pass2", "Shot2", "Sliding", "Pressure"};
    std::set<std::string> done;
    // Which buttons are shown depends on the state of play, so the match runs on, for at most 3000
    // turns, and each button is pressed once when it turns up.
    for (int i = 0; i < 3000 && done != wanted; ++i) {
        Frames(1);
        for (const std::string& button : wanted)
            if (!done.contains(button) && IsShown(button.c_str())) {
                press(button.c_str(), button == "Pass2" ? Vector2{0, 60} : Vector2());
                done.insert(button);
            }
    }
    EXPECT_EQ(done, wanted);
    // Up comes from the 60 units by which the finger moved on Pass2.
    EXPECT_EQ(presses[e_ButtonFunction_ShortPass], SwipeDirection::Up);
    for (const ButtonFunction button : {e_ButtonFunction_Shot, e_ButtonFunction_Sliding, e_ButtonFunction_Pressure})
        EXPECT_TRUE(presses.contains(button)) << button;
    EXPECT_NE(seen.direction, IntVector3()) << "the thumb on the stick was never lifted";

    // Finger 1 is still on the stick here, so the axis has to return to 0 because of the key, not
    // because of a lift.
    engine.input.Press("W");
    Frames(3);
    EXPECT_FALSE(IsShown("New Joystick") || IsShown("Sprint")) << "the user plays with keys";
    EXPECT_EQ(engine.input.Axis("Horizontal"), 0);
}

/// In matches whose score is the stamina that abilities take from the computer's team, the user can't give orders.
TEST_F(TouchedMatchTest, HasNoCoachModeInScoreMatches)
{
    // Replaces the friendly match that the constructor prepared.
    PrepareMatch(state, "score");
    Launch& launch = Start();
    launch.userInput.ModeSwitched(false); // the computer plays
    for (int i = 0; i < 300 && !IsShown("CoachBtn2"); ++i)
        Frames(1);
    ASSERT_TRUE(IsShown("CoachBtn2"));
    Render();
    const Vector2 place = PlaceOf("CoachBtn2");
    Touch(1, place);
    // The same upward swipe that works on a pass button must not even hold this one.
    Move(1, place + Vector2{0, 60});
    EXPECT_FALSE(engine.input.IsHeld("CoachBtn2"));
    // The key stays down while the input is checked, so an order that got through would show as a
    // pressed button.
    engine.input.Press("S");
    Frames(3);
    launch.Do([](Match& match) {
        for (const ButtonFunction button : {e_ButtonFunction_ShortPass, e_ButtonFunction_Pressure})
            EXPECT_FALSE(match.LocalInput().Pressed(button));
    });
    Frames(1);
}

TEST_F(TouchedMatchTest, ButtonLabelsReappearWithTheButtons)
{
    Start();
    Touch(1, {250, 300});
    Frames(1); // the buttons are about to appear
    // Hides the panel just as the buttons come up. Their labels must still end fully opaque rather
    // than stay at a value in between.
    MatchPanelView::Instance()->HideFor(0.2);
    Frames(20);
    EXPECT_EQ(screen->FindBelow("Pass2")->Find("Skill_2")->GetComponent<stage::Widget>()->alpha, 1);
}

/// The thumb either never leaves the screen or touches it again before play resumes.
TEST_F(TouchedMatchTest, KeepsSteeringAfterAStoppage)
{
    Launch& launch = Start();
    InputState seen;
    const TestWatcher watcher(launch, [&](const Match& match) { seen = match.inputs.devices[0]; });
    Touch(1, {250, 300});
    // Stops or resumes play and gives the screen three frames to follow.
    const auto play = [&](bool on) {
        launch.Do([=](Match& match) { State(match).isBallInPlay = on; });
        Frames(3);
    };
    for (const bool isNew : {false, true}) {
        play(false);
        EXPECT_FALSE(IsShown("New Joystick"));
        // In the first round the thumb rests on the screen through the stoppage. In the second it
        // is lifted and put down again while the controls are hidden.
        if (isNew) {
            Lift(1);
            Frames(1);
            Touch(1, {250, 300});
        }
        play(true);
        Move(1, {250, 400});
        Frames(3);
        EXPECT_NE(seen.direction, IntVector3()) << isNew;
        // Goes back to the starting place so that the move in the next round is again a push of
        // 100 units.
        Move(1, {250, 300});
    }
}

/// While a tutorial record demonstrates something, there are no controls.
TEST_F(TouchedMatchTest, HasNoControlsWhileARecordPlays)
{
    Launch& launch = Start();
    Touch(1, {250, 300});
    launch.Do([](Match& match) { match.inputs.recorder = RecorderState::Playing; });
    Frames(2);
    EXPECT_FALSE(IsShown("New Joystick") || IsShown("Pass2"));
}

/// The order names the button for each place: 1 Pass, 2 Through, 3 Shot. An invalid order counts as the usual one.
TEST_F(TouchedMatchTest, ArrangesButtonsAsConfigured)
{
    // Runs a complete match for each order, because the order has to be set before the panel is
    // created. The places come back in the sequence Pass, Through, Shot, whatever the order was.
    const auto places = [&](const char* order) {
        MatchSetting::Instance().SetAttackPosition(order);
        Start();
        std::vector<Vector2> found;
        for (const char* button : {"Pass2", "Through2", "Shot2"}) {
            const engine::Vector3 place = screen->FindBelow(button)->transform.LocalPosition();
            found.push_back({place.x, place.y});
        }
        // Panel and launch are both reached through Instance(), so the old ones have to go before
        // the next call creates new ones.
        screen->Destroy();
        Launch::Instance()->Object().Destroy();
        Frames(1);
        return found;
    };
    const std::vector<Vector2> usual = places("1|2|3");
    // With 3|1|2 the first place holds Shot, the second Pass and the third Through. Pass is thus
    // found at usual[1], Through at usual[2] and Shot at usual[0].
    EXPECT_EQ(places("3|1|2"), (std::vector{usual[1], usual[2], usual[0]}));
    // This order names Pass twice and Shot not at all, which makes it invalid.
    EXPECT_EQ(places("1|1|2"), usual);
    // The settings are shared by the whole program, so the usual order is put back for later
    // tests.
    MatchSetting::Instance().SetAttackPosition("1|2|3");
}
