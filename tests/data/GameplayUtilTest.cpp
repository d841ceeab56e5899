/*
 * Checks the helpers that turn directions into one of 16 steps, build the goal and pitch lines,
 * test a forward cone, roll against an attribute and rate a player. Positions use 10000 units per
 * metre. The goal and rating tests first set up the static values in GameDefines, and the roll
 * test seeds the shared random generator, as the results depend on that state.
 */
#include "data/GameplayUtil.h"
#include "data/ConfigMgr.h"

#include "data/ConfigTable.h"
#include "data/GameDefines.h"
#include "data/PlayerMatchCounters.h"
#include "math/FixMath.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(GameplayUtil, QuantizesDirections)
{
    // A step is 22.5 degrees wide, 11.25 to each side. (10000, -1) is just below zero and has to
    // wrap to 0, not 16, while (10000, -2000) lies at -11.3 degrees and so belongs to 15.
    const struct {
        IntVector3 direction;
        int32_t index;
    } cases[] = {
        {{10000, 0, 0}, 0},   {{10000, 10000, 0}, 2}, {{0, 10000, 0}, 4},      {{-10000, 0, 0}, 8},
        {{0, -10000, 0}, 12}, {{10000, -1, 0}, 0},    {{10000, -2000, 0}, 15}, {{0, 0, 0}, 0},
    };
    for (const auto& [direction, index] : cases)
        EXPECT_EQ(GameplayUtil::QuantizeDirectionIndex(direction), index) << direction.ToString();

    for (int32_t i = 0; i < 16; ++i)
        EXPECT_EQ(GameplayUtil::QuantizeDirectionIndex(GameplayUtil::QuantizedDirection(i)), i);
    EXPECT_EQ(GameplayUtil::QuantizedDirection(1), IntVector3(9243, 3816, 0));
    EXPECT_EQ(GameplayUtil::QuantizedDirection(15), IntVector3(9237, -3830, 0));
    EXPECT_EQ(GameplayUtil::QuantizedDirection(16), IntVector3(10000, 0, 0));

    // Snapping keeps the length: (30000, 1000) is 30016.7 long and becomes (30016, 0). Results are
    // cut to whole units, which is why a direction that already lies on step 2 comes back as 9999.
    const struct {
        IntVector3 direction;
        SFix bias;
        IntVector3 snapped;
    } snaps[] = {
        {{30000, 1000, 0}, 1, {30016, 0, 0}},
        {{-5000, -100, 0}, 1, {-5000, 0, 0}},
        {{0, 0, 0}, 1, {0, 0, 0}},
        {{10000, 10000, 0}, 0, {9999, 9999, 0}},
    };
    // The binding is a copy because the call changes the direction in place.
    for (auto [direction, bias, snapped] : snaps) {
        GameplayUtil::SnapToQuantizedDirection(direction, bias);
        EXPECT_EQ(direction, snapped);
    }
}

TEST(GameplayUtil, FindsGoalsAndLinesOfTheCurrentPitch)
{
    // Two widths in a row show that the lines follow the pitch and are not kept from the first
    // call.
    for (const int64_t width : {1060000, 1100000}) {
        GameDefines::SetPitchSize({.width = width});
        EXPECT_EQ(GameplayUtil::GetGoalLineSegment(1).GetPoint(0), IntVector3(width / 2, 0, 0));
        EXPECT_EQ(GameplayUtil::GetPitchEdgeSegment(-1).GetPoint(1), IntVector3(-width / 2, 350000, 0));

        const auto flightsThrough = [&](int64_t y, int64_t z) {
            // Counts the triangles that a flight from the goal line to 2 m behind it meets.
            // Exactly 1 means that they neither overlap nor leave a gap there. 36700 is 100 units
            // outside the post at 36600.
            int count = 0;
            IntVector3 hit;
            const FixSegment flight({-width / 2, y, z}, {-width / 2 - 20000, y, z});
            for (const auto& triangle : GameplayUtil::GetGoalTriangles(-1, 73200, 24400))
                count += triangle.IntersectSegment(flight, hit);
            return count;
        };
        EXPECT_EQ(flightsThrough(-30000, 20000), 1);
        EXPECT_EQ(flightsThrough(30000, 1000), 1);
        EXPECT_EQ(flightsThrough(36700, 1000), 0);
        EXPECT_EQ(flightsThrough(0, 24500), 0);
    }
}

