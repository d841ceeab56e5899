/*
 * Drives a user's controller through raw input and checks which action it proposes. The fixture
 * gives a midfielder the ball and hands him to the user. Kick plays a whole press and release over
 * time, while Press sets the input for one tick and leaves the clock alone. Both update the reach
 * first, then call Tick, which takes in the input, and then Think, which lists the actions.
 * Buttons, stick and swipe stay on the device between calls, so a test that goes on with another
 * kick has to mind what the last one left.
 */
#include "match/ai/ControllerTest.h"

using namespace drevan;

namespace {

/// Checks what a player does when the user presses buttons or moves the stick.
class UserControllerTest : public ControllerTest {
protected:
    UserControllerTest() : player(Put(0, PlayerRole::CM, Metres(10, 0)))
    {
        GiveBall(player);
        match->TeamAt(0).AddUserControl(0, UserSlotColor::Blue);
        match->TeamAt(0).UserSlots().front().SwitchTo(player.GetPlayerIndex());
        State(*match).simTime = 10000;
    }

    // Needs the slot that the constructor adds. The controller belongs to the slot, not to the
    // player, so it stays the same when the user switches.
    UserController& Controller() { return match->TeamAt(0).UserSlots().front().Controller(); }

    /// Holds a button for the given time, in input steps of three ticks, and releases it. Returns the first kick that
    /// follows.
    ActionCandidate Kick(ButtonFunction button, int heldMs, int* issuedMs = nullptr)
    {
        InputState& input = match->inputs.devices[0];
        // Goes on for two input steps after the release, so that the controller can see the button
        // go up and answer.
        for (int ms = 0; ms < heldMs + 60; ms += 10) {
            // Input changes every third tick only, so previousButtons differs from buttons for a
            // whole step. With heldMs = 60, the button is down in the steps at 0 and 30 and up
            // from 60 on.
            if (ms % 30 == 0) {
                input.previousButtons = input.buttons;
                input.buttons = ms < heldMs ? 1u << button : 0;
            }
            State(*match).simTime += 10;
            UpdateReach();
            Controller().Tick();
            ActionCandidateList list;
            Controller().Think(list);
            for (const ActionCandidate& candidate : list) {
                // Skips what isn't a kick, such as controlling the ball. This relies on the kicks
                // being consecutive in PlayerAction.
                if (candidate.action < PlayerAction::ShortPass || candidate.action > PlayerAction::ChipShot) continue;
                if (issuedMs) *issuedMs = ms;
                return candidate;
            }
        }
        // No kick came in time: the caller gets a default candidate.
        return {};
    }

    /// Holds these buttons and the stick for one tick. Returns the player's preferred action.
    ActionCandidate Press(uint32_t buttons, IntVector3 stick = {})
    {
        InputState& input = match->inputs.devices[0];
        input.previousButtons = std::exchange(input.buttons, buttons);
        input.direction = stick;
        UpdateReach();
        Controller().Tick();
        ActionCandidateList list;
        Controller().Think(list);
        // The first candidate is the preferred one, so Think must have listed something.
        return list[0];
    }

