/*
 * Checks the name lookups for roles and attributes, and the constants that GameDefines works out
 * from a match definition. CalculateMatchTime, SetPitchSize and InitFatigueFactor write static
 * members, so their results stay set for tests that run later in the same process.
 */
#include "data/GameDefines.h"

#include "data/ConfigVariables.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(GameDefines, NamesRolesAndAttributes)
{
    for (int role = 1; role < static_cast<int>(PlayerRole::Count); ++role) {
        const auto name = GameDefines::GetRoleName(static_cast<PlayerRole>(role));
        EXPECT_EQ(GameDefines::GetRoleFromString(name), static_cast<PlayerRole>(role));
    }
    EXPECT_EQ(GameDefines::GetRoleFromString("XX"), PlayerRole::CM);
    EXPECT_EQ(GameDefines::GetRoleNameFromRole(PlayerRole(0)), "CF");
    EXPECT_EQ(GameDefines::GetRoleName(PlayerRole::Count), "undefined");

    // Unknown names give MentalVision or Pass. Capitals matter.
    EXPECT_EQ(GameDefines::GetStatFromString("Special_HighPassTargetBias"), PlayerStat::SpecialHighPassTargetBias);
    EXPECT_EQ(GameDefines::GetStatFromString("technical_shot"), PlayerStat::MentalVision);
    EXPECT_EQ(GameDefines::GetGreenStatFromString("AllMulti"), StatKind::AllMulti);
    EXPECT_EQ(GameDefines::GetGreenStatFromString("PropSize"), StatKind::Pass);

    // The list leaves out attributes 33 and 49.
    const int positions[][2] = {{32, 32}, {33, 34}, {47, 48}, {48, 50}};
    // Position 33 gives 34 because attribute 33 is skipped. At position 48 both gaps count, which
    // makes 50.
    for (const auto [position, stat] : positions)
        EXPECT_EQ(static_cast<int>(GameDefines::GetPlayerStat(position)), stat);
}

TEST(GameDefines, FollowsTheMatchDefinition)
{
    // The two halves share 225 s, 112.5 s each, and extra time splits the other 75 s. 90 minutes
    // in 225 s make a speed of 24, so minute 60 is reached after 3600 / 24 = 150 s.
    GameDefines::CalculateMatchTime({.total = 300, .normal = 225, .delayingTrigger = {15, 30}, .endMinute = 60});
    EXPECT_EQ(GameDefines::kFirstHalfTime, 112500u);
    EXPECT_EQ(GameDefines::kSecondHalfTime, 225000u);
    EXPECT_EQ(GameDefines::kFirstExtraTime, 262500u);
    EXPECT_EQ(GameDefines::kSecondExtraTime, 300000u);
    EXPECT_EQ(GameDefines::kMatchTimeSpeed, 24);
    EXPECT_EQ(GameDefines::kForceEndTime, 150000u);
    EXPECT_EQ(GameDefines::DelayingTriggerms[1], 30000);
    // 196500 is 300 * 0.01 as a raw SFix value.
    EXPECT_EQ(GameDefines::FatigueTimeBias, SFix::Pow(SFix::FromRaw(196500 / 4), SFix::kDotSix) * 4);
    // A length of zero must not end in a division by zero, and it replaces the 150000 from above.
    GameDefines::CalculateMatchTime({.total = 0, .normal = 0, .endMinute = 60});
    EXPECT_EQ(GameDefines::kForceEndTime, 0u);

    // One metre is 10000 units. Half of 105 m is 525000, or 52.5 * 65536 = 3440640 as a raw SFix,
    // and the penalty mark lies 110000 before the goal line.
    GameDefines::SetPitchSize({.width = 1050000, .height = 680000});
    EXPECT_EQ(GameDefines::pitchHalfWL, 525000);
    EXPECT_EQ(GameDefines::pitchHalfHL, 340000);
    EXPECT_EQ(GameDefines::pitchHalfW.rawValue, 3440640);
    EXPECT_EQ(GameDefines::penaltyMarkPos, IntVector3(415000, 0, 0));
    EXPECT_EQ(GameDefines::goalHalfWidthL, 36600);

    GameDefines::InitFatigueFactor({});
    EXPECT_EQ(GameDefines::FatigueRecovery, 1);
    EXPECT_EQ(GameDefines::FatigueSprintBias, SFix::kHalf);
}
