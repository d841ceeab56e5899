/*
 * Puts a match into a chosen situation by placing the ball, naming the last toucher and setting
 * the clock, then checks which restart, phase or message follows. The fixture begins in open play.
 * Some tests tick the referee alone, which leaves ball and players in place, while others run the
 * whole match. Lengths are in tenths of a millimetre and times in milliseconds, with 10 ms to a
 * tick. Messages are read from the match's outbox, which is emptied beforehand where older ones
 * would disturb the result.
 */
#include "data/MatchData.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

/// A match in open play, in which tests decide who has touched the ball.
class RefereeTest : public PosedMatch {
protected:
    RefereeTest()
    {
        Run(301); // until the kick-off can be taken
        OpenPlay();
    }
    void OpenPlay()
    {
        if (match->IsSetPieceRunning()) match->referee.EndSetPiece();
        State(match->referee).throwInGraceMs = 0;
    }
    // The side follows from the index: 3 / 11 is 0 and 14 / 11 is 1. The toucher is stored before
    // the touch is registered, so that he is already known when the touch is judged.
    void TouchBy(PlayerIndex player, TouchIntent intent = TouchIntent::IntentionalKicked)
    {
        const int32_t side = player / 11;
        State(match->TeamAt(side)).lastToucher = player;
        match->RegisterTouch(side, intent);
    }
};

TEST_F(RefereeTest, PlayStopsWhereTheBallLeavesThePitch)
{
    // The ball is out once its centre is more than 12 cm behind the goal line or 6 cm behind the touchline. 1599 is the
    // height of a ball on the ground.
    struct Case {
        IntVector3 ball;
        PlayerIndex toucher;
        SetPieceType kind;
        int32_t side;
        IntVector3 spot;
    };
    // Side 0 attacks towards +x. A ball that its player 3 puts over that line is a goal kick for
    // side 1, while player 14 gives away a corner there. 551200 and 551201, like 350600 and
    // 350601, lie on the two sides of a limit. In the last case the throw-in moves back from
    // 549000 to 544000, 60 cm from the goal line.
    const Case cases[] = {
        {{551200, 100000, 1599}, 3, SetPieceType::None, 0, {}},
        {{551201, 100000, 1599}, 3, SetPieceType::GoalKick, 1, {506000, 0, 0}},
        {{551201, 100000, 1599}, 14, SetPieceType::Corner, 0, {550000, 350000, 0}},
        {{-551201, -100000, 1599}, 3, SetPieceType::Corner, 1, {-550000, -350000, 0}},
        {{100000, 350600, 1599}, 3, SetPieceType::None, 0, {}},
        {{100000, 350601, 1599}, 3, SetPieceType::ThrowIn, 1, {100000, 350000, 0}},
        {{549000, -350601, 1599}, 14, SetPieceType::ThrowIn, 0, {544000, -350000, 0}},
    };
    for (const Case& expected : cases) {
        OpenPlay();
        TouchBy(expected.toucher);
        match->ball.SetPosition(expected.ball);
        match->referee.Tick();
        const RefereeState& state = match->referee.State();
        ASSERT_EQ(match->IsBallInPlay(), expected.kind == SetPieceType::None) << expected.ball.ToString();
        if (match->IsBallInPlay()) continue;
        EXPECT_EQ(state.setPieceType, expected.kind) << expected.ball.ToString();
        EXPECT_EQ(state.side, expected.side);
        EXPECT_EQ(state.position, expected.spot);
        EXPECT_EQ(state.placeTime, match->SimTime() + 1000);
        EXPECT_EQ(state.resumeTime, match->SimTime() + 2000);
        // The cases share one match, so play has to be resumed by hand before the next ball is
        // judged.
        match->SetBallInPlay();
        match->referee.EndSetPiece();
    }
    EXPECT_EQ(match->data.State().corners, (std::array{1, 1}));
}

TEST_F(RefereeTest, AGoalCountsOnceAndTheOtherSideKicksOff)
{
    TouchBy(9);
    match->SetAssistCandidate(&Player(9)); // as after the keeper has touched the shot
    match->ball.SetPosition({549000, 0, 5000});
    // A tick runs before the next position is set, so the last position needs the Run after the
    // loop. 551200 is still in play and 553400 is behind the line. The return to 549000 makes the
    // ball cross a second time, which mustn't add a goal.
    for (int64_t x : {551200, 553400, 555600, 549000, 551200, 553400}) { // the ball goes in twice
        Run(1);
        match->ball.SetPosition({x, 0, 5000});
    }
    Run(1);
    EXPECT_EQ(match->GoalCount(0), 1);
    EXPECT_EQ(match->data.State().assists[0], 0) << "nobody assists himself";
    EXPECT_EQ(match->referee.State().setPieceType, SetPieceType::KickOff);
    EXPECT_EQ(match->referee.State().side, 1);

    // The half ends with the goal's replay. The beaten keeper still recovers some stamina.
    State(*match).shownClock = GameDefines::kFirstHalfTime + 10;
    State(*match).isPaused = true;
    match->EndReplay();
    Run(1); // while the mask after the replay covers the screen
    EXPECT_NE(match->referee.State().taker, kNobody);
    EXPECT_EQ(match->Period(), MatchPhase::SecondHalf);
    EXPECT_GT(State(Player(11)).staminaRecoveryAmount, 0);
}

