/*
 * Feeds passes and shots to a team's routines and checks which combination they recognize, how
 * strong it is and whether the team counts as attacking. Passes are recorded first and collect in
 * a history. Finish then adds the shot, lets the routines tick and reads the result from the
 * outbox. The last test needs no passes: it sets the momentum and the time of the last touch and
 * looks at the state after some ticks.
 */
#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

class RoutineTest : public AbilityTest {
protected:
    /// Lets a player shoot from this area of the pitch. Returns the routine that the shot completes, if any.
    RoutineShown Finish(MatchPlayer& player, int32_t area)
    {
        State(player).pitchArea = area;
        TeamTacticRoutines& routines = player.GetTeam().Routines();
        routines.RecordBallAction(player, PlayerAction::Shot, nullptr);
        for (int i = 0; i < 3; ++i)
            routines.Tick();
        // Keeps its defaults if no routine is completed, which callers see as a power of 0.
        RoutineShown shown;
        // Takes everything up to now, so a later call can't find this routine again.
        match->outbox.Take(match->outbox.Mark(), [&](const OutboxEntry& entry) {
            if (const auto* routine = std::get_if<RoutineShown>(&entry)) shown = *routine;
        });
        return shown;
    }
};

TEST_F(RoutineTest, TriggersAStrategy)
{
    MatchTeam& team = match->TeamAt(0);
    TeamTacticRoutines& routines = team.Routines();
    State(team).momentum = 1.3_fix;
    // Four passes leave three entries, because the first one by player 6 is dropped.
    for (const PlayerIndex passer : {6, 7, 6, 8}) {
        PlacePlayer(passer, {100000, 0, 0});
        routines.RecordPass(Player(passer), PlayerAction::ShortPass, &Player(kStriker));
    }
    // A reference, so the check after the shot sees the history as it is then.
    const auto& history = routines.State().history;
    ASSERT_EQ(history.size(), 3);
    EXPECT_TRUE(history[0].player == 7 && history[1].player == 6 && history[2].player == 8);

    const RoutineShown shown = Finish(Player(kStriker), 3);
    EXPECT_EQ(routines.GetRoutineCooldownEnd(1), 60000) << "another group has taken its place";
    EXPECT_TRUE(history.empty());
    EXPECT_EQ(shown.routine, 102); // two passes and a shot in the penalty area
    ASSERT_EQ(shown.stepCount, 3);
    EXPECT_EQ(shown.steps[2].player, kStriker);
    EXPECT_GT(shown.power, 100);
    match->events.Dispatch({.trigger = SkillTrigger::TouchBall, .player = kStriker});
    EXPECT_EQ(match->ball.State().modelSourcePlayer, kStriker); // the striker's ball will weaken an opponent
}

TEST_F(RoutineTest, DependsOnItsPlayers)
{
    MatchTeam& team = match->TeamAt(1); // this side counts the areas from the other end
    State(team).momentum = 1.3_fix;
    const auto setStat = [this](PlayerIndex player, PlayerStat stat, SFix value) {
        PlayerData& data = Player(player).GetPlayerData();
        data.SetStat(stat, value - data.GetStat(stat, true), false);
    };
    // Only the better passer counts, so the 0.5 of player 14 has no effect on the power. The other
    // two values lie between whole hundredths to show that 92.5 becomes 92 and 91.5 becomes 91.
    setStat(14, PlayerStat::TechShortPass, 0.5_fix);
    setStat(15, PlayerStat::TechShortPass, 0.925_fix);
    setStat(kOpponent, PlayerStat::TechShot, 0.915_fix);
    const auto powerFrom = [&](int32_t area) {
        // Clears what the previous attempt left behind, so that the same routine can be completed
        // again.
        team.Routines().ResetForRecording();
        for (const PlayerIndex passer : {14, 15})
            team.Routines().RecordPass(Player(passer), PlayerAction::ShortPass, &Player(kOpponent));
        return Finish(Player(kOpponent), area).power.rawValue;
    };
    // Area 3 completes a routine for the other team in the test above, but not for this one.
    EXPECT_EQ(powerFrom(3), 0);
    // The better passer's TechShortPass and the shooter's TechShot, in whole hundredths
    EXPECT_EQ(powerFrom(50), SFix(92 + 91).rawValue);
    // Player 14 is the weaker passer, yet its ability still raises the power of the whole routine.
    Give(14, On(SkillTrigger::RoutineActivated, Action(48, "ActionValue='0' Value1='20'")));
    // The factor 1.2 is 78643 as a raw value, since 1.2 times 65536 is 78643.2. The power was 92 +
    // 91 = 183, and 183 times 78643 is 14391669.
    EXPECT_EQ(powerFrom(50), 14391669) << "with a fifth more";
}

TEST_F(RoutineTest, DetectsWhetherTheTeamAttacks)
{
    MatchTeam& team = match->TeamAt(0);
    State(*match).simTime = 10000;
    State(team).lastToucher = kStriker;
    const auto attacksWith = [&](bool before, int64_t momentum) {
        State(team.Routines()).isAttacking = before;
        State(team).momentum = SFix::FromRaw(momentum);
        for (int i = 0; i < 3; ++i)
            team.Routines().Tick();
        return team.Routines().State().isAttacking;
    };
    const struct {
        int32_t sinceTouchMs;
        int64_t starts, ends; // the momentum at which an attack starts or ends, as a raw value: 65536 is 1
    } cases[] = {{0, 81920, 49152}, {600, 73728, 57344}, {1200, 65536, 65536}};
    // Right after a touch the limits are 1.25 and 0.75, after 600 they are 1.125 and 0.875, and at
    // 1200 both are 1. Between the two limits the team keeps the state it had, so small changes in
    // momentum don't switch it.
    for (const auto& [sinceTouchMs, starts, ends] : cases) {
        State(Player(kStriker)).lastControlTime = 10000 - sinceTouchMs;
        // Reaching a limit is enough: an attack starts at the upper one and ends at the lower one,
        // while one raw unit short of it nothing changes.
        EXPECT_FALSE(attacksWith(false, starts - 1)) << sinceTouchMs;
        EXPECT_TRUE(attacksWith(false, starts)) << sinceTouchMs;
        EXPECT_TRUE(attacksWith(true, ends + 1)) << sinceTouchMs;
        EXPECT_FALSE(attacksWith(true, ends)) << sinceTouchMs;
    }
}

} // namespace
