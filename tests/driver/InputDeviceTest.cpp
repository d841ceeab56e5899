/*
 * Follows the user's input from keys, pads and touch to the match. Devices turn raw input into
 * frames of buttons, direction and swipe, with Poll catching what happens between steps and Step
 * producing the frame. UserInput chooses among the devices, StepDevice applies a frame to the
 * match and decides whether the user or the computer plays, and StickMapping and ControlLayout
 * adapt the stick and the buttons to the view and the situation. Tests that need a match pose one
 * by changing its state directly.
 */
#include "driver/InputDevice.h"
#include "data/MatchSetting.h"
#include "driver/ControlLayout.h"
#include "driver/StickMapping.h"
#include "driver/UserInput.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

// Builds the mask with Press, so the expected values don't depend on the positions of the bits.
uint32_t Bits(std::initializer_list<ButtonFunction> buttons)
{
    InputFrame frame;
    for (const ButtonFunction button : buttons)
        frame.Press(button);
    return frame.buttons;
}

TEST(InputDeviceTest, ButtonsDependOnTheSituation)
{
    // A mask of 0 means that the button does nothing in that situation.
    struct Case {
        const char* name;
        uint32_t attack, defence;
    };
    const Case keys[] = {
        {"S", Bits({e_ButtonFunction_ShortPass}), Bits({e_ButtonFunction_Pressure})},
        {"D", Bits({e_ButtonFunction_Shot}), 0},
        {"R", 0, Bits({e_ButtonFunction_TeamPressure})},
        {"E", Bits({e_ButtonFunction_Sprint}), Bits({e_ButtonFunction_Sprint})},
        {"1", 0, 0},
    };
    const Case pad[] = {
        {"Pad a", Bits({e_ButtonFunction_ShortPass}), Bits({e_ButtonFunction_Pressure})},
        {"Pad b", Bits({e_ButtonFunction_Shot}), Bits({e_ButtonFunction_Sliding})},
        {"Pad leftshoulder", 0, Bits({e_ButtonFunction_Switch})},
    };
    KeyboardInputDevice keyboard;
    GamepadInputDevice gamepad;
    const auto check = [](InputDevice& device, const Case& button) {
        engine::Input input;
        input.Press(button.name);
        // Any key counts as use of the device, even "1", which has no function in either
        // situation.
        EXPECT_TRUE(device.WasUsed(input)) << button.name;
        EXPECT_EQ(device.Step(input, true).buttons, button.attack) << button.name;
        EXPECT_EQ(device.Step(input, false).buttons, button.defence) << button.name;
    };
    for (const Case& key : keys)
        check(keyboard, key);
    for (const Case& button : pad)
        check(gamepad, button);
}

TEST(InputDeviceTest, KeepsPressesShorterThanAStep)
{
    KeyboardInputDevice keyboard;
    engine::Input pressed, released;
    // The key is up again when the device is polled, and the steps get an input without any keys.
    // The pass can therefore come only from what Poll remembered, and it must be reported just
    // once.
    pressed.Press("S");
    pressed.Release("S");
    keyboard.Poll(pressed);
    EXPECT_EQ(keyboard.Step(released, true).buttons, Bits({e_ButtonFunction_ShortPass}));
    EXPECT_EQ(keyboard.Step(released, true).buttons, 0);
}

TEST(InputDeviceTest, DoesntGiveAwayABallThatWasJustWon)
{
    const uint32_t pass = Bits({e_ButtonFunction_ShortPass}), shot = Bits({e_ButtonFunction_Shot});
    KeyboardInputDevice keyboard;
    // Each call starts with a new input, so a key that isn't listed has been released.
    const auto step = [&](bool isAttack, std::initializer_list<const char*> keys) {
        engine::Input input;
        for (const char* key : keys)
            input.Press(key);
        keyboard.Poll(input);
        return keyboard.Step(input, isAttack).buttons;
    };
    // S is held from here on while the ball is won. It would now mean a pass, so it is ignored
    // until the fourth step, which comes without it. Pressed again in the fifth, it counts.
    EXPECT_EQ(step(false, {"S"}), Bits({e_ButtonFunction_Pressure}));
    EXPECT_EQ(step(true, {"S", "D"}), shot) << "Shot was pressed only after the ball had been won";
    EXPECT_EQ(step(true, {"S", "D"}), shot);
    EXPECT_EQ(step(true, {"D"}), shot);
    EXPECT_EQ(step(true, {"S", "D"}), pass | shot);
}