/// If a keeper holds the ball too long, he is made to pass it, unless he is about to kick it anyway.
TEST_F(RefereeTest, WaitsForAKeeperWhoIsAboutToKick)
{
    match->SetForcedBallOwner(&Player(0));
    State(*match).ballOwner = 0;
    for (const bool kicks : {true, false}) {
        // Carries the state of the wait from call to call and starts anew in both rounds. The
        // waits add up to 0, 2970 and 3000 ms; the short pass is forced at 3000, and only if the
        // keeper isn't attacking.
        uint64_t since = 0;
        State(Player(0).Controller()).action.mode = kicks ? ButtonAction::Mode::Attacking : ButtonAction::Mode::None;
        for (const int wait : {0, 2970, 30}) {
            State(*match).simTime += wait;
            const ButtonFunction pressed = match->referee.ForcedRestartButton(0, false, since);
            EXPECT_EQ(pressed == e_ButtonFunction_ShortPass, wait == 30 && !kicks);
        }
    }
}

/// A lead prevents extra time. But once extra time has started, the mask covers restarts even if a team leads.
TEST_F(RefereeTest, CoversRestartsInExtraTime)
{
    match->SetPeriod(MatchPhase::FirstExtraTime);
    match->data.AddGoalCount(0);
    TouchBy(3);
    match->ball.SetPosition({0, 351000, 1599});
    match->outbox.Cut(0);
    Run(70);
    int masks = 0;
    match->outbox.Take(match->outbox.Mark(),
                       [&](const OutboxEntry& entry) { masks += std::holds_alternative<RestartMask>(entry); });
    EXPECT_EQ(masks, 1);
}

TEST_F(RefereeTest, JudgesOffsideWhenTheBallIsPlayed)
{
    // All opponents but player 11 stand at x = 200000, so the offside line is there. Up to 5000,
    // or 50 cm, beyond it is tolerated; 5001 is not, except after a throw-in. The case that is
    // whistled has to come last, because the checks after the loop read the restart it causes.
    for (const auto& [restart, beyond] :
         {std::pair(SetPieceType::Corner, 5000), {SetPieceType::ThrowIn, 5001}, {SetPieceType::Corner, 5001}})
    {
        OpenPlay();
        State(*match).setPieceType = restart; // the restart ends in the tick in which the ball is played
        for (PlayerIndex i = 11; i < kMaxPlayers; ++i)
            PlacePlayer(i, {i == 11 ? 540000 : 200000, i * 10000, 0});
        PlacePlayer(9, {100000, 0, 0});
        PlacePlayer(10, {200000 + beyond, 0, 0});
        match->ball.SetPosition({100000, 0, 1599});
        // The positions are captured before player 9 plays the ball. Player 10 then moves to
        // 300000, yet the free kick is given at 205001, where he stood at the moment of the pass.
        match->CapturePerception();
        TouchBy(9);
        PlacePlayer(10, {300000, 0, 0});
        TouchBy(10);
        EXPECT_EQ(match->IsBallInPlay(), beyond == 5000 || restart == SetPieceType::ThrowIn);
    }
    EXPECT_EQ(match->referee.State().setPieceType, SetPieceType::FreeKick);
    EXPECT_EQ(match->referee.State().side, 1);
    EXPECT_EQ(match->referee.State().position, IntVector3(205001, 0, 0));
    EXPECT_EQ(match->data.State().freekicks, (std::array{0, 1}));
}

TEST_F(RefereeTest, AssistantsKeepAwayFromThrowIns)
{
    const auto lineOf = [&](int32_t official) {
        ActionCandidateList actions;
        match->Officials()[official].Controller().Think(actions);
        return actions[0].targetPosition.x;
    };
    const int64_t line = lineOf(1), otherLine = lineOf(2);
    RefereeState& restart = State(match->referee);
    restart.active = true;
    restart.setPieceType = SetPieceType::ThrowIn;
    // The assistant keeps 30000, or 3 m, away from the thrower and stays on his side of him. With
    // the thrower at line - 10000 he goes to line + 20000, with the thrower at line + 10000 to
    // line - 20000. At exactly 3 m he needn't move.
    for (const auto& [thrower, expected] :
         {std::pair(line - 10000, line + 20000), {line + 10000, line - 20000}, {line + 30000, line}})
    {
        restart.position = {thrower, -GameDefines::pitchHalfHL, 0};
        EXPECT_EQ(lineOf(1), expected);
        EXPECT_EQ(lineOf(2), otherLine);
    }
}

