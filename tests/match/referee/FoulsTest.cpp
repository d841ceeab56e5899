/*
 * Stages slides between two players and checks how the referee grades them and what he does next:
 * a card, an advantage, a free kick or a penalty. The fixture brings the match into open play, one
 * helper poses and judges a single slide, and the tests then read the foul record or let the
 * referee tick. They share that one record, so it has to be cleared before another contact is
 * judged. Where an advantage is needed, it is set by hand after the slide.
 */
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

/// A slide's current frame, the frame in which it should meet the ball, and by how far it misses the ball.
struct Aim {
    int32_t frame = 0, contactFrame = -1;
    int64_t missed = 0;
};

/// Player 5 slides into number 16, who has the ball.
class FoulsTest : public PosedMatch {
protected:
    FoulsTest()
    {
        Run(301); // until the kick-off can be taken
        match->referee.EndSetPiece();
    }
    // Returns a reference into the referee's state, so a later slide changes what an earlier call
    // returned. The offender looks along +x at a victim one step ahead. Hence a victim who faces
    // +x shows him his back, and one who faces -x looks at him.
    const FoulRecord& Slide(IntVector3 victimFaces, Aim aim = {}, IntVector3 where = {})
    {
        State(match->referee).foul = {};
        offender.PlaceAt(where, where + IntVector3::AxisX);
        victim.PlaceAt(where + IntVector3::AxisX, where + IntVector3::AxisX + victimFaces);
        AnimationPlan& plan = State(offender.Body()).plan;
        plan.action = PlayerAction::Sliding;
        plan.frame = aim.frame;
        plan.contactFrame = aim.contactFrame;
        plan.contactPosition = match->ball.CurrentPos() + IntVector3(aim.missed, 0, 0);
        State(*match).ballOwner = 16;
        State(victim.GetTeam()).activePlayer = 16;
        match->referee.JudgeContact(victim, offender, 3, 0); // a bad fall without an injury
        return match->referee.State().foul;
    }

    MatchPlayer &offender = Player(5), &victim = Player(16);
};

TEST_F(FoulsTest, ASlideIsWorseFromBehindOrTooLate)
{
    EXPECT_EQ(Slide(IntVector3::AxisX).level, FoulRecord::Yellow) << "from behind";
    EXPECT_EQ(Slide(IntVector3::AxisY).level, FoulRecord::Foul) << "from the side";
    EXPECT_EQ(Slide(IntVector3::NegAxisX).level, FoulRecord::None) << "from the front";

    // Frame 25 is 5 frames after the planned contact, and 2500 is 25 cm beside the ball. At 40
    // frames and 5 m the same slide from behind is worth a red card.
    EXPECT_EQ(Slide(IntVector3::AxisX, {25, 20, 2500}).level, FoulRecord::Yellow) << "a little late for the ball";
    EXPECT_EQ(Slide(IntVector3::AxisY, {25, 20, 0}).level, FoulRecord::None) << "at the ball";
    EXPECT_EQ(Slide(IntVector3::AxisX, {60, 20, 50000}).level, FoulRecord::Red) << "nowhere near it";
    State(offender).lastTouchTime = match->SimTime() - 600;
    EXPECT_EQ(Slide(IntVector3::AxisX).level, FoulRecord::None) << "the offender has played the ball";
}

TEST_F(FoulsTest, ShowsNoCardsToADepletedTeam)
{
    // A side has eleven players. The yellow card is checked with 11, 10, 9 and 8 of them active;
    // then seven are left, and the same slide is a plain foul.
    for (const PlayerIndex gone : {1, 2, 3, 4}) {
        EXPECT_EQ(Slide(IntVector3::AxisX).level, FoulRecord::Yellow);
        State(Player(gone)).isActive = false;
    }
    EXPECT_EQ(Slide(IntVector3::AxisX).level, FoulRecord::Foul);
}

TEST_F(FoulsTest, AnInjuryIsAlwaysAFoul)
{
    Slide(IntVector3::AxisX);
    // Otherwise the yellow card from Slide would still be on record when the second contact is
    // checked.
    State(match->referee).foul = {};
    match->referee.JudgeContact(victim, offender, 3, 2); // with a bad injury
    EXPECT_EQ(match->referee.State().foul.level, FoulRecord::Foul);
    EXPECT_FALSE(match->referee.State().foul.advantage);
}

TEST_F(FoulsTest, DisallowsAGoalOfTheOffendersSide)
{
    Slide(IntVector3::AxisX);
    State(match->referee).foul.advantage = true;
    PlaceBall({545000, 0, 1599}, {300000, 0, 0});
    Run(20);
    EXPECT_EQ(match->GoalCount(0), 0);
    EXPECT_EQ(match->referee.State().setPieceType, SetPieceType::FreeKick);
}

TEST_F(FoulsTest, IsWhistledUnlessTheAdvantageIsTaken)
{
    const auto momentumOf = [&](SFix value) { State(victim.GetTeam()).momentum = value; };
    // Moves only the clock and the referee; ball and players stay where they are. The state is
    // returned as a copy, which later ticks don't change.
    const auto play = [&](uint64_t ms) {
        State(*match).simTime += ms;
        match->referee.Tick();
        return match->referee.State();
    };
    match->ball.SetPosition({0, 0, 1599});
    State(match->TeamAt(1)).activePlayer = 17;
    momentumOf(1);
    Slide(IntVector3::AxisX);
    State(match->referee).foul.advantage = true;
    EXPECT_FALSE(play(1000).active);
    momentumOf(SFix::kDotNine);
    EXPECT_EQ(play(10).setPieceType, SetPieceType::FreeKick) << "the advantage came to nothing";
    EXPECT_EQ(offender.GetPlayerData().YellowCards, 1);

    match->SetBallInPlay();
    match->referee.EndSetPiece();
    momentumOf(1);
    Slide(IntVector3::AxisX);
    State(match->referee).foul.advantage = true;
    EXPECT_FALSE(play(3010).active);
    EXPECT_EQ(match->referee.FoulLevel(), 0) << "it was taken";
    EXPECT_EQ(match->referee.State().pendingCards.size(), 1) << "the card waits";

    // The slide happens 10 m before the goal line at 550000, inside the penalty area. The ball
    // then goes to the spot 11 m from the line: 550000 - 110000 = 440000.
    const int64_t goal = victim.GetTeam().AttackSide() * 450000;
    Slide(IntVector3::AxisX, {}, {goal, 0, 0});
    State(match->referee).foul.advantage = true;
    EXPECT_FALSE(play(800).active);
    match->referee.JudgeContact(offender, victim, 3, 2); // a foul in return
    EXPECT_EQ(play(10).setPieceType, SetPieceType::Penalty);
    EXPECT_EQ(match->referee.State().position, IntVector3(victim.GetTeam().AttackSide() * 440000, 0, 0));
}

} // namespace