TEST(InputDeviceTest, SupportsBothSwipes)
{
    // Each call uses a new device, so no button is held over from an earlier case.
    const auto swipe = [](InputDevice&& device, const char* button, float trigger, bool isAttack) {
        engine::Input input;
        input.Press(button);
        input.SetAxis("Pad righttrigger", trigger);
        return device.Step(input, isAttack).swipe;
    };
    for (const bool isAttack : {false, true}) {
        EXPECT_EQ(swipe(KeyboardInputDevice(), "F", 0, isAttack), SwipeDirection::Up);
        EXPECT_EQ(swipe(KeyboardInputDevice(), "V", 0, isAttack), SwipeDirection::Down);
        // The left shoulder button switches players in defence, so the upward swipe needs another
        // button there.
        EXPECT_EQ(swipe(GamepadInputDevice(), isAttack ? "Pad leftshoulder" : "Pad y", 0, isAttack),
                  SwipeDirection::Up);
        // With the trigger pulled, the button that otherwise passes or presses makes a swipe.
        EXPECT_EQ(swipe(GamepadInputDevice(), "Pad a", 1, isAttack), SwipeDirection::Down);
    }
}

TEST(InputDeviceTest, StickHasADeadZone)
{
    const auto read = [](float x, float y) {
        engine::Input input;
        input.SetAxis("Pad leftx", x);
        input.SetAxis("Pad lefty", y);
        return GamepadInputDevice().Step(input, true).direction;
    };
    // The first stick position has a length of about 0.16 and is ignored. At 0.25 the direction
    // already has its full length of 10000, so the stick gives no slower speeds.
    EXPECT_EQ(read(0.15f, 0.05f), IntVector3());
    EXPECT_EQ(read(0.25f, 0), IntVector3(10000, 0, 0));
    // The pad's axis points down, whereas y points up in the frame.
    EXPECT_EQ(read(0, -1), IntVector3(0, 10000, 0)) << "up";
}

TEST(InputFrameTest, ConvertsToFlags)
{
    InputFrame frame = {.direction = {0, 10000, 0}, .swipe = SwipeDirection::Up};
    frame.buttons = Bits({e_ButtonFunction_ShortPass, e_ButtonFunction_Sprint});
    // Bit 29 is the swipe, bits 23 to 27 are the direction, and the lower ones are the buttons.
    EXPECT_EQ(frame.ToFlags(), 0x24808080u);
    // The flags keep only five bits of the direction, so it is compared with a small tolerance
    // instead of exactly.
    const InputFrame back = InputFrame::FromFlags(frame.ToFlags());
    EXPECT_TRUE(back.HasSameButtons(frame));
    EXPECT_LT(IntVector3::Distance(back.direction, frame.direction), 10);
    // A direction field of 0 means no direction, which differs from the 9 that stands for up
    // above.
    EXPECT_EQ(InputFrame::FromFlags(1u << 29), (InputFrame{.swipe = SwipeDirection::Up}));
}

class StepDeviceTest : public PosedMatch {
protected:
    using Request = InputFrame::Request;

    // Applies one step to the first device and returns its state inside the match, so the
    // reference shows later steps too. It reads autoMode at each call, which lets a test change it
    // between steps.
    InputState& Step(uint32_t buttons, Request request = Request::None)
    {
        StepDevice(*match, 0, 0, {.buttons = buttons, .request = request}, autoMode);
        return match->inputs.devices[0];
    }
    bool autoMode = true;
};

TEST_F(StepDeviceTest, RecognisesDoubleTaps)
{
    const uint32_t sprint = Bits({e_ButtonFunction_Sprint});
    for (const auto& [released, isDouble] : {std::pair(1, true), {7, true}, {8, false}}) {
        Step(sprint);
        // Two steps make 60 ms, so a step lasts 30 ms. A pause of 7 steps, or 210 ms, still gives
        // a double tap, but one of 8 steps, or 240 ms, doesn't.
        EXPECT_EQ(Step(sprint).holdMs[e_ButtonFunction_Sprint], 60);
        for (int i = 0; i < released; ++i)
            Step(0);
        // The 20 empty steps after this keep the last tap of one case from pairing with the first
        // of the next.
        EXPECT_EQ(Step(sprint).DoubleTap(e_ButtonFunction_Sprint), isDouble) << released;
        for (int i = 0; i < 20; ++i)
            Step(0);
    }
}