TEST_F(RefereeTest, EndsThePhasesAndTheMatch)
{
    const RefereeState& restart = match->referee.State();
    match->ball.SetPosition({0, 0, 1599});
    for (const PlayerIndex offender : {4, 15}) {
        FoulRecord card;
        card.offender = offender;
        card.level = FoulRecord::Yellow;
        State(match->referee).pendingCards.push_back(card);
    }
    State(*match).shownClock = GameDefines::kFirstHalfTime + 10;
    // Half of the maximum is missing, and the break gives back half of that: 1/2 + 1/4 = 3/4.
    Player(9).GetPlayerData().FatigueFactorInv = Player(9).MaxStamina() / 2;
    match->referee.Tick();
    EXPECT_EQ(match->Period(), MatchPhase::SecondHalf);
    EXPECT_EQ(Player(9).Stamina(), Player(9).MaxStamina() * 3 / 4) << "half-time restores half of the loss";
    EXPECT_EQ(restart.side, 1);
    EXPECT_EQ(restart.placeTime, match->SimTime() + 3500);
    EXPECT_EQ(restart.resumeTime, match->SimTime() + 6700);

    Run(700);
    OpenPlay();
    match->ball.SetPosition({0, 0, 1599});
    State(*match).shownClock = GameDefines::kSecondHalfTime + 10;
    match->referee.Tick();
    // Empties the outbox, so that the end of the match is looked for only among the messages of
    // the next 151 ticks.
    match->outbox.Take(match->outbox.Mark(), [](const auto&) {});
    Run(151);
    bool hasEnded = false;
    match->outbox.Take(match->outbox.Mark(),
                       [&](const OutboxEntry& entry) { hasEnded |= std::holds_alternative<MatchEnded>(entry); });
    EXPECT_TRUE(hasEnded);
    Run(1000);
    EXPECT_FALSE(match->IsBallInPlay());
}

TEST_F(RefereeTest, PlaysExtraTimeOnlyAfterADraw)
{
    for (const int32_t goals : {0, 1}) {
        // Both rounds replace the fixture's match, so the new one has to be brought to open play
        // again. Ten seconds after the second half has run out, the ball is in play at 0:0, but
        // not at 1:0.
        match = MakeMatch([](MatchConstants&) {}, 3); // a cup match
        Run(301);
        OpenPlay();
        match->data.SetGoalCount(0, goals);
        match->SetPeriod(MatchPhase::SecondHalf);
        State(*match).shownClock = GameDefines::kSecondHalfTime + 10;
        Run(1000);
        EXPECT_EQ(match->IsBallInPlay(), goals == 0);
    }
}

TEST_F(RefereeTest, WaitsForTheEndOfAnAttackButNotForEver)
{
    const auto tick = [&](int count) {
        for (int i = 0; i < count; ++i) {
            State(*match).simTime += 10;
            match->referee.Tick();
        }
    };
    for (const SetPieceType lastRestart : {SetPieceType::Corner, SetPieceType::Penalty}) {
        match->ball.SetPosition({400000, 0, 1599});
        match->referee.Tick();
        State(match->referee).setPieceType = lastRestart;
        State(*match).shownClock = GameDefines::kFirstHalfTime + 10;
        match->ClearBallInPlay();
        // These 15 seconds mustn't count. The referee waits for 20 seconds of play, so the attack
        // survives tick(2000) and ends in the tick after it. A penalty taken at that very moment
        // still delays the whistle.
        tick(1500); // a long stoppage
        match->SetBallInPlay();
        tick(2000);
        EXPECT_TRUE(match->IsBallInPlay());
        State(*match).lastRestartTime = match->SimTime();
        tick(1);
        EXPECT_EQ(match->IsBallInPlay(), lastRestart == SetPieceType::Penalty) << "the penalty has just been taken";
        match->SetPeriod(MatchPhase::FirstHalf);
        match->SetBallInPlay();
        OpenPlay();
    }
}