    MatchPlayer& player;
};

/// An ability keeps the player pressing for some time.
TEST_F(UserControllerTest, ShootsAsSoonAsTheBallIsWon)
{
    MatchPlayer& opponent = Put(1, PlayerRole::CM, Metres(12, 0));
    GiveBall(opponent);
    State(player).specialMove = SpecialMove::Pressure;
    State(player).specialMoveUntil = match->SimTime() + 10000;
    // Unlike Press, this leaves out Think: the charge has to start in Tick alone.
    const auto press = [&](uint32_t buttons) {
        InputState& input = match->inputs.devices[0];
        input.previousButtons = std::exchange(input.buttons, buttons);
        UpdateReach();
        Controller().Tick();
    };
    press(1u << e_ButtonFunction_Pressure);
    press(0);
    GiveBall(player);
    press(1u << e_ButtonFunction_Shot);
    // The charge is negative while no kick is being charged, so 0 already means that the shot has
    // begun.
    EXPECT_GE(Controller().ShownCharge(), 0);
}

TEST_F(UserControllerTest, ChargesKicksWhileTheButtonIsHeld)
{
    const struct {
        ButtonFunction button;
        int heldMs;
        PlayerAction action;
        double power;
        SwipeDirection swipe = SwipeDirection::None;
    } cases[] = {
        {e_ButtonFunction_ShortPass, 60, PlayerAction::ShortPass, 0.01},
        {e_ButtonFunction_ShortPass, 270, PlayerAction::ShortPass, 0.596},
        {e_ButtonFunction_LongPass, 60, PlayerAction::ThroughPass, 0.1},
        {e_ButtonFunction_LongPass, 270, PlayerAction::ThroughPass, 0.6},
        {e_ButtonFunction_LongPass, 270, PlayerAction::ChipPass, 0.6, SwipeDirection::Up},
    };
    for (const auto& [button, heldMs, action, power, swipe] : cases) {
        // Set in every case, as a swipe stays on the device. Swiping up turns the through ball
        // into a chip of the same power.
        match->inputs.devices[0].swipe = swipe;
        const ActionCandidate kick = Kick(button, heldMs);
        EXPECT_EQ(kick.action, action);
        EXPECT_NEAR(SFix::ToFloat(kick.target.kickPower), power, 0.001) << heldMs;
        // Drops the finished kick, so that the next case starts afresh.
        Controller().OnActiveChanged();
    }
}

TEST_F(UserControllerTest, KicksWhenTheButtonIsHeldTooLong)
{
    int issuedMs = 0;
    EXPECT_EQ(Kick(e_ButtonFunction_ShortPass, 2000, &issuedMs).target.kickPower, 1);
    // The kick comes at full power after half a second, although the button stays down for two.
    // The tolerance is two ticks.
    EXPECT_NEAR(issuedMs, 500, 20);
}

TEST_F(UserControllerTest, ShootsAtTheGoalAndClearsFromHisOwnHalf)
{
    const ActionCandidate shot = Kick(e_ButtonFunction_Shot, 300);
    EXPECT_EQ(shot.action, PlayerAction::Shot);
    // More than 0.99 of the direction points along +x, so the shot is at most about 8 degrees off.
    EXPECT_GT(shot.target.launchDirection.x, 9900);
    Controller().OnActiveChanged();
    PlacePlayer(player.GetPlayerIndex(), Metres(-20, 0));
    // The ball has to follow, since moving the player leaves it where it was.
    GiveBall(player);
    EXPECT_EQ(Kick(e_ButtonFunction_Shot, 300).action, PlayerAction::HighPass);
}

TEST_F(UserControllerTest, SlidesAndCancelsShots)
{
    Press(1u << e_ButtonFunction_Shot);
    EXPECT_GE(Controller().ShownCharge(), 0);
    // Pressing pass during the charge cancels the shot. The release that follows triggers neither
    // of the two.
    Press(1u << e_ButtonFunction_Shot | 1u << e_ButtonFunction_ShortPass);
    EXPECT_LT(Controller().ShownCharge(), 0);
    EXPECT_EQ(Press(0).action, PlayerAction::BallControl);

    GiveBall(Put(1, PlayerRole::CB, Metres(13, 4)));
    const ActionCandidate slide = Press(1u << e_ButtonFunction_Sliding);
    EXPECT_EQ(slide.action, PlayerAction::Sliding);
    // The opponent is (3, 4) m away, a distance of 5 m, which gives the direction (0.6, 0.8). The
    // tolerance allows for the ball lying 0.3 m in front of him.
    EXPECT_LT(IntVector3::Distance(slide.desiredDirection, {6000, 8000, 0}), 1000);
}

TEST_F(UserControllerTest, UsesTheLastRequestedKick)
{
    constexpr uint32_t kPass = 1u << e_ButtonFunction_ShortPass, kShot = 1u << e_ButtonFunction_Shot;
    Press(kPass | 1u << e_ButtonFunction_Skill, IntVector3::AxisX); // the player has no ability for this button
    Press(kPass, IntVector3::AxisY);
    const ActionCandidate pass = Press(0);
    EXPECT_EQ(pass.action, PlayerAction::ShortPass);
    EXPECT_EQ(pass.target.aimDirection, IntVector3::AxisY) << "the user has turned the stick and released it";
    // Press doesn't advance the clock, so the pass can't simply have expired: the shot has to
    // replace it.
    Press(kShot);
    EXPECT_EQ(Press(0).action, PlayerAction::Shot) << "the pass was still waiting";
}

/// The striker's ability is for shots, which aren't possible from a throw-in.
TEST_F(UserControllerTest, ThrowsInDespiteAShotAbility)
{
    MatchPlayer& striker = *match->TeamAt(0).PlayerByDatabaseId(1010);
    match->TeamAt(0).UserSlots().front().SwitchTo(striker.GetPlayerIndex());
    State(striker.Skills().front()).activeUntil = INT64_MAX;
    // The rest makes sense only if the ability belongs to the shot button.
    ASSERT_EQ(striker.ActiveSkillButton(), e_ButtonFunction_Shot);
    GiveBall(striker);
    // In open play the ability button does shoot, which shows that the throw-in makes the
    // difference below.
    EXPECT_EQ(Kick(e_ButtonFunction_Skill, 60).action, PlayerAction::Shot);
    Controller().OnActiveChanged();
    // Kick returns at the first kick, perhaps with the button still down. The next call would then
    // see no new press.
    match->inputs.devices[0].buttons = 0;
    auto& restart = State(match->referee);
    restart.active = true;
    // The referee, the match and the team's AI each hold a part of the set piece, and all have to
    // name the same kind and taker.
    restart.setPieceType = State(*match).setPieceType = SetPieceType::ThrowIn;
    restart.taker = striker.GetPlayerIndex();
    State(match->TeamAt(0).GetTeamAi()).setPieceTaker = striker.GetPlayerIndex();
    State(*match).isSetPieceRunning = true;
    EXPECT_NE(Kick(e_ButtonFunction_Skill, 60).action, PlayerAction::Shot);
    EXPECT_EQ(Kick(e_ButtonFunction_ShortPass, 60).action, PlayerAction::ShortPass);
}

TEST_F(UserControllerTest, KeepsAwayFromAThrower)
{
    State(*match).isSetPieceRunning = true;
    State(*match).forcedBallOwner = Put(1, PlayerRole::CM, Metres(12.5, 0)).GetPlayerIndex();
    // The thrower is 2.5 m away towards +x. Only the way towards him is barred, so the player can
    // still leave.
    EXPECT_EQ(Press(0, IntVector3::AxisX).desiredSpeed, 0);
    EXPECT_GT(Press(0, IntVector3::NegAxisX).desiredSpeed, 0);
}

TEST_F(UserControllerTest, KeepsHalfTheSpeedOfANewPlayer)
{
    MatchPlayer& other = Put(0, PlayerRole::CF, Metres(20, 0), Metres(8, 0));
    State(other.Body()).motion.gait = Gait::Sprint;
    match->inputs.devices[0].direction = {0, 10000, 0};
    match->TeamAt(0).UserSlots().front().SwitchTo(other.GetPlayerIndex());
    EXPECT_EQ(match->TeamAt(0).UserSlots().front().ControlledPlayer(), &other);
    // The run of the new player gives the x part and the stick the y part. The result is in m/s,
    // not in the raw units of the body's velocity.
    EXPECT_NEAR(SFix::ToFloat(Controller().WishedSpeed()), std::hypot(4, 2.5), 1e-3); // half of 8 m/s and half of 5
    // The blend has to be over after 300 ms, whether or not the last Tick fell into a set piece.
    for (const bool hadRestart : {false, true}) {
        State(*match).isSetPieceRunning = hadRestart;
        Controller().Tick();
        State(*match).isSetPieceRunning = false;
        State(*match).simTime += 300;
        EXPECT_EQ(Controller().WishedSpeed(), 5) << hadRestart;
    }
}

} // namespace
