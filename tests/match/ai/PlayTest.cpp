/*
 * Runs whole matches tick by tick and checks what comes out of them: plausible statistics, a ball
 * that is won from an idle player, and a state that repeats exactly after a rollback. A tick is 10
 * ms, so 100 ticks are one second. Scenes are set up only once play is open, and the outfield
 * players are lined up before single ones are moved. The limits are loose where the course of play
 * may vary, but the rollback has to match to the last value.
 */
#include "data/MatchData.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

/// Matches that the computer plays from the kick-off on.
class PlayTest : public PosedMatch {};

TEST_F(PlayTest, BothSidesPlayFootball)
{
    match = MakeMatch([](MatchConstants& constants) { constants.isLockstep = true; }); // neither side is weaker
    // Four minutes of play.
    Run(24000);
    int shots = 0;
    for (const int32_t side : {0, 1}) {
        int passes = 0, received = 0, steals = 0;
        for (const MatchPlayer* player : match->TeamAt(side).Players()) {
            const PlayerMatchCounters& counters = player->GetPlayerData();
            passes += counters.Passs;
            received += counters.PassSuccess;
            steals += counters.Steals;
            shots += counters.Shots;
        }
        EXPECT_GT(passes, 15);
        // The match and its players count received passes separately, and both counts have to
        // agree.
        EXPECT_EQ(match->data.State().passSuccess[side], received);
        // The bounds are wide on purpose of scale: 16 passes with 9 received would do.
        EXPECT_GT(received, passes / 2);
        EXPECT_GT(steals, 2);
    }
    EXPECT_GT(shots, 2);
}

TEST_F(PlayTest, TacklesAPlayerWhoStandsStill)
{
    // Several seeds, so that the result doesn't hang on a single course of events.
    for (const uint32_t seed : {13, 14, 16}) {
        match = MakeMatch([&](MatchConstants& constants) { constants.seed = seed; });
        while (!match->IsOpenPlay())
            Run(1);
        // Lines up side 0 at x = -20 m and side 1 at 30 m, 5 m apart from y = -25 to 25 m. Players
        // 7 and 18 are part of this, so they must be placed afterwards.
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
            if (!Player(i).IsGoalkeeper()) PlacePlayer(i, {i < 11 ? -200000 : 300000, (i % 11 - 5) * 50000, 0});
        PlacePlayer(7, {0, 0, 0});
        PlaceBall({3500, 0, 0});
        // Player 18 belongs to side 1 and starts 1.5 m behind the player with the ball.
        PlacePlayer(18, {-15000, 0, 0});
        match->TeamAt(0).AddUserControl(0, UserSlotColor::Blue);
        match->TeamAt(0).UserSlots().front().SwitchTo(7);
        int ticks = 0;
        // When the ball changes sides, the first condition ends the loop before the count goes up.
        // On a timeout ticks is exactly 800, which fails the check below.
        while (match->BallOwner()->TeamIndex() == 0 && ++ticks < 800)
            Run(1);
        EXPECT_LT(ticks, 800) << seed;
    }
}

/// The nearest opponent is controlled by an idle user, too.
TEST_F(PlayTest, TacklesAnIdleUser)
{
    match = MakeMatch([](MatchConstants& constants) { constants.isLockstep = true; });
    while (!match->IsOpenPlay())
        Run(1);
    match->AttachUserInputs();
    // Side 1 lines up nearer this time, at 15 m: its idle player won't go for the ball, so
    // somebody has to come from there within 15 s.
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        if (!Player(i).IsGoalkeeper()) PlacePlayer(i, {i < 11 ? -200000 : 150000, (i % 11 - 5) * 50000, 0});
    PlacePlayer(7, {0, 0, 0});
    PlaceBall({3500, 0, 0});
    PlacePlayer(18, {30000, 0, 0});
    match->TeamAt(0).UserSlots().front().SwitchTo(7);
    match->TeamAt(1).UserSlots().front().SwitchTo(18);
    int ticks = 0;
    while (match->BallOwner()->TeamIndex() == 0 && ++ticks < 1500)
        Run(1);
    EXPECT_LT(ticks, 1500);
}

TEST_F(PlayTest, RollsBackIdenticallyWhileAUserPlays)
{
    match->TeamAt(0).AddUserControl(0, UserSlotColor::Blue);
    // The user runs about, and holds and releases buttons. Each input step lasts three ticks.
    int switches = 0, rushes = 0;
    const auto play = [&](int ticks) {
        for (int i = 0; i < ticks; ++i) {
            InputState& input = match->inputs.devices[0];
            // All input follows from the match time alone, so a replay after the rollback gets the
            // same input again.
            const uint64_t step = match->SimTime() / 30;
            constexpr ButtonFunction kButtons[] = {
                e_ButtonFunction_ShortPass, e_ButtonFunction_Sprint,   e_ButtonFunction_Shot,   e_ButtonFunction_Switch,
                e_ButtonFunction_LongPass,  e_ButtonFunction_Pressure, e_ButtonFunction_Sliding};
            // Each button is held for 9 steps, 270 ms, and released for 4. At step 15, 15 / 13 = 1
            // selects Sprint, and 15 % 13 = 2 means held.
            const auto buttons = [&](uint64_t at) { return at % 13 < 9 ? 1u << kButtons[at / 13 % 7] : 0; };
            input.buttons = buttons(step);
            input.previousButtons = buttons(step - 1);
            // The stick turns every 20 steps, 600 ms.
            input.direction = IntVector3::AxisX.RotatedXYL(step / 20 * 9000 % FixMath::kPiTimes2L);
            Run(1);
            for (const int32_t side : {0, 1})
                rushes += match->TeamAt(side).Goalkeeper()->Controller().IsRushingOut();
        }
    };

    for (int i = 0; i < 90; ++i) {
        const PlayerIndex before = match->TeamAt(0).UserSlots().front().ControlledPlayerIndex();
        match->TakeSnap();
        play(100);
        const uint64_t first = match->CheckValue();
        // Goes back to the snapshot, so that the second run starts where the first did. The match
        // then continues from the second run.
        match->RestoreSnap(true);
        match->ResetSnap();
        play(100);
        ASSERT_EQ(match->CheckValue(), first) << "at " << match->SimTime();
        switches += match->TeamAt(0).UserSlots().front().ControlledPlayerIndex() != before;
    }
    // Without switches and rushes, equal check values would say nothing about these parts of the
    // state.
    EXPECT_GT(switches, 5);
    EXPECT_GT(rushes, 0);
}

} // namespace