TEST_F(StepDeviceTest, HandsAnIdleSideToTheComputerAndBack)
{
    match->AttachInputDevice(0, 0);
    Run(400); // the ball is in play
    match->SetAllowChangeControl(true);
    ASSERT_TRUE(match->IsBallInPlay());
    // This makes one step fewer than the limit, so the user still has control. The single step
    // after the check reaches the limit.
    for (int i = 1; i < InputState::kIdleSteps; ++i)
        Step(0);
    EXPECT_TRUE(match->TeamAt(0).HasUserControl());
    Step(0);
    EXPECT_FALSE(match->TeamAt(0).HasUserControl());
    Step(0, Request::UserPlays);
    EXPECT_TRUE(match->TeamAt(0).HasUserControl());

    autoMode = false;
    // With autoMode off the request changes nothing yet, but it is remembered. The next step,
    // which carries no request, hands the side over once autoMode is on.
    Step(0, Request::ComputerPlays);
    EXPECT_TRUE(match->TeamAt(0).HasUserControl());
    autoMode = true;
    Step(0);
    EXPECT_FALSE(match->TeamAt(0).HasUserControl()) << "the user's request still stands";
}

/// The user holds the pass button and never releases it.
TEST_F(StepDeviceTest, AHeldButtonDoesntBlockTheKickOff)
{
    match->AttachInputDevice(0, 0);
    // The limit makes the test fail instead of running forever if the button does block the
    // kick-off.
    for (int i = 0; i < 1000 && !match->IsOpenPlay(); ++i) {
        Step(Bits({e_ButtonFunction_ShortPass}));
        Run(3);
    }
    EXPECT_TRUE(match->IsOpenPlay());
    Step(0);
    // The long wait must not have cost the user control of the side.
    EXPECT_TRUE(match->TeamAt(0).HasUserControl());
}

TEST_F(StepDeviceTest, SomeStoryMinutesCantBeLeftToTheComputer)
{
    // The function returns nothing, which Lua treats as false in a condition.
    state.Run("Game = {CheckClubTitleActive = function() end}", "test");
    state.Run("MatchSetting.Instance:InitMatchBG {CoachOff = {10, 20}}", "test");
    // The match is made again because the settings have changed since the fixture made its own.
    match = MakeMatch();
    State(*match).isBallInPlay = true;
    // Both ends of the range belong to it: 10 and 20 are refused, while 9 and 21 are allowed.
    for (const auto& [minute, mayLeave] : {std::pair(9, true), {10, false}, {20, false}, {21, true}}) {
        State(*match).shownClock = GameDefines::GetMatchTimeByShowTime(minute) + 10;
        // A refused request leaves the side under manual control.
        EXPECT_EQ(Step(0, Request::ComputerPlays).manualControl, !mayLeave) << minute;
    }
}

class UserInputTest : public PosedMatch {};

/// The machine has a touch screen, too.
TEST_F(UserInputTest, UsesAControllerWhileConnectedAndEnabled)
{
    engine::Input input;
    // Both the touch screen and the pad are in use throughout, so the setting alone decides in the
    // loop.
    input.controllers = {"Pad"};
    for (const char* name : {"Touch screen", "Pad a"})
        input.Press(name);
    UserInput userInput;
    userInput.Begin(false);
    for (const bool mayBeUsed : {false, true}) {
        MatchSetting::Instance().CheckGameController = mayBeUsed;
        userInput.Poll(input);
        EXPECT_EQ(userInput.UseJoystick(), mayBeUsed);
        EXPECT_EQ(userInput.UseTouch(), !mayBeUsed);
    }
    // The pad's button is still down in this input. The empty list of controllers is what makes
    // the touch screen take over, without a new call to Begin.
    input.controllers.clear();
    userInput.Poll(input);
    EXPECT_TRUE(userInput.UseTouch());
}

