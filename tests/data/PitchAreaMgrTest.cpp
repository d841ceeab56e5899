/*
 * Checks how points are looked up in the areas of a pitch and how sets of areas are turned round
 * for the team at the other end. The tests call InitQuarters first, which hands a small table to
 * the static PitchAreaMgr. The pitch size is set through GameDefines, also statically, so it is
 * shared by the tests; the one that stretches the areas puts it back to 110 x 70 m at its end.
 */
#include "data/PitchAreaMgr.h"
#include "data/ConfigMgr.h"

#include "data/ConfigTable.h"
#include "data/GameDefines.h"

#include <gtest/gtest.h>

#include <array>

using namespace drevan;

namespace {

/// Sets up four areas on a pitch of 110 x 70 m: each half is divided lengthwise.
void InitQuarters()
{
    // The table counts metres from a corner, while points count ten-thousandths of a metre from
    // the centre. StartX runs along the 70 m and StartY along the 110 m, both towards negative
    // coordinates: area 2 with StartX 35 has x from 0 up and y below 0.
    Config::Table table;
    auto& match = table.MatchDefine.emplace_back();
    match.ID = 1;
    match.FieldWidth = 110;
    match.FieldHeight = 70;
    const std::array<int32_t, 2> corners[] = {{0, 0}, {35, 0}, {0, 55}, {35, 55}};
    for (const auto [x, y] : corners) {
        auto& area = table.PlayfieldArea.emplace_back();
        area.ID = static_cast<int32_t>(table.PlayfieldArea.size());
        area.StartX = x;
        area.StartY = y;
        area.Width = 35;
        area.Height = 55;
    }
    table.PlayfieldAreaDefine.resize(3);
    table.PlayfieldAreaDefine[0].ID = 12;
    table.PlayfieldAreaDefine[0].Area = {1, 3, 64, 0}; // a set can't contain 64 or 0
    table.PlayfieldAreaDefine[1].ID = 100;
    table.PlayfieldAreaDefine[1].Area = {1};
    table.PlayfieldAreaDefine[1].RoleID = {7, 10};
    table.PlayfieldAreaDefine[2].ID = 101;
    table.PlayfieldAreaDefine[2].Area = {1, 2};
    table.PlayfieldAreaDefine[2].RoleID = {7, 9};
    // A failed ASSERT_EQ leaves just this helper; the calling test would still go on.
    ASSERT_EQ(table.BuildIndex(), "");
    PitchAreaMgr::Init(table);
}

} // namespace

TEST(PitchAreaMgr, FindsTheAreaOfAPoint)
{
    InitQuarters();
    const struct {
        IntVector3 point;
        int32_t area;
    } cases[] = {
        {{10000, 10000, 0}, 1},     {{10000, 0, 0}, 1},          {{10000, -1, 0}, 2}, {{0, 10000, 0}, 1},
        {{-1, 10000, 0}, 3},        {{-10000, -10000, 5000}, 4}, // only lower bounds are inclusive
        {{9000000, 9000000, 0}, 1}, {{-550000, -350000, 0}, 4},  // off the pitch
    };
    for (const auto& [point, area] : cases)
        EXPECT_EQ(PitchAreaMgr::GetAreaId(point), area) << point.ToString();

    const int32_t wing[] = {3, 1};
    EXPECT_EQ(PitchAreaMgr::MergeAreas(wing), (PitchBounds{-550000, 0, 550000, 350000}));
}

TEST(PitchAreaMgr, StretchesTheAreasToThePitch)
{
    InitQuarters();
    GameDefines::SetPitchSize({.width = 1050000, .height = 680000});
    EXPECT_EQ(PitchAreaMgr::GetAreaId({524990, 339990, 0}), 1);
    GameDefines::SetPitchSize({.width = 1200000, .height = 900000});
    EXPECT_EQ(PitchAreaMgr::GetAreaId({599000, -449000, 0}), 2);
    GameDefines::SetPitchSize({.width = 1100000, .height = 700000});
    EXPECT_EQ(PitchAreaMgr::GetAreaId({549990, 349990, 0}), 1);
}

TEST(PitchAreaMgr, MirrorsSetsForBothSides)
{
    InitQuarters();
    // End 1 turns the pitch by half a turn, so 1 swaps with 4 and 2 with 3. Area 2 then counts as
    // 3, which is in set 12, while area 3 counts as 2, which isn't. Area 0 and the undefined set 5
    // give false.
    const struct {
        int32_t area, end, set;
        bool inSet;
    } cases[] = {
        {1, -1, PitchAreaMgr::kAttackedHalf, true},
        {1, 1, PitchAreaMgr::kAttackedHalf, false},
        {1, 1, PitchAreaMgr::kOwnHalf, true},
        {3, -1, 12, true},
        {3, 1, 12, false},
        {2, 1, 12, true},
        {0, -1, 12, false},
        {1, -1, 5, false},
    };
    for (const auto& [area, end, set, inSet] : cases)
        EXPECT_EQ(PitchAreaMgr::IsAreaInSet(area, end, set), inSet) << area << ' ' << end << ' ' << set;

    // The role, the area, and the end from which the areas are counted
    EXPECT_EQ(PitchAreaMgr::FindRoleAreaSet(7, 1, -1), 100);
    // Seen from end 1, area 4 is area 1, which set 101 lists for role 9. From end -1 it stays 4,
    // which is in no set, hence the 0 below.
    EXPECT_EQ(PitchAreaMgr::FindRoleAreaSet(9, 4, 1), 101);
    EXPECT_EQ(PitchAreaMgr::FindRoleAreaSet(9, 4, -1), 0);

    GameDefines::SetPitchSize({});
    // 0 is the left lane, 1 the centre, 2 the right lane.
    EXPECT_EQ(PitchAreaMgr::GetLane(0, -1), 1);
    EXPECT_EQ(PitchAreaMgr::GetLane(17, 1), 0);
    EXPECT_EQ(PitchAreaMgr::GetLane(17, -1), 2);
}