TEST(GameplayUtil, DetectsPlayersOutsideTheForwardCone)
{
    const SVector3 from{1, 2, 0};
    // Forward is +x for end -1 and -x for end 1. An offset of (1.5, 0.7), 25 degrees, is inside,
    // and (1.5, 0.9), 31 degrees, is outside.
    const struct {
        int32_t end;
        SVector3 to;
        bool outside;
    } cases[] = {{-1, {1, 2, 0}, true},
                 {-1, {SFix::FromRatio(5, 2), SFix::FromRatio(27, 10), 0}, false},
                 {-1, {SFix::FromRatio(5, 2), SFix::FromRatio(29, 10), 0}, true},
                 {1, {SFix::FromRatio(5, 2), 2, 0}, true},
                 {1, {-1, 1, 0}, false}};
    for (const auto& [end, to, outside] : cases)
        EXPECT_EQ(GameplayUtil::IsOutsideForwardCone(end, from, to), outside) << end << " " << to.ToString();
}

TEST(GameplayUtil, LetsOnlyTiredComputerPlayersFail)
{
    EXPECT_EQ(GameplayUtil::AttributeChance(-3), SFix::kDotTwo);
    EXPECT_EQ(GameplayUtil::AttributeChance(5).rawValue, 78643); // 1.2, the highest

    FixMath::SetRandomSeed(7);
    EXPECT_TRUE(GameplayUtil::PassesAttributeRoll(true, 0));
    EXPECT_EQ(FixMath::SharedRandom().GetState(), 7u) << "a certain result needs no random number";
    // 0.3 gives a chance of 0.5, and 60 is almost four standard deviations of 1000 such rolls.
    // 52429 is 0.8 rounded up, so with 0.2 added it reaches a full 1 and cannot fail.
    int passed[2] = {};
    for (int i = 0; i < 1000; ++i) {
        passed[0] += GameplayUtil::PassesAttributeRoll(false, SFix::kDotThree);
        passed[1] += GameplayUtil::PassesAttributeRoll(false, SFix::FromRaw(52429)); // 0.8
    }
    EXPECT_NEAR(passed[0], 500, 60);
    EXPECT_EQ(passed[1], 1000);
}

TEST(GameplayUtil, RatesPlayers)
{
    GameDefines::CalculateMatchTime({.total = 600, .normal = 600});
    Config::Table table;
    const auto add = [&](int32_t id, float win, float min, float max) {
        auto& row = table.MatchStatistics.emplace_back();
        row.ID = id;
        row.Win = win;
        row.Min = min;
        row.Max = max;
        row.Lose = 4;
        row.Draw = 5;
    };
    // Row 1 limits the whole rating, and row 2 has the points for the result. The others are for goals, fouls, passes,
    // and the clean sheets of goalkeepers and defenders.
    add(1, 0, 3, 10);
    add(2, 6, 0, 0);
    add(3, 1, 0, 3);
    add(7, -1, -2, 0);
    add(8, 1, -1, 1.5f);
    add(12, 0.25f, 0, 0);
    add(13, 0.5f, 0, 0);
    ASSERT_EQ(table.BuildIndex(), "");

    // Nine goals would add 4.5, but row 3 stops at 3, so a win gives 6 + 3 = 9. Ten failed passes
    // and nine fouls turn a draw into 5 - 1 - 2 = 2, which row 1 raises to 3.
    const struct {
        PlayerMatchCounters counters;
        int32_t result; // 0 won, 1 lost, 2 drawn
        PlayerRoleDefine role;
        float rating;
    } cases[] = {
        {{}, 0, PlayerRoleDefine::Mid, 6},
        {{}, 1, PlayerRoleDefine::GK, 4.25f},
        {{}, 2, PlayerRoleDefine::Back, 5.5f},
        {{.SaveFails = 1}, 2, PlayerRoleDefine::GK, 5},
        {{.GoalCount = 1}, 0, PlayerRoleDefine::Front, 6.5f}, // a goal counts half in a match of 600 s instead of 300 s
        {{.GoalCount = 9}, 0, PlayerRoleDefine::Front, 9},
        {{.GoalCount = 9, .Passs = 4, .PassSuccess = 4}, 0, PlayerRoleDefine::Front, 10},
        {{.Passs = 10, .Fouls = 9}, 2, PlayerRoleDefine::Mid, 3},
        {{.GoalCount = 9}, 0, PlayerRoleDefine::None, 3},
    };
    for (const auto& [counters, result, role, rating] : cases)
        EXPECT_EQ(GameplayUtil::CalculatePlayerRating(table, counters, result, role), rating);
}
