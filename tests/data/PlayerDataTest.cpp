/*
 * Checks a player's data from its creation out of a script table to the end of a match. Attributes
 * come in two layers: the base values, set with true as the last argument, and the additions of
 * the current match, set with false. Bonuses from the formation or a supported club are added on
 * top when a value is read. Further tests cover fatigue, cards, playing time and the snapshots
 * that let a stretch of play be rolled back and repeated. MatchSetting and GameDefines hold state
 * outside the player that some of these results depend on.
 */
#include "data/PlayerData.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"

#include "data/FormationEntry.h"
#include "data/GameDefines.h"
#include "data/ScriptedTest.h"

using namespace drevan;

namespace {
using PlayerDataTest = ScriptedTest;
}

TEST_F(PlayerDataTest, ComesFromAScriptTable)
{
    engine::LogCapture log;
    const auto player = Make<PlayerData>(R"(
        local white, green, buffs = {}, {}, {}
        for i = 1, 75 do white[i] = SFix.FromInt(i) end
        for i = 1, 79 do green[i] = SFix.FromInt(1500) end
        local slot = TechSlotInfo.New()
        slot.TechInfo = TechInfo.New()
        slot.TechInfo.ID = 2001
        return PlayerData.New {
            whiteStats = white, greenStats = green, DatabaseID = 2.5, ClubID = 3.5, Headnum = 12, Level = 7,
            Height = SFix.FromInt(171), SkinColor = Colour.New(0.5, 0.25, 0), RoleList = {2, 3}, SubSkillID = {5},
            PlayerDSP = {4, 5}, Number = 10, TechSlotInfos = {slot}})");
    ASSERT_TRUE(player);
    EXPECT_EQ(player->DatabaseID, 2) << "halves are rounded to the even number";
    EXPECT_EQ(player->ClubID, 4);
    EXPECT_EQ(player->HeadMesh, "12");
    EXPECT_EQ(player->Number, "10");
    EXPECT_EQ(player->LastName, "");
    EXPECT_EQ(player->Height, SFix(171));
    EXPECT_EQ(player->Skincolor.green, 0.25f);
    EXPECT_EQ(player->RoleList, (std::vector{2, 3}));
    // The script gives two of the three entries; the rest is filled with 0.
    EXPECT_EQ(player->PlayerDSP, (std::array{4, 5, 0}));
    ASSERT_TRUE(player->TechSlotInfos[0] && player->TechSlotInfos[0]->TechInfo);
    EXPECT_EQ(player->TechSlotInfos[0]->TechInfo->ID, 2001);
    EXPECT_FALSE(player->TechSlotInfos[1]);

    EXPECT_EQ(player->GetStat(PlayerStat::None, true), SFix(0));
    // Entry i of whiteStats holds i, so 70 shows that Seal reads the last entry in use.
    EXPECT_EQ(player->GetStat(PlayerStat::Seal, true), SFix(70));
    EXPECT_TRUE(log.Contains("Player 2 has 75 entries in whiteStats, but only the first 70 are used"));
    // Every green entry is stored as 1500, but the reading depends on the kind: Capacity is
    // divided by 100 and gives 15, the rate PassMulti is divided by 10000 and gives 0.15.
    // GetMaxStamina returns the stored number.
    EXPECT_EQ(player->GetGreenStat(StatKind::Capacity, true), SFix(15));
    EXPECT_EQ(player->GetGreenStat(StatKind::PassMulti, true), SFix::FromRatio(15, 100));
    EXPECT_EQ(player->GetMaxStamina(), 1500);
}