/// The weight of the controller bends its stick a little.
TEST_F(UserInputTest, IgnoresAControllerRestingOnItsStick)
{
    MatchSetting::Instance().CheckGameController = true;
    engine::Input input;
    input.controllers = {"Pad"};
    // This is beyond the dead zone, since 0.25 already moves a player. Choosing the controller
    // takes a stronger push than steering with it.
    input.SetAxis("Pad leftx", 0.3f);
    UserInput userInput;
    userInput.Begin(false);
    userInput.Poll(input);
    EXPECT_FALSE(userInput.UseJoystick());
    input.SetAxis("Pad leftx", -1);
    userInput.Poll(input);
    EXPECT_TRUE(userInput.UseJoystick());
    // The stick is still at its end, so both devices are in use. After two polls the keyboard must
    // have taken over.
    input.Press("S");
    userInput.Poll(input);
    userInput.Poll(input);
    EXPECT_FALSE(userInput.UseJoystick());
}

/// The machine may have both a touch screen and a keyboard.
TEST_F(UserInputTest, StartsWithTheDeviceUsedInTheMenus)
{
    for (const bool usesKeys : {false, true}) {
        engine::Input input;
        input.Press("Touch screen");
        // The touch screen is pressed in both cases, so this input makes the only difference. It
        // has to count in the first poll of the match.
        if (usesKeys) input.Press("Keys in use");
        UserInput userInput;
        userInput.Begin(false);
        userInput.Poll(input);
        EXPECT_EQ(userInput.UseTouch(), !usesKeys);
    }
}

/// A tutorial begins a new match for each of its records.
TEST_F(UserInputTest, KeepsTheDeviceInANewMatch)
{
    // This lives through both rounds, while the input is new in each. In the second round only the
    // touch screen is pressed, so the keyboard can win only if the choice outlasts Begin.
    UserInput userInput;
    for (const bool isFirst : {true, false}) {
        engine::Input input;
        input.Press("Touch screen");
        if (isFirst) input.Press("S");
        userInput.Begin(false);
        userInput.Poll(input);
        EXPECT_FALSE(userInput.UseTouch());
    }
}

/// When a page comes up, users let go of the stick to read it, and their player should keep running.
TEST_F(UserInputTest, KeepsRunningUntilTheStickMoves)
{
    engine::Input input;
    UserInput userInput;
    userInput.Begin(false);
    // Holds the given key and releases the other one. An empty name releases both.
    const auto direction = [&](const char* key) {
        for (const char* each : {"Right", "Up"})
            each == std::string_view(key) ? input.Press(each) : input.Release(each);
        userInput.Poll(input);
        return userInput.NextStep(input, *match).direction;
    };
    const IntVector3 right = direction("Right");
    // This keeps the direction of the step just made, so it has to follow one in which the stick
    // was pushed.
    userInput.KeepDirection();
    match->inputs.waitsForUser = true;
    for (const char* key : {"Right", ""})
        EXPECT_EQ(direction(key), right);
    match->inputs.waitsForUser = false;
    // The player runs on even after the wait is over. The new direction on the next line ends
    // this, and from then on releasing the stick stops the player as usual.
    EXPECT_EQ(direction(""), right);
    EXPECT_NE(direction("Up"), right);
    EXPECT_EQ(direction(""), IntVector3());
}

/// Before the first kick-off the user may be waiting for the rival.
TEST_F(UserInputTest, IsNeverIdleBeforeTheFirstKickOff)
{
    UserInput userInput;
    userInput.Begin(false);
    for (const bool hasBegun : {false, true}) {
        // The playing time becomes 0 or 1. The first 1000 empty steps must not count as idle, and
        // the same number must be enough once the match has begun.
        State(*match).playingTime = hasBegun;
        for (int i = 0; i < 1000; ++i)
            userInput.NextStep({}, *match);
        EXPECT_EQ(userInput.IsIdle(), hasBegun);
    }
}

class StickMappingTest : public PosedMatch {};

