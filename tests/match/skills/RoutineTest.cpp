#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

TEST_F(AbilityTest, RoutinesEndInAStrategy)
{
    MatchTeam& team = match->TeamAt(0);
    TeamTacticRoutines& routines = team.Routines();
    State(team).momentum = 1.3_fix;
    for (const PlayerIndex passer : {6, 7, 6, 8}) {
        Pose(passer, {100000, 0, 0});
        routines.RecordPass(Player(passer), PlayerAction::ShortPass, &Player(kStriker));
    }
    const auto& history = routines.State().history;
    ASSERT_EQ(history.size(), 3);
    EXPECT_TRUE(history[0].player == 7 && history[1].player == 6 && history[2].player == 8);

    State(Player(kStriker)).PitchArea = 3;
    routines.RecordBallAction(Player(kStriker), PlayerAction::Shot, nullptr);
    for (int i = 0; i < 3; ++i)
        routines.Tick();
    EXPECT_EQ(routines.GetRoutineCooldownEnd(1), 60000) << "another group has taken its place";
    EXPECT_TRUE(history.empty());
    RoutineShown shown;
    match->outbox.Take(match->outbox.Mark(), [&](const OutboxEntry& entry) {
        if (const auto* routine = std::get_if<RoutineShown>(&entry)) shown = *routine;
    });
    EXPECT_EQ(shown.routine, 102);
    ASSERT_EQ(shown.steps.size(), 3);
    EXPECT_EQ(shown.steps[2].player, kStriker);
    EXPECT_EQ(shown.power, shown.steps[0].value + shown.steps[1].value + shown.steps[2].value);
    EXPECT_GT(shown.power, 100);
    match->events.Dispatch({.trigger = SkillTrigger::TouchBall, .player = kStriker});
    EXPECT_EQ(match->ball.State().ModelSourcePlayer, kStriker);
}

} // namespace
