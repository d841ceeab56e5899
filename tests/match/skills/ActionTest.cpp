/*
 * Checks what abilities do to a running match, and pins the arithmetic and target search in
 * SkillUtil on which their actions rely. The action tests build an ability from XML text, give it
 * to a player, and either dispatch a match event and read the changed state, or look only at what
 * reading the text logged. The remaining tests call the helpers directly and compare exact
 * fixed-point numbers or positions on either side of a limit. Googletest builds a new fixture for
 * each test, but the rows and calls inside a test share one match, so their order matters.
 */
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"
#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

/// Each action has to change a value to the expected one.
TEST_F(AbilityTest, ActionsAffectTheirTargets)
{
    MatchPlayer &striker = Player(kStriker), &opponent = Player(kOpponent);
    // Stamina in percent. Adding a half before the conversion rounds to the nearest whole number,
    // so a tiny fixed-point error does not look like a loss.
    const auto stamina = [](MatchPlayer& player) { return SFix::ToInt(player.Stamina() * 100 + SFix::kHalf); };
    // The two lists run in parallel: `bonuses[1]` belongs to the striker, the second participant.
    // Action 48 writes there through the pointer in `routine`, so this object has to outlive the
    // dispatch.
    RoutineActivation activation = {.team = 0, .poolGroup = 101};
    activation.participants = {kMate, kStriker};
    activation.bonuses = {0, 0};
    const MatchEvent routine = {.trigger = SkillTrigger::RoutineActivated, .routine = &activation};
    const MatchEvent collision = {.trigger = SkillTrigger::BodyCollision, .player = kStriker, .other = kOpponent};
    const MatchEvent pierced = {.trigger = SkillTrigger::PiercedEvent, .player = kOpponent};
    const auto now = match->PlayingTime();
    // The readers in the table capture this variable by reference, so they follow it to the
    // ability of the current row. It is null until the loop sets it, and no reader may run before
    // that.
    TestAbility* ability = nullptr;
    const auto locks = [&](SkillInputKind input) { return ability->State().inputLocks[static_cast<int>(input)]; };

    // Rows build on what earlier rows left behind. Action 10 can only show a reset to 0 because
    // action 9 stored 250, and actions 15 and 24 remove the buffs that the rows with action 32
    // added. Times are absolute: 20070 is 70 ms after the fixture's 20000. In the second row of
    // action 7, 5000 is 50 percent of the cooldown of 10000 that `Give` sets.
    const struct {
        int action; // a SkillAction; SkillActions.cpp explains the values
        const char* values;
        // Called once before and once after the event, hence a function and not a value. Where a
        // contest bonus is read, the 0.1 points away from zero, so that a result just short of 3
        // still converts to 3.
        std::function<int64_t()> read;
        int64_t expected;
        const MatchEvent& event;
    } kCases[] = {
        {1, "", [&] { return ability->State().buttonWindowEnd; }, 20070, collision},
        {5, "", [&] { return ability->State().useTipsWindowEnd; }, 20070, collision},
        {7, "ActionValue='1|500'", [&] { return ability->State().cooldownEnd; }, 500, collision},
        {7, "ActionValue='2|50'", [&] { return ability->State().cooldownEnd; }, 5000, collision},
        {9, "ActionValue='4' Value1='1|250'", [&] { return striker.SpecialMoveValue(); }, 250, collision},
        {10, "", [&] { return striker.SpecialMoveValue(); }, 0, collision},
        {30, "ActionValue='400'", [&] { return striker.SpecialMoveValue(); }, 400, collision},
        {11, "ActionValue='9'", [&] { return ability->State().eventFrameCount; }, 9, collision},
        {12, "ActionValue='2|1000'", [&] { return striker.TouchLevel(); }, 2, collision},
        {13, "ActionValue='3|1000'", [&] { return match->ball.State().touchLevel; }, 3, collision},
        {47, "ActionValue='4|1000' Value2='3|10'", [&] { return opponent.TouchLevel(); }, 4, collision},
        {8, "ActionValue='3|3|10' Value1='1|202|-20'", [&] { return stamina(opponent) < 100; }, 1, collision},
        {22, "ActionValue='3|10' Value1='700'", [&] { return opponent.SkillCooldownUntil(); }, 20700, collision},
        {26, "ActionValue='2'", [&] { return ability->State().foundTeammate != kNobody; }, 1, collision},
        {28, "ActionValue='Fx'", [&] { return striker.Effects().State().links.size(); }, 1, collision},
        {27, "ActionValue='3|3|10'", [&] { return opponent.TargetRoleUntil(); }, 22000, collision},
        {35, "ActionValue='2|3'", [&] { return locks(SkillInputKind::Shot); }, 23000, collision},
        {32, "ActionValue='201'", [&] { return opponent.Effects().HasBuff(201); }, 1, pierced},
        {15, "ActionValue='500|3|10'", [&] { return opponent.Effects().HasBuff(201); }, 0, collision},
        {32, "ActionValue='101'", [&] { return striker.Effects().HasBuff(101); }, 1, collision},
        {24, "ActionValue='101'", [&] { return striker.Effects().HasBuff(101); }, 0, collision},
        {42, "ActionValue='3|3|9' Value1='1|202|-20'", [&] { return match->TeamAt(0).DamageToKeeper().Total() < 0; }, 1,
         collision},
        {44, "ActionValue='3|20' Value1='1|202|-20'", [&] { return match->ball.State().skills.size(); }, 1, collision},
        {45, "ActionValue='2'", [&] { return match->ball.State().modelSourcePlayer; }, kStriker, collision},
        {48, "ActionValue='2' Value1='50'", [&] { return activation.bonuses[1].rawValue; }, 32768, routine},
        {49, "ActionValue='10'", [&] { return SFix::ToInt(opponent.ContestBonus() + 0.1_fix); }, 3, collision},
        {50, "ActionValue='10'", [&] { return SFix::ToInt(striker.ContestBonus() - 0.1_fix); }, -3, collision},
        {52, "ActionValue='1|4' Value1='500|600'", [&] { return match->TeamAt(1).Routines().State().buffs.size(); }, 1,
         collision},
        {14, "ActionValue='1' Value1='1|202|100' Value2='0'",
         [&] { return striker.GetPlayerData().GetStat(PlayerStat::SpecialShotAngle, true) > 1; }, 1, collision},
        {20, "ActionValue='4' Value1='1|202|100'", [&] { return striker.SpecialKickStat(4) > 0; }, 1, collision},
    };
    for (const auto& test : kCases) {
        ability = &Give(kStriker, On(test.event.trigger, Action(test.action, test.values)));
        // Without this check, an action that does nothing would pass whenever the value was
        // already the expected one.
        EXPECT_NE(test.read(), test.expected) << "before action " << test.action;
        match->events.Dispatch(test.event);
        EXPECT_EQ(test.read(), test.expected) << "after action " << test.action;
        // Most rows share the collision trigger. An ability left active would answer the events of
        // later rows too and overwrite the values they read.
        abilities.back().ResetForRecording();
        State(abilities.back()).owner = kNobody; // no longer reacts to events
    }
    // Dispatching must not advance the clock, or the absolute times in the table would no longer
    // hold.
    EXPECT_EQ(now, match->PlayingTime());
}