TEST_F(StickMappingTest, FollowsTheCameraView)
{
    const IntVector3 up = {0, 10000, 0};
    // The side is a sign, so the test holds whichever way the user's team plays.
    const int64_t ahead = 10000 * match->UserTeam().AttackSide();
    StickMapping stick;
    EXPECT_EQ(stick.Map(up, {}, *match), up);
    EXPECT_EQ(stick.Map(up, {PitchView::Vertical}, *match), IntVector3(ahead, 0, 0));
    EXPECT_EQ(stick.Map(up, {PitchView::Penalty}, *match), IntVector3(ahead, 0, 0));
    // The product is positive only if both point the same way along the pitch.
    EXPECT_GT(stick.Map(up, {PitchView::Follow}, *match).x * ahead, 0);
    EXPECT_EQ(stick.Map({}, {PitchView::Follow}, *match), IntVector3()) << "releasing the stick stops the player";

    // A corner's aim stays within its quadrant, and where it was when the stick is released.
    stick.SetAim({-3162, -9486, 0});
    // Angles are in ten-thousandths of a radian, so 62832 is a full circle, tried in steps of 0.2.
    // The limit of 1 below leaves room for rounding.
    for (int64_t angle = 0; angle < 62832; angle += 2000) {
        const IntVector3 aim = stick.Map(up.RotatedXYL(angle), {PitchView::Corner}, *match);
        EXPECT_LE(aim.x, 1);
        EXPECT_LE(aim.y, 1);
        EXPECT_EQ(stick.Map({}, {PitchView::Corner}, *match), aim);
    }
}

TEST_F(StickMappingTest, TurnsTheAimOfASetPiece)
{
    const IntVector3 up = {0, 10000, 0}, goal = {10000, 0, 0};
    const auto apart = [](IntVector3 a, IntVector3 b) {
        return SFix::ToFloat(SFix::Abs(IntVector3::SignedAngleXY(a, b)));
    };
    StickMapping stick;
    // Pushes the stick up for some steps and then releases it to read the aim. With 0 steps it
    // only reads.
    const auto push = [&](int steps) {
        for (int i = 0; i < steps; ++i)
            stick.Map(up, {}, *match);
        return stick.Map({}, {}, *match); // the aim stays
    };
    State(*match).isSetPieceRunning = true;
    State(*match).setPieceType = SetPieceType::FreeKick;
    stick.SetAim(goal);
    EXPECT_EQ(push(0), goal);
    const float touch = apart(push(2), goal);
    EXPECT_GT(touch, 0.01f);
    EXPECT_LT(touch, 0.06f) << "a tap on a key must be able to aim at a corner of the goal";
    // Two steps turned the aim by less than 0.06. At that rate 45 steps would add less than 1.35,
    // but more than 1.5 are needed to reach a quarter circle, so the turn has to speed up while
    // the stick is held.
    EXPECT_LT(apart(push(45), up), 0.01f) << "after a second and a half";

    for (const PitchView::Kind view : {PitchView::FreeKick, PitchView::Penalty, PitchView::Vertical, PitchView::Follow})
    {
        // The aim is set again for each view, so each turn is that of a single step. Pushing right
        // must turn the aim even though it already points along x, as these views look towards the
        // goal.
        stick.SetAim(goal);
        const float turn = apart(stick.Map({10000, 0, 0}, {view}, *match), goal);
        EXPECT_TRUE(turn > 0.01f && turn < 0.06f) << "view " << view << " turns it by " << turn;
    }

    State(*match).isSetPieceRunning = false;
    // A released stick gives no direction now, whereas during the set piece it gave the aim.
    EXPECT_EQ(push(1), IntVector3()) << "the stick steers the player again";
}

TEST_F(StickMappingTest, ButtonsFollowTheSituation)
{
    ControlLayout layout;
    // The layout must also cope with a match whose teams haven't taken their places.
    layout.Update(*match);
    Run(1); // the teams take their places
    for (const int32_t side : {1, 0}) {
        State(match->referee).side = side; // a side that scores in stoppage time may also kick off the next half
        layout.Update(*match);
        EXPECT_EQ(layout.Type(), side == 0 ? ControlType::OwnRestart : ControlType::OpponentKickOff);
    }
    // With no restart under way, the type depends on who attacks and where the ball is.
    State(match->referee).active = false;
    State(match->TeamAt(0)).isAttacking = true;
    // The same attack counts as clearing near the own goal and as attacking at the mirrored place.
    PlaceBall(match->TeamAt(0).OwnGoalVector() * 20);
    layout.Update(*match);
    EXPECT_EQ(layout.Type(), ControlType::Clearing);
    PlaceBall(-match->TeamAt(0).OwnGoalVector() * 20);
    layout.Update(*match);
    EXPECT_EQ(layout.Type(), ControlType::Attacking);
    State(match->TeamAt(0)).isAttacking = false;
    State(match->TeamAt(0)).momentum = 0;
    layout.Update(*match);
    EXPECT_EQ(layout.Type(), ControlType::Defending);
}

} // namespace