TEST_F(PlayerDataTest, AddsMatchBonusesToAttributes)
{
    engine::LogCapture log;
    PlayerData player(1);
    player.SetStat(PlayerStat::TechShot, SFix::kHalf, true);
    player.SetStat(PlayerStat::TechShot, 10, false);
    player.SetGreenStat(StatKind::Shot, 6000, true);
    player.SetGreenStat(StatKind::CriRate, 1000, true);
    // Unlike the base value of 1000 above, an addition is given in the unit in which it is read:
    // 0.1 is added as it is.
    player.SetGreenStat(StatKind::CriRate, SFix::kDotOne, false);
    FormationEntry entry;
    entry.skillID = 1003;
    // PropertyList.csv and PropertyListCombat.csv explain the IDs. 999 doesn't exist.
    entry.addPropID = {6, 106, 999, 202, 246, 302};
    entry.addPropValue = {20, 1000, 5, 300, 2000, 1000};
    player.ActiveAddFormationValue(entry);
    EXPECT_EQ(player.SkillID, 1003);
    EXPECT_TRUE(log.Contains("PropertyListCombat 表不包含 id = 999"));

    // Property 6 adds 20 hundredths, and property 106 adds a tenth of the base value of 0.5. That
    // makes 0.2 + 0.05 = 0.25, so the base reads 0.75 and the total with the match addition 10.75.
    const SFix formation = SFix::FromRatio(20, 100) + SFix::kHalf * SFix::FromRatio(1000, 10000);
    EXPECT_EQ(player.GetStat(PlayerStat::TechShot, true), SFix::kHalf + formation);
    EXPECT_EQ(player.GetStat(PlayerStat::TechShot, false), SFix::kHalf + formation + 10);
    // 63 are a hundredth of 6000 and 300.
    EXPECT_EQ(player.GetGreenStat(StatKind::Shot, true), 63 + SFix::FromRatio(1000, 10000) * 60) << "a tenth of 60";
    // 0.1 from the base, 0.1 from the match and 0.2 from property 246 make 0.4.
    EXPECT_EQ(player.GetGreenStat(StatKind::CriRate, false),
              SFix(1000) / 10000 + SFix::kDotOne + SFix::FromRatio(2000, 10000));
    // An injury scales just the match addition: 10 becomes 8, while the base and the formation
    // bonus keep their 0.75.
    player.SetInjuryState(1);
    EXPECT_EQ(player.GetStat(PlayerStat::TechShot, false), SFix::kHalf + formation + 10 * SFix::kDotEight);

    // These are the nearest values outside the valid range of 0 to 70. The write and the read log
    // one line each, and the read yields 0.
    for (const int bad : {-1, 71}) {
        log.Clear();
        player.SetStat(static_cast<PlayerStat>(bad), 5, true);
        EXPECT_EQ(player.GetStat(static_cast<PlayerStat>(bad), true), SFix(0));
        EXPECT_EQ(log.Lines().size(), 2u);
    }
    log.Clear();
    // Five of the six properties now lack a value, yet a single line is logged.
    entry.addPropValue->resize(1);
    player.ActiveAddFormationValue(entry);
    EXPECT_EQ(log.Lines().size(), 1u) << "a property without a value";
}

TEST_F(PlayerDataTest, GainsFromASupportedClub)
{
    const struct {
        int32_t club, supported;
        int32_t percent;
        // The same club, two clubs of a league, clubs of different leagues, and a player without a club
    } cases[] = {{1, 1, 10}, {1, 2, 5}, {1, 4, 0}, {-1, 4, 0}};
    for (const auto& [club, supported, percent] : cases) {
        // A new log for each case keeps the message about club -1 from counting for the cases
        // after it.
        engine::LogCapture log;
        PlayerData player(1);
        player.ClubID = club;
        player.SetGreenStat(StatKind::Pass, 6000, true);
        player.SetGreenStat(StatKind::PassMulti, 1500, true);
        player.ActiveAddSupportClubValue(supported);
        // For the same club, 10 percent of 6000 is 600, which reads as 6 for Pass. PassMulti has
        // the finer scale: 150 / 10000 = 0.015.
        const SFix bonus = SFix::FromRatio(percent, 100);
        EXPECT_EQ(player.GetFormationAddGreenStat(StatKind::Pass), 6000 * bonus / 100);
        EXPECT_EQ(player.GetFormationAddGreenStat(StatKind::PassMulti), 1500 * bonus / 10000);
        EXPECT_EQ(log.Contains("club 表不包含id-1"), club == -1);
    }
}