TEST_F(AbilityTest, PowerOfARoutineNeedsNoAttribute)
{
    // Values are checked while the ability is constructed, so the capture has to start before
    // `Give`, and no event is needed.
    const engine::LogCapture log;
    for (const int action : {25, 55}) // both use the routine's power, so the attribute is 0
        Give(kStriker, On(SkillTrigger::Active, Action(action, "ActionValue='3|3|10' Value1='1|0|-4000'")));
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(AbilityTest, HitsOnTiredPlayersScore)
{
    constexpr int32_t kByAllDamage = 5;
    MatchSetting::Instance().ScoreMatchSeting.first = kByAllDamage;
    // The opponent is as tired as the data allows, and the hit must still count as damage for the
    // score. Only its sign matters here.
    Player(kOpponent).GetPlayerData().FatigueFactorInv = 0.01_fix; // the minimum
    Give(kStriker, On(SkillTrigger::PiercedEvent, Action(8, "ActionValue='3' Value1='1|202|-20'")));
    match->events.Dispatch({.trigger = SkillTrigger::PiercedEvent, .player = kOpponent});
    EXPECT_GT(match->data.State().totalDamage, 0);
}

TEST_F(AbilityTest, InvalidActionsAreReported)
{
    const std::pair<int, const char*> kWrong[] = {
        {53, "ActionValue='Fx'"},                        // no duration
        {2, "ActionValue='1|2'"},                        // too many values
        {25, "ActionValue='3|3|10' Value1='2|0|-4000'"}, // no such formula
    };
    for (const auto& [action, values] : kWrong) {
        // A new capture for each case, so that a message about an earlier one cannot satisfy this
        // check.
        const engine::LogCapture log;
        Give(kStriker, On(SkillTrigger::Active, Action(action, values)));
        EXPECT_TRUE(log.Contains("has invalid values for its ID")) << action;
    }
}

TEST_F(AbilityTest, ValuesFollowTheFormula)
{
    MatchPlayer &caster = Player(kStriker), &target = Player(kOpponent);
    // Gives a side fixed power values. With both sides equal, a difference in power cannot distort
    // the numbers expected below.
    const auto makeEqual = [&](int32_t side) {
        TeamData& team = match->TeamAt(side).GetTeamData();
        team.TeamPower = 66880;
        for (MatchPlayer* player : match->TeamAt(side).Players())
            player->GetPlayerData().BasicPower = 80;
    };
    makeEqual(0), makeEqual(1);
    for (MatchPlayer* player : {&caster, &target}) {
        PlayerData& data = player->GetPlayerData();
        for (int i = 1; i < static_cast<int>(StatKind::Num); ++i) {
            const auto stat = static_cast<StatKind>(i);
            if (stat == StatKind::Capacity) continue;
            data.SetGreenStat(stat, 0, true);
            // Stores the negative of what the formation adds, so that the two cancel and only the
            // stats set below count. Those have to follow this loop, which would otherwise clear
            // them.
            data.SetGreenStat(stat, -data.GetFormationAddGreenStat(stat), false);
        }
        data.SetGreenStat(StatKind::Shot, 6000, true);
        data.SetGreenStat(StatKind::Body, 6000, true);
    }
    // Returns the change in points of stamina, as a raw value: 65536 is one point.
    const auto value = [&](int32_t weight, bool& critical) {
        SkillActionRecord action;
        action.Values[0] = {1, 202, weight}; // a formula (there is only this one), the attribute Shot, and percent
        return SkillUtil::GetValueByFunctype(7000, action, caster, critical, target).rawValue;
    };
    bool critical = false;
    // A hit draws from the shared generator, so a fixed state is needed for exact results. The
    // first one, -1032195 / 65536, is a loss of about 15.75 points.
    FixMath::SharedRandom().SetState(5);
    EXPECT_EQ(value(-50, critical), -1032195);
    const uint32_t afterDraw = FixMath::SharedRandom().GetState();
    EXPECT_NE(afterDraw, 5u);
    // Player 2 is neither caster nor target, yet the loss grows to about 16.51 points without him:
    // the formula depends on who is active.
    State(Player(2)).isActive = false;
    EXPECT_EQ(value(-50, critical), -1081997) << "with one player fewer";
    State(Player(2)).isActive = true;
    // The second hit moved the generator on. Going back to the known state lets the check below
    // prove that healing leaves it alone. The 7.2 points equal 12 percent of the Shot value 6000,
    // divided by 100.
    FixMath::SharedRandom().SetState(afterDraw);
    EXPECT_NEAR(SFix::ToFloat(SFix::FromRaw(value(12, critical))), 7.2, 0.001);
    EXPECT_EQ(FixMath::SharedRandom().GetState(), afterDraw) << "a heal draws no number";
    EXPECT_FALSE(critical);
    // With this rate the same hit becomes critical and costs about 23.63 points, one and a half
    // times the first result.
    caster.GetPlayerData().SetGreenStat(StatKind::CriRate, 10000, true);
    EXPECT_EQ(value(-50, critical), -1548293);
    EXPECT_TRUE(critical);

    // About -16.8 points, which is 5 percent more than the -16 passed in.
    EXPECT_EQ(SkillUtil::RoutineAdjust(-16, caster, target).rawValue, -1101008);
    // Losses drop their fraction towards zero: 15.75 points cost 15, and 0.9 cost nothing. The
    // expected value is built from hundredths and scaled back because 15/100 has no exact
    // fixed-point form, so a plain -15 would differ slightly.
    const std::pair<SFix, int32_t> kLosses[] = {{SFix::FromRaw(-1032195), -15}, {-3.9_fix, -3}, {-0.9_fix, 0}};
    for (const auto& [points, hundredths] : kLosses)
        EXPECT_EQ(SkillUtil::ChangeStamina(target, points, FloatingTextStyle::Yellow),
                  SFix::FromRatio(hundredths, 100) * 100);

    // A difference in power of up to 5 percent has no effect. Half of whatever exceeds that is the result, but at most
    // 20 percent.
    Config::MatchDefineDefine row;
    row.InvalidRegion = {95, 105};
    row.Formula1Region = {-20, 20};
    row.Formula1Factor1 = row.Formula1Factor2 = 2;
    // 110 percent exceeds the limit of 105 by 5, half of which is 2.5 percent: 0.025 * 65536 =
    // 1638.4, cut to 1638.
    EXPECT_EQ(SkillConstants::TeamPowerFactor(110, 100, row).rawValue, 1638);
    // Here the excess is 95 and its half 47.5, so the cap of 20 percent applies: 0.2 * 65536 =
    // 13107.2.
    EXPECT_EQ(SkillConstants::TeamPowerFactor(200, 100, row).rawValue, 13107);
}

TEST_F(AbilityTest, TargetAreasHaveExactBounds)
{
    const MatchPlayer& striker = Player(kStriker);
    // The product comes before the division, since 13 / 33 alone would be 0 in integers. The limit
    // itself still belongs to the middle lane; one unit more is the next lane.
    PlacePlayer(kMate, {0, GameDefines::pitchHalfHL * 13 / 33, 0});
    EXPECT_EQ(SkillUtil::LaneOf(Player(kMate)), 0);
    PlacePlayer(kMate, {0, GameDefines::pitchHalfHL * 13 / 33 + 1, 0});
    EXPECT_EQ(SkillUtil::LaneOf(Player(kMate)), -1);
    for (const int64_t y : {19999, -19999, 20001, -20001})
        EXPECT_EQ(SkillUtil::PointInArea({150000, y, 0}, {}, {300000, 0, 0}, 20000), std::abs(y) < 20000) << y;
    // Lowest x, lowest y, highest x, highest y. The places below show that y is mirrored, so
    // -50000 counts like 50000, while x is not, and that a player exactly on an edge is outside.
    const std::array<int64_t, 4> kArea = {100000, 40000, 300000, 60000}; // in front of the other goal
    const std::pair<IntVector3, bool> kPlaces[] = {{{200000, 50000, 0}, true},   {{200000, -50000, 0}, true},
                                                   {{-200000, 50000, 0}, false}, {{200000, 30000, 0}, false},
                                                   {{100000, 50000, 0}, false},  {{200000, 60000, 0}, false}};
    for (const auto& [place, isInside] : kPlaces) {
        PlacePlayer(kStriker, place);
        EXPECT_EQ(SkillUtil::IsInArea(striker, kArea), isInside) << place.x << " " << place.y;
        // An empty area sets no restriction, even for the places that the check above rejects.
        EXPECT_TRUE(SkillUtil::IsInArea(striker, {}));
    }

    PlayerList twice;
    const int32_t role = static_cast<int32_t>(Player(kOpponent).GetFormationEntry().role);
    // Rule 4 finds players by their roles, rule 2 those within a distance.
    SkillUtil::FindTargets(striker, twice, SkillTargetSide::Opponent, 4, std::array{role, role});
    // Naming a role twice yields the same player twice. The list is not made unique, so code that
    // walks it meets him once per entry.
    EXPECT_EQ(std::ranges::count(twice, &Player(kOpponent)), 2);
    // The caster is on his own team but must not be found as his own teammate.
    EXPECT_NE(SkillUtil::FindTeammateByRule(striker, 2), &striker);
    PlayerList everybody;
    SkillUtil::FindTargets(striker, everybody, SkillTargetSide::Opponent, 2, std::array{9999}); // metres
    EXPECT_EQ(everybody.size(), 11);

    PlayerData& data = Player(kStriker).GetPlayerData();
    const std::pair<SFix, int32_t> kKeepTimes[] = {{0.5_fix, 5648}, {0.7_fix, 8000}, {0.85_fix, 9746}};
    for (const auto& [property, ms] : kKeepTimes) {
        // Sets one part of the stat to what the other lacks, so that they add up to `property`. At
        // 0.7 the 8000 ms stay unchanged; a lower value shortens them and a higher one lengthens
        // them.
        data.SetStat(PlayerStat::TechCurve, property - data.GetStat(PlayerStat::TechCurve, true), false);
        EXPECT_EQ(SkillUtil::GetKeepTime(striker, std::array{8000, 5, 50}), ms);
    }
}

} // namespace
