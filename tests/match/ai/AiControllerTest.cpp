/*
 * Puts a few players and the ball on the pitch and checks which actions the computer's players
 * propose, without running the match itself. A test arranges the players, then gives or places the
 * ball, and finally asks for the candidates through Think or Kicks. The candidates depend on the
 * reach times, which must be updated after each change of positions, and on state that a test may
 * overwrite, such as the time in possession. Lengths have 10000 units per metre, directions have a
 * length of 10000, and the goal lines are at x = -55 m and 55 m.
 */
#include "match/ai/ControllerTest.h"
#include "match/ai/Receivers.h"
#include "math/FixLiteral.h"

using namespace drevan;

namespace {

using Actions = std::vector<PlayerAction>;

/// Checks what the computer's players decide in given situations. Side 0 attacks towards +x.
class AiControllerTest : public ControllerTest {
protected:
    // Updates the reach times first, so that the decision fits the current positions. A test that
    // sets reach times by hand has to call the controller's Think itself, or its values would be
    // replaced here.
    ActionCandidateList Think(MatchPlayer& player)
    {
        UpdateReach();
        ActionCandidateList list;
        player.GetAiController().Think(list);
        return list;
    }
    Actions Kicks(MatchPlayer& player)
    {
        Actions kicks;
        for (const ActionCandidate& candidate : Think(player)) {
            const PlayerAction action = candidate.action;
            // Relies on the order of PlayerAction: whatever is declared from ShortPass to ChipShot
            // counts as a kick. The order of the candidates is kept, so comparisons with a list of
            // several kicks depend on it.
            if (action >= PlayerAction::ShortPass && action <= PlayerAction::ChipShot) kicks.push_back(action);
        }
        return kicks;
    }
};

TEST_F(AiControllerTest, ShootsOnlyNearTheGoal)
{
    // The goal line is 12 m away from here, and 18 m from the second position, where the striker
    // must keep the ball.
    MatchPlayer& striker = Put(0, PlayerRole::CF, Metres(43, 0));
    Put(1, PlayerRole::GK, Metres(54.5, 0));
    GiveBall(striker);
    EXPECT_EQ(Kicks(striker), Actions{PlayerAction::Shot});
    PlacePlayer(striker.GetPlayerIndex(), Metres(37, 0));
    GiveBall(striker);
    EXPECT_EQ(Kicks(striker), Actions{});
}

// Draws the same numbers by hand after resetting the generator to the same seed. The final states
// agree only if Think has drawn equally often, so an additional, missing or conditional draw in
// the AI fails here. Such a change would also shift all later random numbers of a match.
TEST_F(AiControllerTest, DrawsRandomNumbersInAFixedOrder)
{
    for (const int32_t side : {0, 1}) {
        // Mirrors the situation for side 1, so that both strikers are 12 m in front of the goal
        // they attack.
        const int32_t ahead = match->TeamAt(side).AttackSide();
        MatchPlayer& striker = Put(side, PlayerRole::CF, Metres(43 * ahead, 0));
        GiveBall(striker);
        FixMath::SharedRandom().SetState(5);
        const ActionCandidateList list = Think(striker);
        const uint32_t after = FixMath::SharedRandom().GetState();

        FixMath::SharedRandom().SetState(5);
        for (int i = 0; i < 2; ++i)
            SFix::Random(0, 1); // for the shooter's courage and aim
        // The range for a shot from 12 m
        const SFix strength = SFix::Random(0.2875_fix, 0.7_fix);
        EXPECT_NEAR(SFix::ToFloat(list[0].target.kickStrength), SFix::ToFloat(strength), 0.001);
        for (int i = 0; i < 3 * side; ++i)
            SFix::Random(0, 1); // whether a player of the computer's side reacts in time to trap, interfere or slide
        EXPECT_EQ(FixMath::SharedRandom().GetState(), after) << side;
        // Takes the striker out of play, or he would be an opponent in the second pass and could
        // change the draws.
        State(striker).isActive = false;
    }
}

/// Nobody can turn round in a power dribble. If it continued without the ball, the player would run off the pitch.
TEST_F(AiControllerTest, StopsAPowerDribbleWhenTheBallIsLost)
{
    MatchPlayer& winger = Put(0, PlayerRole::RWF, Metres(10, 30));
    State(winger).specialMove = SpecialMove::PowerDribble;
    // The move can't run out by time, so only the loss of the ball can end it. The last candidate
    // is the player's run, which carries the special move.
    State(winger).specialMoveUntil = UINT64_MAX;
    GiveBall(winger);
    EXPECT_EQ(Think(winger).back().specialMove, SpecialMove::PowerDribble);
    GiveBall(Put(1, PlayerRole::LB, Metres(5, 30)));
    EXPECT_EQ(Think(winger).back().specialMove, SpecialMove::None);
}

TEST_F(AiControllerTest, PassesOnlyThroughFreeLanes)
{
    MatchPlayer& midfielder = Put(0, PlayerRole::CM, {});
    MatchPlayer& forward = Put(0, PlayerRole::CF, Metres(20, 0));
    Put(1, PlayerRole::GK, Metres(54, 0));
    // With the keeper and this back, two opponents are nearer to the goal line than the forward,
    // which keeps him onside at 20 m. Both are well away from the lane of the pass.
    Put(1, PlayerRole::LB, Metres(30, -30));
    MatchPlayer& opponent = Put(1, PlayerRole::CB, Metres(10, 0));
    GiveBall(midfielder);
    EXPECT_EQ(Kicks(midfielder), Actions{});
    // The opponent stood exactly halfway on the line between passer and forward. At 8 m beside it,
    // he no longer blocks the pass.
    PlacePlayer(opponent.GetPlayerIndex(), Metres(10, 8));
    EXPECT_EQ(Kicks(midfielder), Actions{PlayerAction::ShortPass});
    State(forward.Body()).motion.gait = Gait::Sprint;
    EXPECT_EQ(Kicks(midfielder), Actions{PlayerAction::ThroughPass}) << "into the forward's run";
    PlacePlayer(opponent.GetPlayerIndex(), Metres(10, 0));
    GiveBall(midfielder, 4000);
    EXPECT_EQ(Kicks(midfielder).size(), 1u) << "after 4 s with the ball, the midfielder takes the risk";
}

TEST_F(AiControllerTest, ClearsHighBallsAtTheBack)
{
    MatchPlayer& back = Put(0, PlayerRole::CB, Metres(-45, 0));
    Put(0, PlayerRole::GK, Metres(-54, 0));
    MatchPlayer& opponent = Put(1, PlayerRole::CF, Metres(-44, 1));
    GiveBall(opponent);
    PutBall(Metres(-44, 0, 1.8));
    const ActionCandidateList list = Think(back);
    ASSERT_GE(list.size(), 2u);
    EXPECT_EQ(list[0].action, PlayerAction::HighPass);
    EXPECT_EQ(list[1].action, PlayerAction::ThroughPass);
    // A clearance has to go towards +x, away from the own goal.
    EXPECT_GT(list[0].target.launchDirection.x, 0);

    // 10 m in front of the goal, a defender no longer clears the ball once he is 1.42 times as fast as the opponent.
    PutBall(Metres(-44, 0, 1.6));
    UpdateReach();
    // Set after UpdateReach, which would overwrite it. The two times of the opponents then enclose
    // the limit: with 800 ms for the defender, he clears at 1210 ms and no longer at 1230 ms.
    State(back).ballReachTime = 800;
    for (const auto& [opponentMs, clears] : {std::pair(1210, true), std::pair(1230, false)}) {
        State(match->TeamAt(1)).bestBallReachTime = opponentMs;
        ActionCandidateList actions;
        back.GetAiController().Think(actions);
        EXPECT_EQ(actions[0].action == PlayerAction::HighPass, clears) << opponentMs;
    }
}

TEST_F(AiControllerTest, PressesFromFurtherAwayInDefence)
{
    MatchPlayer& carrier = Put(1, PlayerRole::CF, Metres(0, 25));
    // A normalised vector is 1 m long, so this point is 0.8 m from the carrier on the way to the
    // defended goal. A pressing player runs there rather than at the carrier himself.
    const IntVector3 goalSide = carrier.Position() + (Metres(-55, 0) - carrier.Position()).NormalizedOr({}) * 8 / 10;
    for (const auto& [role, metres] : {std::pair(PlayerRole::CB, 20), {PlayerRole::CM, 15}, {PlayerRole::CF, 10}}) {
        // Tests half a metre on either side of each role's limit. A centre-back at 19.5 m presses,
        // and at 20.5 m he doesn't.
        for (const double further : {-0.5, 0.5}) {
            MatchPlayer& player = Put(0, role, Metres(0, 25 - metres - further));
            GiveBall(carrier);
            const IntVector3 direction = Think(player).back().desiredDirection;
            // A deviation of 100 from a direction of length 10000 is about half a degree, so a
            // player who merely runs roughly that way doesn't count as pressing.
            const bool presses = IntVector3::Distance(direction, (goalSide - player.Position()).NormalizedOr({})) < 100;
            EXPECT_EQ(presses, further < 0) << metres;
            State(player).isActive = false;
        }
    }
}

TEST_F(AiControllerTest, KeepsTheGoal)
{
    MatchPlayer& keeper = Put(0, PlayerRole::GK, Metres(-50, 0));
    MatchPlayer& attacker = Put(1, PlayerRole::CF, Metres(-30, 0));
    // Moves the keeper by hand in steps of 0.1 s: direction times speed is a velocity in units per
    // second, and a tenth of it is added to the position. At 4 m/s, a step is 0.4 m. The 200 steps
    // are 20 s, and each decision starts from the position the last one led to.
    const auto settledX = [&] {
        // After enough steps, the keeper stands where he wants to be.
        for (int i = 0; i < 200; ++i) {
            const ActionCandidate run = Think(keeper).back();
            const IntVector3 velocity = run.desiredDirection * run.desiredSpeed;
            PlacePlayer(keeper.GetPlayerIndex(), keeper.Position() + velocity / 10, velocity);
        }
        return FixMath::Unscaled(keeper.Position().x);
    };
    GiveBall(attacker);
    State(match->TeamAt(0)).momentum = SFix::kDotSix;
    EXPECT_NEAR(SFix::ToFloat(settledX()), -39, 1) << "the edge of the penalty area";
    // The attacker is now 75 m from the goal instead of 25 m. The keeper starts where he settled
    // before, so he has to move back by about 6 m.
    PlacePlayer(attacker.GetPlayerIndex(), Metres(20, 0));
    GiveBall(attacker);
    EXPECT_NEAR(SFix::ToFloat(settledX()), -45, 0.5) << "10 m in front of the goal line";

    GiveBall(keeper);
    // Moves the ball 5 m away after it has been given to the keeper. The offset of 3 and 4 m
    // yields the direction 6000, 8000 expected below.
    PutBall(keeper.Position() + Metres(3, 4));
    const ActionCandidate run = Think(keeper).back();
    EXPECT_LT(IntVector3::Distance(run.desiredDirection, {6000, 8000, 0}), 500)
        << "the keeper runs to a loose ball that counts as his";
    EXPECT_GT(run.desiredSpeed, 4);
}

TEST_F(AiControllerTest, HoldsTheBallForFiveSecondsWhileNoPassIsSafe)
{
    MatchPlayer& keeper = Put(0, PlayerRole::GK, Metres(-50, 0));
    Put(0, PlayerRole::CB, Metres(-35, 0));
    // This opponent is only about 1.4 m from the one team-mate who could receive a short pass. The
    // keeper therefore has to wait until the limit of 5000 ms, which the values below approach
    // from both sides.
    Put(1, PlayerRole::CF, Metres(-36, 1));
    GiveBall(keeper);
    State(*match).forcedBallOwner = keeper.GetPlayerIndex();
    for (const int32_t heldMs : {10, 1000, 2900, 4900}) {
        State(keeper).possessionTime = heldMs;
        EXPECT_EQ(Kicks(keeper), Actions{}) << heldMs;
    }
    State(keeper).possessionTime = 5100;
    EXPECT_EQ(Kicks(keeper), Actions{PlayerAction::HighPass});
}

TEST_F(AiControllerTest, OnlyTheTakerPlaysASetPiece)
{
    MatchPlayer& taker = Put(0, PlayerRole::CM, Metres(10, 34));
    MatchPlayer& mate = Put(0, PlayerRole::CF, Metres(20, 20));
    MatchPlayer& opponent = Put(1, PlayerRole::CB, Metres(20, 25));
    GiveBall(taker);
    State(*match).isSetPieceRunning = true;
    State(*match).setPieceType = SetPieceType::ThrowIn;
    // The match and the AI of the team each keep their own record of the set piece, and both have
    // to be set. Only the team's AI knows the taker; for the others, a single candidate that
    // stands still is expected.
    State(match->TeamAt(0).GetTeamAi()).setPieceKind = SetPieceType::ThrowIn;
    State(match->TeamAt(0).GetTeamAi()).setPieceTaker = taker.GetPlayerIndex();
    EXPECT_EQ(Kicks(taker), Actions{PlayerAction::ShortPass});
    for (MatchPlayer* other : {&mate, &opponent}) {
        const ActionCandidateList list = Think(*other);
        ASSERT_EQ(list.size(), 1u);
        EXPECT_EQ(list[0].action, PlayerAction::Movement);
        EXPECT_EQ(list[0].desiredSpeed, 0);
    }
}

/// The computer plays the side, but the user's buttons give it orders.
TEST_F(AiControllerTest, FollowsTheOrdersOfAUser)
{
    MatchTeam& team = match->TeamAt(0);
    MatchPlayer& striker = Put(0, PlayerRole::CF, Metres(37, 0));
    Put(1, PlayerRole::GK, Metres(54, 0));
    Put(1, PlayerRole::CB, Metres(48, -25));
    AiController& ai = striker.GetAiController();
    // Connects the controller to the input that press writes below.
    ai.SetDevice(0);
    const auto press = [&](std::initializer_list<ButtonFunction> buttons) {
        InputState& input = match->inputs.devices[0];
        // Clears the buttons of the last press, so that an order lasts only because the AI
        // remembers it. The values of ButtonFunction are bit positions in the mask.
        input = {};
        for (const ButtonFunction button : buttons)
            input.buttons |= 1u << button;
        State(*match).shownClock += 200;
        ai.OnActiveChanged();
        UpdateReach();
        ai.Tick();
    };
    GiveBall(striker);
    State(team).isAttacking = true;
    press({});
    EXPECT_EQ(Kicks(striker), Actions{}) << "without an order, the striker runs nearer to the goal first";
    // An order has a weight of 30 percent, or 100 if the user repeats it.
    press({e_ButtonFunction_Shot, e_ButtonFunction_Coach_2});
    EXPECT_EQ(Kicks(striker), Actions{PlayerAction::Shot}) << "even though the coach wants play on the left";
    EXPECT_EQ(team.FocusLevel(), 30);
    press({e_ButtonFunction_Shot});
    EXPECT_EQ(team.FocusLevel(), 100);

    // Adds a receiver, as the striker had no team-mate to pass to until now. The same position
    // then gets a through pass or a short pass, depending on the order alone.
    Put(0, PlayerRole::LWF, Metres(45, 15));
    press({e_ButtonFunction_LongPass});
    EXPECT_EQ(Kicks(striker), Actions{PlayerAction::ThroughPass});
    press({e_ButtonFunction_ShortPass});
    EXPECT_EQ(Kicks(striker), Actions{PlayerAction::ShortPass});

    GiveBall(Put(1, PlayerRole::CB, Metres(40, 0)));
    State(team).activePlayer = striker.GetPlayerIndex();
    State(team).isAttacking = false;
    State(team).momentum = SFix::kDotSix;
    press({e_ButtonFunction_Sprint, e_ButtonFunction_Pressure, e_ButtonFunction_Coach_2});
    EXPECT_EQ(team.Focus(), TeamFocus::focusTeamPressure) << "the last of them counts";
    // The order only sets the focus. The team's AI turns it into a period of pressure in its own
    // tick, which therefore has to come before the check.
    team.GetTeamAi().Tick();
    EXPECT_GT(team.GetTeamAi().TeamPressureUntil(), match->SimTime());
    EXPECT_EQ(team.TacticStyle(), TeamTacticFocus::left);
    const IntVector3 direction = Think(striker).back().desiredDirection;
    EXPECT_LT(IntVector3::Distance(direction, {10000, 0, 0}), 1500) << "the striker runs at the ball";

    const auto slides = [&] {
        const auto isSlide = [](const ActionCandidate& candidate) { return candidate.action == PlayerAction::Sliding; };
        return std::ranges::any_of(Think(striker), isSlide);
    };
    press({e_ButtonFunction_Sliding});
    EXPECT_FALSE(slides()) << "the ball is too far away";
    // The button is released, but the order to slide still holds. Once the distance to the
    // opponent falls from 3 m to 1 m, the striker carries it out.
    match->inputs.devices[0] = {};
    PlacePlayer(striker.GetPlayerIndex(), Metres(39, 0));
    EXPECT_TRUE(slides());
    team.AddUserControl(0, UserSlotColor::Blue);
    EXPECT_EQ(team.Focus(), TeamFocus::focusNone) << "the user controls the side now";
}

TEST_F(AiControllerTest, BetterPlayersReactFaster)
{
    MatchPlayer& keeper = Put(0, PlayerRole::GK, {});
    MatchPlayer& back = Put(0, PlayerRole::CB, {});
    // Stats stay set between calls, so each call for the back names all three of his. The exact
    // delays also fix the rounding, and even perfect stats leave 82 ms.
    const auto delay = [this](MatchPlayer& player, std::initializer_list<std::pair<PlayerStat, float>> stats) {
        for (const auto& [stat, value] : stats)
            SetStat(player, stat, value);
        return player.GetAiController().ReactionDelayMs();
    };
    EXPECT_EQ(delay(keeper, {{PlayerStat::KeeperSave, 0.9f}, {PlayerStat::PhyReaction, 0.8f}}), 135);
    EXPECT_EQ(
        delay(back,
              {{PlayerStat::TechMarking, 0.5f}, {PlayerStat::PhyAgility, 0.5f}, {PlayerStat::PhyReaction, 0.25f}}),
        332);
    EXPECT_EQ(delay(back, {{PlayerStat::TechMarking, 1}, {PlayerStat::PhyAgility, 1}, {PlayerStat::PhyReaction, 1}}),
              82);
}

/// The quality of a save shows in the Deflect that the keeper proposes.
TEST_F(AiControllerTest, SavesWorseWhenTiredOrFurtherFromTheShot)
{
    MatchPlayer& keeper = Put(0, PlayerRole::GK, Metres(-54, 0));
    MatchPlayer& shooter = Put(1, PlayerRole::CF, Metres(-46, 0));
    GiveBall(shooter);
    const auto save = [&](double aside, SFix stamina) {
        keeper.GetPlayerData().FatigueFactorInv = keeper.MaxStamina() * stamina;
        SetStat(keeper, PlayerStat::PhyReaction, 0.8f);
        SetStat(keeper, PlayerStat::KeeperCatch, 0.7f);
        // The shot starts 8 m in front of the keeper at 28 m/s, so he has less than 0.3 s. It
        // flies parallel to the long axis and passes him at the distance given by aside.
        PutBall(Metres(-46, aside), Metres(-28, 0));
        for (const ActionCandidate& candidate : Think(keeper)) {
            if (candidate.action == PlayerAction::Deflect) return candidate.touchQuality;
        }
        // Stands for the case that no Deflect was proposed. None of the expectations below uses
        // this value, so they fail then.
        return TouchQuality::HoldBall;
    };
    EXPECT_EQ(save(1, 1), TouchQuality::Normal);
    EXPECT_EQ(save(1, SFix::kHalf), TouchQuality::Miss);
    EXPECT_EQ(save(3, 1), TouchQuality::Touch);
}

TEST_F(AiControllerTest, RatesTheRiskOfAPass)
{
    MatchPlayer& kicker = Put(0, PlayerRole::CM, {});
    // The opponent stands halfway along a pass of 20 m. Directly in the lane he makes it hopeless.
    // The first 3 m beside it add 0.45 to the safety, the next 3 m only 0.375.
    for (const auto& [beside, safety] : {std::pair(0, 0.0), std::pair(3, 0.45), std::pair(6, 0.825)}) {
        const RoleSpots opponents = {{14, Metres(10, beside), {}, PlayerRole::CB}};
        EXPECT_NEAR(
            SFix::ToFloat(AiEvaluator::TargetPassSafety(kicker, Metres(20, 0), PlayerAction::ShortPass, opponents, 1)),
            safety, 2e-3);
    }
}

} // namespace