TEST_F(PlayerDataTest, KeepsStaminaDuringPlay)
{
    PlayerData player(1);
    player.SetGreenStat(StatKind::Capacity, 100, true);
    player.CalculateFatigue();
    EXPECT_EQ(player.FatigueFactorInv, SFix(1));
    // A value that no calculation would give here, so that the test can tell whether
    // CalculateFatigue has touched it.
    player.FatigueFactorInv = SFix::kHalf;

    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchTag(MatchTag::Gameing);
    setting.HasMatch = setting.HasPlayingTime = true;
    player.CalculateFatigue();
    EXPECT_EQ(player.FatigueFactorInv, SFix::kHalf);
    // Play must be over before the reset, as the factor is kept while the tag is Gameing.
    setting.SetMatchTag(MatchTag::Result);
    FormationEntry entry;
    entry.addPropID = {209};
    entry.addPropValue = {100};
    player.ActiveAddFormationValue(entry);
    player.Reset();
    EXPECT_EQ(player.FatigueFactorInv, SFix(1)) << "nothing is left of the match";
}

TEST_F(PlayerDataTest, CountsCardsAndMinutes)
{
    PlayerData player(1);
    // The expected counts after each yellow card: the second one is turned into a red card and the
    // yellow count starts again at 0.
    const std::pair<int, int> cards[] = {{1, 0}, {0, 1}, {1, 1}};
    for (const auto& [yellow, red] : cards) {
        player.GiveYellowCard();
        EXPECT_EQ(std::pair(player.YellowCards, player.RedCards), std::pair(yellow, red));
    }

    // The total and the normal time are in seconds, whereas the calls below pass milliseconds.
    GameDefines::CalculateMatchTime({.total = 300, .normal = 225});
    player.CalculatePlayerMinutes(225000);
    EXPECT_EQ(player.Minutes, 0u) << "the player never came on";
    // A start later than the end must give 0; the count is unsigned, so a plain 500 - 1000 would
    // wrap to a huge number.
    player.SetActiveMatchTimeStamp(1000);
    player.CalculatePlayerMinutes(500);
    EXPECT_EQ(player.Minutes, 0u) << "the match was over before the player came on";
    player.SetActiveMatchTimeStamp(0);
    player.CalculatePlayerMinutes(225000);
    player.CalculatePlayerMinutes(300000);
    // The 225 s of normal time stand for 90 minutes of football, which are counted here as 90 x 60
    // = 5400 seconds. The later call with 300000 doesn't raise the number.
    EXPECT_EQ(player.Minutes, 5400u);
}

TEST_F(PlayerDataTest, RestoresASnapshot)
{
    PlayerData player(1);
    player.SetStat(PlayerStat::SpecialCurve, 3, true);
    // Each step builds on the current state, so a value that isn't restored shows up when play is
    // repeated. The goals, for example, grow by 100 the first time and by 200 the second.
    const auto play = [&] {
        player.SetSpecialStat(PlayerStat::SpecialCurve, player.GetStat(PlayerStat::SpecialCurve, false) + 1);
        player.SetGreenStat(StatKind::Shot, player.GetGreenAddStat(StatKind::Shot) + 2, false);
        player.AddGoalCount(100 + player.GoalCount);
        player.AddOffSide(1);
        player.FatigueFactorInv -= SFix::kDotOne;
    };
    play();
    player.TakeSnap();
    play();
    // Copies just the PlayerMatchCounters part of the player, which is what the repeated play is
    // compared with.
    const PlayerMatchCounters after = player;
    player.RestoreSnap(false);
    EXPECT_EQ(player.GetStat(PlayerStat::SpecialCurve, false), SFix(4));
    play();
    EXPECT_EQ(static_cast<const PlayerMatchCounters&>(player), after);

    player.Reset();
    EXPECT_EQ(player.GetStat(PlayerStat::SpecialCurve, false), SFix(3)) << "the next match starts afresh";

    play();
    // A new base value replaces what SetSpecialStat has set during play: the result is 2, not the
    // 4 from before.
    player.SetStat(PlayerStat::SpecialCurve, 2, true);
    EXPECT_EQ(player.GetStat(PlayerStat::SpecialCurve, false), SFix(2)) << "the last value wins";
}