/// In tutorials and training sessions, the referee leaves all restarts after the kick-off to the recorder.
TEST_F(RefereeTest, CallsTheRecorder)
{
    using For = RecorderCalled::For;
    for (const bool isTraining : {false, true}) {
        const auto recorded = MakeMatch([&](MatchConstants& constants) {
            constants.isRecorded = true;
            constants.isTraining = isTraining;
        });
        // While the recorder leads, the referee calls him and leaves the ball where it is, 1 m
        // beyond the touchline. Once the lead ends, play goes on without him: after one tick in
        // training, within 60 ticks otherwise.
        recorded->inputs.recorderLeads = recorded->inputs.recordsNextSetPiece = true;
        Run(*recorded, 310);
        State(*recorded).shownClock = 20000;
        State(*recorded).isBallInPlay = true;
        State(*recorded).isSetPieceRunning = false;
        recorded->ball.SetPosition({0, 360000, 1599});
        Run(*recorded, 150);
        std::vector<For> calls;
        recorded->outbox.Take(recorded->outbox.Mark(), [&](const OutboxEntry& entry) {
            if (const auto* call = std::get_if<RecorderCalled>(&entry)) calls.push_back(call->what);
        });
        const auto expected =
            isTraining ? std::vector{For::Training, For::Training} : std::vector{For::Recording, For::SetPiece};
        EXPECT_EQ(calls, expected);
        EXPECT_EQ(recorded->ball.CurrentPos().y, 360000);

        recorded->inputs.recorderLeads = false; // the recording ends while it's the recorder's turn
        Run(*recorded, isTraining ? 1 : 60);
        EXPECT_LT(recorded->ball.CurrentPos().y, 360000);
        EXPECT_TRUE(recorded->IsBallInPlay());
    }
}

/// If the taker of a free kick runs into the ball, the kick counts as taken. Otherwise the ball could roll off the
/// pitch, where nobody can play it, and the match would hang.
TEST_F(RefereeTest, CountsAnAccidentalTouchAsTheKick)
{
    const IntVector3 place{100000, 349000, 1599};
    match->referee.StartRecordedSituation(
        {.ball = place, .time = 50000, .owner = 2010, .restart = SetPieceType::FreeKick});
    Run(1);
    EXPECT_TRUE(match->IsSetPieceRunning());
    // The ball lies 10 cm inside the touchline and rolls towards it at 3 m/s, or 300 a tick. It
    // would be out after about six ticks, so the touch has to count at once.
    PlaceBall(place, {0, 30000, 0});
    Run(1);
    EXPECT_TRUE(match->IsOpenPlay());
}

TEST_F(RefereeTest, StartsARecordedSituationIdentically)
{
    const auto play = [this](SetPieceType restart) {
        // The new match is created from the current one, so the second call starts from whatever
        // the first has left behind. The time 50005 is rounded down to a whole tick, 50000.
        match = match->CreateForRecording(5, SFix::kHalf);
        match->referee.StartRecordedSituation(
            {.ball = {100000, 50000, 1599}, .time = 50005, .owner = 2010, .restart = restart});
        EXPECT_EQ(match->SimTime(), 50000);
        EXPECT_EQ(match->Period(), MatchPhase::FirstHalf);
        EXPECT_EQ(match->BallOwner()->GetPlayerData().DatabaseID, 2010);
        EXPECT_EQ(match->TeamAt(1).GetTeamAi().SetPieceTaker()->TeamIndex(), 1);
        match->outbox.Take(match->outbox.Mark(), [&](const OutboxEntry& entry) {
            const auto* aim = std::get_if<FirstAim>(&entry);
            EXPECT_TRUE(!aim || aim->direction.x * match->TeamAt(1).AttackSide() > 0);
        });
        std::vector<IntVector3> places;
        for (int i = 0; i < 50; ++i) {
            Run(10);
            places.push_back(match->ball.CurrentPos());
            for (PlayerIndex player = 0; player < kMaxPlayers; ++player)
                places.push_back(Player(player).Position());
        }
        return places;
    };
    for (const SetPieceType restart : {SetPieceType::None, SetPieceType::FreeKick}) {
        const std::vector<IntVector3> expected = play(restart);
        // A round adds 23 places, the ball and then 22 players, so size - 23 is the ball in the
        // last round. It must have moved, or two motionless matches would pass as identical.
        EXPECT_NE(expected.front(), expected[expected.size() - 23]);
        // A goal, a red card, an expired clock and 700 ticks disturb the old match. None of this
        // may alter the second run, although the score itself is carried over.
        match->data.AddGoalCount(0);
        Player(3).GiveRedCard(match->SimTime());
        State(*match).shownClock = GameDefines::kFirstHalfTime + 10;
        Run(700);
        EXPECT_EQ(play(restart), expected);
        EXPECT_GT(match->GoalCount(0), 0);
    }
}

} // namespace
