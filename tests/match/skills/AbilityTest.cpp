/*
 * Builds abilities from short XML descriptions, gives them to posed players and checks what their
 * conditions, actions, buffs, links and routines do to the match. Helper functions write the XML,
 * the fixture sets up one attack at a known playing time, and the tests raise events and then
 * compare state. Abilities given to a player keep answering events until they lose their owner, so
 * tests that go through many of them detach the old ones or read only the newest. Many expected
 * numbers are absolute times and depend on the playing time of 20000 set at the start.
 */
#include "data/PitchAreaMgr.h"
#include "match/PosedMatch.h"
#include "match/skills/SkillEventXmlReader.h"
#include "match/skills/SkillUtil.h"
#include "math/FixLiteral.h"

#include <deque>

using namespace drevan;

namespace {

// The indices run through both sides: 0 to 10 belong to side 0, which has the striker, and from 11
// on to side 1. So kKeeper is the first player of the other side.
constexpr PlayerIndex kMate = 7, kStriker = 9, kKeeper = 11, kOpponent = 13;

/// An ability whose events a test writes.
class TestAbility : public EventSkill {
public:
    // The events pass through the same XML reader as those from files, under the name test.xml.
    // Durations in them are worked out for the given player, because a keep time depends on his
    // stats.
    TestAbility(MatchPlayer& player, const std::string& events, AbilityProfile profile)
        : EventSkill(player.GetTeam(), player.GetPlayerIndex(), std::move(profile))
    {
        const auto keepTime = [&](SkillUtil::Parameters p) { return SkillUtil::GetKeepTime(player, p); };
        TakeEvents(SkillEventXmlReader::ReadEvents("<Ability>" + events + "</Ability>", "test.xml", keepTime));
    }
};

// Conditions and actions share these attributes. The string closes the element, so the callers put
// only the opening name before it.
std::string Attributes(int id, const std::string& rest)
{
    return " ID='" + std::to_string(id) + "' Name='' Comment='' Color='1,2,3' " + rest + "/>";
}
std::string Condition(int id, const std::string& values = "")
{
    return "<Condition" + Attributes(id, "StrValue='" + values + "'");
}
std::string Action(int id, const std::string& attributes = "") { return "<Action" + Attributes(id, attributes); }
// The steps stand between PreEvent and OutEvent in the order in which they are given. A value
// other than 0 for out names the trigger that the event raises in turn; this is how the tests
// build chains.
std::string On(SkillTrigger trigger, const std::string& steps, int out = 0)
{
    return "<Event ID='" + std::to_string(static_cast<int>(trigger)) + "' Name='' Comment=''><PreEvent PreEvent='1'/>" +
           steps + "<OutEvent OutEvent='" + std::to_string(out) + "'/></Event>";
}

/// A striker with the ball in the other half, an opponent 5 m in front of him, everybody else far away.
class AbilityTest : public PosedMatch {
protected:
    // Everybody is first parked at x = -300000, 2 m apart, and then the three who matter are
    // moved, so their poses have to come after the loop. The playing time is checked because later
    // expectations count from it, for example 20070 for a window of 70 ms.
    AbilityTest()
    {
        auto& state = State(*match);
        state.IsBallInPlay = state.HasKickedOff = true;
        match->JumpToMinute(8);
        EXPECT_EQ(match->PlayingTime(), 20000);
        PitchAreaMgr::Init(*ConfigMgr::Instance().Table());
        state.BallOwner = kStriker;
        State(match->referee).active = false;
        for (PlayerIndex i = 0; i < kMostPlayers; ++i)
            Pose(i, {-300000, i * 20000 - 200000, 0});
        Pose(kKeeper, {520000, 0, 0});
        Pose(kStriker, {200000, 50000, 0});
        Pose(kOpponent, {250000, 42000, 0});
        PoseBall({205000, 50000, 0});
        State(match->TeamAt(0)).activePlayer = kStriker;
        State(match->TeamAt(1)).activePlayer = kOpponent;
    }

    // The pitch areas are shared beyond this fixture, so they are cleared for the tests that
    // follow.
    ~AbilityTest() override { PitchAreaMgr::Clear(); }

    // The reference stays valid when more abilities are added, because a deque doesn't move its
    // elements on emplace_back; a vector could. The profile allows 3 seconds of activity within a
    // cooldown of 10 seconds, so an ability activated at 20000 is ready again at 30000.
    TestAbility& Give(PlayerIndex player, const std::string& events, int32_t id = 7000)
    {
        AbilityProfile profile = {.id = id, .kind = SkillKind::Technich, .displayName = "Test"};
        profile.rageRequire = {10, 0, 100};
        profile.cooldown = 10000;
        profile.activeTime = 3000;
        return abilities.emplace_back(Player(player), events, profile);
    }
    std::deque<TestAbility> abilities;
};

class ConditionTest : public AbilityTest {
protected:
    /// Whether an active ability of the striker answers, and with which state.
    bool Holds(int condition, const std::string& values, const MatchEvent& event,
               const std::function<void(AbilityState&)>& change = {})
    {
        // Action 11 stands behind the condition and writes 77 into the frame count, which starts
        // at 3. The count is therefore 77 only if the condition has let the event through. Earlier
        // abilities may answer the same event, but their state isn't read.
        TestAbility& ability =
            Give(kStriker, On(event.trigger, Condition(condition, values) + Action(11, "ActionValue='77'")));
        AbilityState& state = State(ability);
        // At the playing time of 20000 the ability has been active for 5000 ms. Hence condition 13
        // holds for 6000 and fails for 4000, while condition 14 does the opposite.
        state.activationTime = 15000;
        state.activeUntil = 30000;
        state.hearsTemporarily = true;
        state.eventFrameCount = 3;
        if (change) change(state);
        match->events.Dispatch(event);
        return state.eventFrameCount == 77;
    }
};

TEST_F(ConditionTest, HoldWhereTheyShouldOnly)
{
    const MatchEvent shot = {.trigger = SkillTrigger::OwnBehavior, .player = kStriker, .action = PlayerAction::Shot};
    const MatchEvent pass = {
        .trigger = SkillTrigger::OtherBehavior, .player = kMate, .action = PlayerAction::ShortPass};
    const MatchEvent touch = {.trigger = SkillTrigger::TouchBall, .player = kStriker, .move = SpecialMove::PowerShot};
    const MatchEvent collision = {.trigger = SkillTrigger::BodyCollision, .player = kStriker, .other = kOpponent};
    const MatchEvent end = {.trigger = SkillTrigger::SkillEnd, .player = kStriker, .skill = 1001};
    const RageChange loss[] = {{kOpponent, -20}};
    const MatchEvent change = {.trigger = SkillTrigger::RageChange, .player = kStriker, .changes = loss};
    RoutineActivation activation = {.team = 0, .poolGroup = 101, .kind = BehaviorKind::Shot};
    activation.participants = {kMate, kStriker};
    const MatchEvent routine = {.trigger = SkillTrigger::RoutineActivated, .routine = &activation};

    // The cases below are measured against these values. Area 5, for example, satisfies condition
    // 3 with 5|6 but not with 6 alone. The ball's 15 m/s lie between the 10 and 20 of condition
    // 19, but not between 20 and 30.
    State(Player(kStriker)).PitchArea = 5;
    State(Player(kMate)).PitchArea = 8;
    match->TeamAt(0).SetPassReceiver(&Player(kMate));
    State(match->TeamAt(0)).momentum = 1.2_fix;
    State(match->ball).now.velocity = {150000, 0, 0};
    State(*match).ScoringTeamIndex = 0;
    State(*match).AssistCandidate = kOpponent;
    State(Player(kOpponent).Skills().front()).activeUntil = 30000;
    Player(kStriker).Effects().AddBuff(101, Player(kStriker), 1, 0);
    match->TeamAt(0).GetTeamData().LastGoalTime = 16000;

    // Most rows pair values that must hold with values that must fail under the same event, so a
    // condition that ignores its values is noticed. The events are kept by reference and have to
    // outlive the table. Condition 99 is unknown and must not hold.
    const struct {
        int condition;
        const char *holds, *fails; // null for never
        const MatchEvent& event;
    } kCases[] = {
        {3, "5|6", "6", shot},
        {6, "1|11000", "2|11000", shot},
        {7, "1|7", "1|17", shot},
        {8, "1", "7", pass},
        {10, "1", "2", shot},
        {11, "1", "2", shot},
        {12, "8", "9", shot},
        {13, "6000", "4000", shot},
        {14, "4000", "6000", shot},
        {15, "1", "0", shot},
        {16, "3|1|1|0", "3|1", touch},
        {17, "4", "5", touch},
        {18, "10|90|3|1", "10|90|3|2", shot},
        {19, "0|0|10|20", "0|0|20|30", shot},
        {20, "1000|6000|0|0", "1000|0|0|0", shot},
        {21, "0", "1", shot},
        {22, "1|1|1", "2|1|1", shot},
        {23, "100|0|0", "-1|0|0", shot},
        {24, "", nullptr, shot},
        {26, "1|1|400|3000|3|1", "1|1|400|300|3|1", shot},
        {27, "101|1|0", "102|1|0", shot},
        {29, "3", "4", shot},
        {30, "1", "0", shot},
        {31, nullptr, "0|0|0", shot},
        {33, "1", "2", shot},
        {34, "", "99", shot},
        {35, "1|2", "2|2", shot},
        {36, "", nullptr, shot},
        {37, "0", "5400", shot},
        {38, "1", "2", shot},
        {39, "101", "102", shot},
        {40, "0|10|90|3|1", "1|10|90|3|1", shot},
        {41, "0|1|1", "1|1|1", routine},
        {42, "1", "0", routine},
        {43, "", nullptr, routine},
        {44, "3", "1", routine},
        {45, "0|1|50", "0|2|50", shot},
        {46, "1|2|3|0", "1|1|3|0", shot},
        {47, "0|1|1|10", "0|0|1|10", change},
        {48, "0", "1", shot},
        {49, "", nullptr, shot},
        {50, "0", "5", shot},
        {51, "0", "5", collision},
        {52, "10|0", "3|0", shot},
        {53, "1|0|1001", "1|0|1002", end},
        {99, nullptr, "", shot},
    };
    for (const auto& test : kCases) {
        EXPECT_TRUE(!test.holds || Holds(test.condition, test.holds, test.event)) << test.condition;
        EXPECT_FALSE(test.fails && Holds(test.condition, test.fails, test.event)) << test.condition;
    }

    // What the ability or its player must be, not the values.
    EXPECT_TRUE(Holds(2, "", shot));
    // The limits are 1 ms from the present 20000: a cooldown until 20001 still blocks condition 2,
    // and an active time until 19999 is already over for condition 5.
    EXPECT_FALSE(Holds(2, "", shot, [](AbilityState& state) { state.cooldownEnd = 20001; }));
    EXPECT_TRUE(Holds(5, "", shot));
    EXPECT_FALSE(Holds(5, "", shot, [](AbilityState& state) { state.activeUntil = 19999; }));
    EXPECT_TRUE(Holds(1, "0|0", shot));
    EXPECT_TRUE(Holds(54, "", shot));
    // This and the following changes to the player and the match stay in force, so the checks that
    // need the original state come first.
    Player(kStriker).GetPlayerData().FatigueFactorInv = 0.05_fix;
    EXPECT_FALSE(Holds(1, "0|0", shot));
    Player(kStriker).GetPlayerData().SetStat(PlayerStat::Silent, 1, false);
    EXPECT_FALSE(Holds(54, "", shot));
    // The opponent stands 5 m ahead and 80 cm to the side, about 5.06 m from the striker. That is
    // within the 6 of condition 9, but not within the 4.
    State(*match).BallOwner = kOpponent;
    EXPECT_TRUE(Holds(9, "1|6", shot));
    EXPECT_FALSE(Holds(9, "1|4", shot));
}

/// What each action does, as a number that was another one before.
TEST_F(AbilityTest, ActionsActOnWhomTheyName)
{
    MatchPlayer &striker = Player(kStriker), &opponent = Player(kOpponent);
    // Stamina as a percentage; the added half rounds to the nearest number instead of cutting off.
    const auto stamina = [](MatchPlayer& player) { return SFix::ToInt(player.Stamina() * 100 + SFix::kHalf); };
    RoutineActivation activation = {.team = 0, .poolGroup = 101};
    activation.participants = {kMate, kStriker};
    activation.bonuses = {0, 0};
    const MatchEvent routine = {.trigger = SkillTrigger::RoutineActivated, .routine = &activation};
    const MatchEvent collision = {.trigger = SkillTrigger::BodyCollision, .player = kStriker, .other = kOpponent};
    const MatchEvent pierced = {.trigger = SkillTrigger::PiercedEvent, .player = kOpponent};
    const auto now = match->PlayingTime();
    // The lambdas in the table capture this pointer by reference. They see whichever ability the
    // loop has just given, so it has to be set before the first read.
    TestAbility* ability = nullptr;
    const auto locks = [&](SkillInputKind input) { return ability->State().inputLocks[static_cast<int>(input)]; };

    // The order of the rows matters, because some undo what an earlier one did. Action 10 can
    // bring the special move value to 0 only after action 9 has set it to 250. Actions 15 and 24
    // remove buffs that action 32 has added before them. Times count from 20000: 700 ms give 20700
    // and 3 seconds give 23000. The 32768 of action 48 is 50 percent as a raw value, in which
    // 65536 is 1.
    const struct {
        int action;
        const char* values;
        std::function<int64_t()> read;
        int64_t expected;
        const MatchEvent& event;
    } kCases[] = {
        {1, "", [&] { return ability->State().buttonWindowEnd; }, 20070, collision},
        {5, "", [&] { return ability->State().useTipsWindowEnd; }, 20070, collision},
        {7, "ActionValue='1|500'", [&] { return ability->State().cooldownEnd; }, 500, collision},
        {9, "ActionValue='4' Value1='1|250'", [&] { return striker.SpecialMoveValue(); }, 250, collision},
        {10, "", [&] { return striker.SpecialMoveValue(); }, 0, collision},
        {30, "ActionValue='400'", [&] { return striker.SpecialMoveValue(); }, 400, collision},
        {11, "ActionValue='9'", [&] { return ability->State().eventFrameCount; }, 9, collision},
        {12, "ActionValue='2|1000'", [&] { return striker.TouchLevel(); }, 2, collision},
        {13, "ActionValue='3|1000'", [&] { return match->ball.State().TouchLevel; }, 3, collision},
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
        {42, "ActionValue='3|3|9' Value1='1|202|-20'", [&] { return match->TeamAt(0).KeeperDamage() < 0; }, 1,
         collision},
        {44, "ActionValue='3|20' Value1='1|202|-20'", [&] { return match->ball.State().skills.size(); }, 1, collision},
        {45, "ActionValue='2'", [&] { return match->ball.State().ModelSourcePlayer; }, kStriker, collision},
        {48, "ActionValue='2' Value1='50'", [&] { return activation.bonuses[1].rawValue; }, 32768, routine},
        {49, "ActionValue='10'", [&] { return SFix::ToInt(opponent.ContestBonus() + 0.1_fix); }, 3, collision},
        {50, "ActionValue='10'", [&] { return SFix::ToInt(striker.ContestBonus() - 0.1_fix); }, -3, collision},
        {52, "ActionValue='1|4' Value1='500|600'", [&] { return match->TeamAt(1).Routines().State().buffs.size(); }, 1,
         collision},
        {14, "ActionValue='1' Value1='1|202|100'",
         [&] { return striker.GetPlayerData().GetStat(PlayerStat::SpecialShotAngle, true) > 1; }, 1, collision},
        {20, "ActionValue='4' Value1='1|202|100'", [&] { return striker.SpecialKickStat(4) > 0; }, 1, collision},
    };
    for (const auto& test : kCases) {
        ability = &Give(kStriker, On(test.event.trigger, Action(test.action, test.values)));
        EXPECT_NE(test.read(), test.expected) << "before action " << test.action;
        match->events.Dispatch(test.event);
        EXPECT_EQ(test.read(), test.expected) << "after action " << test.action;
        abilities.back().ResetForRecording();
        State(abilities.back()).owner = kNobody; // the next one alone answers
    }
    // The times in the table are absolute, so they hold only if the clock has stood still during
    // the loop.
    EXPECT_EQ(now, match->PlayingTime());
}

TEST_F(AbilityTest, ValuesFollowTheFormula)
{
    MatchPlayer &caster = Player(kStriker), &target = Player(kOpponent);
    // Gives both sides the same power, so that no difference between the teams enters the expected
    // values.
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
            // The second call cancels what the formation adds to the stat, so 0 is left in total.
            // After the loop, Shot and Body are set to the same 6000 for both players, which makes
            // them the only stats of this kind set on purpose.
            data.SetGreenStat(stat, -data.GetFormationAddGreenStat(stat), false);
        }
        data.SetGreenStat(StatKind::Shot, 6000, true);
        data.SetGreenStat(StatKind::Body, 6000, true);
    }
    const auto value = [&](int32_t weight, bool& critical) {
        SkillActionRecord action;
        action.Values[0] = {1, 202, weight};
        return SkillUtil::GetValueByFunctype(7000, action, caster, critical, target).rawValue;
    };
    bool critical = false;
    // Damage draws a number for the critical hit, so the seed has to be set for the raw values to
    // be repeatable.
    FixMath::SharedRandom().SetState(5);
    // Raw values are fixed-point numbers with 65536 for 1, so this is about -15.75.
    EXPECT_EQ(value(-50, critical), -1032195);
    const uint32_t afterDraw = FixMath::SharedRandom().GetState();
    EXPECT_NE(afterDraw, 5u);
    EXPECT_NEAR(SFix::ToFloat(SFix::FromRaw(value(12, critical))), 7.2, 0.001);
    EXPECT_EQ(FixMath::SharedRandom().GetState(), afterDraw) << "a heal draws no number";
    EXPECT_FALSE(critical);
    caster.GetPlayerData().SetGreenStat(StatKind::CriRate, 10000, true);
    // A rate of 10000 makes the hit critical, which multiplies the damage by 1.5: 1032195 * 1.5 is
    // 1548292.5, here rounded away from zero.
    EXPECT_EQ(value(-50, critical), -1548293);
    EXPECT_TRUE(critical);

    EXPECT_EQ(SkillUtil::RoutineAdjust(-16, caster, target).rawValue, -1101008);
    // The change is cut to whole percent towards zero, so -3.9 becomes -3 and -0.9 becomes
    // nothing. 3/100 has no exact fixed-point value; the expected number is therefore built from
    // the ratio instead of being written as -3.
    EXPECT_EQ(SkillUtil::ChangeStamina(target, -3.9_fix), SFix::FromRatio(-3, 100) * 100);
    EXPECT_EQ(SkillUtil::ChangeStamina(target, -0.9_fix), 0);

    Config::MatchDefineDefine row;
    row.InvalidRegion = {95, 105};
    row.Formula1Region = {-20, 20};
    row.Formula1Factor1 = row.Formula1Factor2 = 2;
    // 110 to 100 is outside the region from 95 to 105 in which a difference is ignored, and gives
    // a raw 1638, about 0.025. With 200 the factor is about 0.2, the 20 percent at which
    // Formula1Region ends.
    EXPECT_EQ(SkillConstants::TeamPowerFactor(110, 100, row).rawValue, 1638);
    EXPECT_EQ(SkillConstants::TeamPowerFactor(200, 100, row).rawValue, 13107);
}

TEST_F(AbilityTest, TargetsAndAreasKeepTheirBounds)
{
    const MatchPlayer& striker = Player(kStriker);
    Pose(kMate, {0, GameDefines::pitchHalfHL * 13 / 33, 0});
    EXPECT_EQ(SkillUtil::LaneOf(Player(kMate)), 0);
    // A lane includes its border: at exactly 13/33 of the half width the player is still in lane
    // 0, and one unit further he is in none.
    Pose(kMate, {0, GameDefines::pitchHalfHL * 13 / 33 + 1, 0});
    EXPECT_EQ(SkillUtil::LaneOf(Player(kMate)), -1);
    // The area reaches 20000, or 2 m, to either side of the line from the centre spot to x =
    // 300000. One unit less is inside and one more is outside, whatever the sign.
    for (const int64_t y : {19999, -19999, 20001, -20001})
        EXPECT_EQ(SkillUtil::PointInArea({150000, y, 0}, {}, {300000, 0, 0}, 20000), std::abs(y) < 20000) << y;

    SkillUtil::TargetList twice;
    const int32_t role = static_cast<int32_t>(Player(kOpponent).GetFormationEntry().role);
    // The role is listed twice on purpose: the search goes through the list entry by entry and
    // doesn't remove duplicates, so the opponent is found twice.
    SkillUtil::FindTargets(striker, twice, SkillTargetSide::Opponent, 4, std::array{role, role});
    EXPECT_EQ(std::ranges::count(twice, &Player(kOpponent)), 2);
    EXPECT_NE(SkillUtil::FindTeammateByRule(striker, 2), &striker);

    PlayerData& data = Player(kStriker).GetPlayerData();
    // At a property of 0.7 the keep time is the unchanged 8000 ms. A lower property shortens it
    // and a higher one lengthens it: 0.5 gives 5648 and 0.85 gives 9746.
    const std::pair<SFix, int32_t> kKeepTimes[] = {{0.5_fix, 5648}, {0.7_fix, 8000}, {0.85_fix, 9746}};
    for (const auto& [property, ms] : kKeepTimes) {
        data.SetStat(PlayerStat::TechCurve, property - data.GetStat(PlayerStat::TechCurve, true), false);
        EXPECT_EQ(SkillUtil::GetKeepTime(striker, std::array{8000, 5, 50}), ms);
    }
}

TEST_F(AbilityTest, TemporaryEventsFireAsOftenAsTheyMay)
{
    TestAbility& ability =
        Give(kStriker, On(SkillTrigger::Active, "") +
                           On(SkillTrigger::GoalEvent, Condition(5) + Action(49, "ActionValue='1'")) +
                           On(SkillTrigger::GoalEvent, Condition(5) + Condition(15, "3")));
    const auto raise = [&](int times) {
        for (int i = 0; i < times; ++i)
            match->events.Dispatch({.trigger = SkillTrigger::GoalEvent, .player = kMate});
        return std::pair(ability.State().eventRuns[1].FireCount, ability.State().eventRuns[2].FireCount);
    };
    EXPECT_EQ(raise(1), std::pair(0, 0)) << "not active yet";
    ability.OnActive();
    EXPECT_EQ(raise(5), std::pair(1, 3));
    // A restart clears the counts and silences the temporary events, although the active time of 3
    // seconds isn't over yet.
    ability.ResetSituation();
    EXPECT_EQ(raise(5), std::pair(0, 0)) << "after a restart they rest though the time runs on";
    // The ability was activated at 20000, so its active time ended at 23000 and its cooldown ends
    // exactly now. The tick lets it notice the end of the active time.
    State(*match).PlayingTime = 30000;
    ability.Tick();
    EXPECT_FALSE(ability.IsActiveTimeRunning());
    EXPECT_TRUE(ability.IsReady());
    ability.OnActive();
    EXPECT_FALSE(ability.IsReady());
    EXPECT_EQ(ability.CooldownRemainingRatio(), 1);
    EXPECT_EQ(raise(5), std::pair(1, 3));
}

TEST_F(AbilityTest, EndlessChainsAreCut)
{
    // One event that raises its own trigger gives a chain that goes on without growing. The
    // doubling pair below also grows with each step, which could take very long even if the chain
    // were limited only in length.
    const std::string ofSkill = On(SkillTrigger::Active, "") + On(SkillTrigger::RageInspect, "", 25);
    const std::string doubling = On(SkillTrigger::RageInspect, "", 25) + On(SkillTrigger::RageInspect, "", 25);
    // This pair needs two players: damage to one raises RageChange, the other's ability answers
    // with a change of its own, and so on. The first change has to come from outside, hence the
    // loss of 1 in the event.
    const std::string hurt = On(SkillTrigger::RageChange, Action(8, "ActionValue='1|3|18' Value1='1|202|-50'"));
    const std::string heal = On(SkillTrigger::RageChange, Action(8, "ActionValue='1|1|1' Value1='1|202|50'"));
    for (const auto& [mine, theirs] : {std::pair(ofSkill, std::string()), {doubling, ""}, {hurt, heal}}) {
        Give(kStriker, mine);
        if (!theirs.empty()) Give(kOpponent, theirs);
        engine::LogCapture log;
        const auto start = std::chrono::steady_clock::now();
        const RageChange change[] = {{kStriker, -1}};
        match->events.Dispatch(
            {.trigger = theirs.empty() ? SkillTrigger::RageInspect : SkillTrigger::RageChange, .changes = change});
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(50)); // 1 ms on a free machine
        EXPECT_TRUE(log.Contains("go on for ever"));
        // Detaches the abilities of this round; they stay in the deque and would otherwise join
        // the next chain.
        for (TestAbility& ability : abilities)
            State(ability).owner = kNobody;
    }
}

TEST_F(AbilityTest, FilesWithAnyValuesAreHarmless)
{
    // The lists cover values that are absent, too few, zero, at the limits of 32 bits and
    // negative. The reader and the dispatcher both have to cope with them, since the events are
    // first read and then all raised at once.
    const char* const kLists[] = {"", "1", "0|0", "2147483647|-2147483648|2147483647|2147483647|2147483647|999999",
                                  "-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1"};
    engine::LogCapture log;
    for (const std::string list : kLists) {
        std::string events;
        for (int kind = 0; kind < 57; ++kind) {
            events += On(SkillTrigger::PiercedEvent, Condition(kind, list));
            if (kind == 54) continue; // techniques of their own
            events += On(SkillTrigger::PiercedEvent,
                         Action(kind, "ActionValue='" + list + "' Value1='" + list + "' Value2='" + list + "'"));
        }
        Give(kStriker, events);
    }
    // Unusable values have to be reported and not just skipped in silence.
    EXPECT_GT(log.Lines().size(), 50u);
    match->events.Dispatch({.trigger = SkillTrigger::PiercedEvent, .player = kOpponent});
    Run(30);
}

TEST_F(AbilityTest, BuffsStackAndTakeEachOthersPlace)
{
    MatchPlayer& player = Player(kStriker);
    const SFix before = player.GetPlayerData().GetStat(PlayerStat::TechShot, false);
    for (int i = 0; i < 4; ++i)
        player.Effects().AddBuff(101, player, 1, 0); // three times at most
    State(*match).PlayingTime += 10;
    player.Effects().Tick();
    const SFix added = player.GetPlayerData().GetStat(PlayerStat::TechShot, false) - before;
    // Of the four buffs three count, at 10 percent each. The sum is built from the fixed-point
    // value of one buff, so that rounding is the same on both sides.
    EXPECT_EQ(added, SFix::FromRatio(10, 100) * 3);
    State(*match).PlayingTime += 8000;
    player.Effects().Tick();
    player.Effects().Tick();
    // The old value has to come back exactly; a remainder would add up over many buffs.
    EXPECT_EQ(player.GetPlayerData().GetStat(PlayerStat::TechShot, false), before);

    // The immunity lasts for 500 ms. Within it a buff is refused, and when the 500 ms have just
    // passed it is accepted again.
    player.Effects().CleanseAndImmunize(500);
    player.Effects().AddBuff(201, player, 1, 0);
    EXPECT_FALSE(player.Effects().HasBuff(201));
    State(*match).PlayingTime += 500;
    player.Effects().AddBuff(201, player, 1, 0);
    EXPECT_TRUE(player.Effects().HasBuff(201));
}

TEST_F(AbilityTest, LinksCatchWhoRunsIntoThem)
{
    TestAbility& ability = Give(kStriker, On(SkillTrigger::LineCollision, Action(32, "ActionValue='201'")));
    PlayerEffects& effects = Player(kStriker).Effects();
    State(*match).BallOwner = kOpponent;
    State(*match).LastTouchTeamIndex = 1;
    State(match->TeamAt(1)).lastToucher = kOpponent;
    // The striker is at (200000, 50000) and the mate now at (300000, 34000), so the opponent at
    // (250000, 42000) stands exactly in the middle of the link. He also has the ball and touched
    // it last.
    Pose(kMate, {300000, 34000, 0});
    effects.AddTeammateLinkEffect("Fx", 3000, &Player(kMate));
    State(*match).PlayingTime += 800;
    effects.Tick();
    EXPECT_EQ(ability.State().eventRuns[0].FireCount, 0) << "it has to settle";
    // After 800 ms nothing has happened yet, at 810 the link catches the opponent. It is used up
    // by this, as the empty list below shows.
    State(*match).PlayingTime += 10;
    effects.Tick();
    EXPECT_EQ(ability.State().eventRuns[0].FireCount, 1);
    EXPECT_TRUE(Player(kOpponent).Effects().HasBuff(201));
    EXPECT_TRUE(effects.State().links.empty());

    // Away from the link the opponent isn't caught, so it lasts for its full 3000 ms: it is still
    // there at 2990 and gone at 3000.
    Pose(kOpponent, {450000, 0, 0});
    effects.AddTeammateLinkEffect("Fx", 3000, &Player(kMate));
    State(*match).PlayingTime += 2990;
    effects.Tick();
    EXPECT_EQ(effects.State().links.size(), 1);
    State(*match).PlayingTime += 10;
    effects.Tick();
    EXPECT_TRUE(effects.State().links.empty());
}

TEST_F(AbilityTest, RoutinesEndInAStrategy)
{
    MatchTeam& team = match->TeamAt(0);
    TeamTacticRoutines& routines = team.Routines();
    State(team).momentum = 1.3_fix;
    // Player 6 passes twice. His first entry is dropped and he moves behind player 7, so the
    // history holds 7, 6, 8 and no player twice.
    for (const PlayerIndex passer : {6, 7, 6, 8}) {
        Pose(passer, {100000, 0, 0});
        routines.RecordPass(Player(passer), PlayerAction::ShortPass, &Player(kStriker));
    }
    const auto& history = routines.State().history;
    ASSERT_EQ(history.size(), 3);
    EXPECT_TRUE(history[0].player == 7 && history[1].player == 6 && history[2].player == 8);

    State(Player(kStriker)).PitchArea = 3;
    // The shot completes the chain of passes, and the ticks that follow turn it into a routine.
    // The history is a reference, so the check below sees that it has been used up. The cooldown
    // until 60000 is 40 seconds from the present 20000.
    routines.RecordBallAction(Player(kStriker), PlayerAction::Shot, nullptr);
    for (int i = 0; i < 3; ++i)
        routines.Tick();
    EXPECT_EQ(routines.GetRoutineCooldownEnd(1), 60000) << "another group has taken its place";
    EXPECT_TRUE(history.empty());
    RoutineShown shown;
    // Keeps the last routine announced. Its steps end with the striker who shot, and its power is
    // the plain sum of the three steps.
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

/// With abilities that start, hurt, heal, end and cool down.
TEST_F(AbilityTest, RollBackToTheSame)
{
    Run(600);
    for (const PlayerIndex i : {3, 7, 9, 13, 16, 20})
        for (PlayerSkill& skill : Player(i).Skills())
            skill.OnActive();
    match->AdvanceTimeTarget();
    match->PreTick();
    // Taken in the middle of a tick, after PreTick, so finish starts with the Tick that belongs to
    // it. The outbox is compared too, because messages sent after the snapshot have to be
    // withdrawn by the restore.
    match->TakeSnap();
    const auto finish = [&](bool looks) {
        match->AdvanceTimeTarget();
        match->Tick();
        for (int i = 0; i < 300; ++i) {
            Run(1);
            // In the second run skills are asked whether they are ready. If such a question
            // changed any state, the check values would differ.
            for (PlayerIndex player = 0; looks && player < kMostPlayers; ++player)
                (void)Player(player).Skills().front().IsReady();
        }
        return std::pair(match->CheckValue(), match->outbox.Mark());
    };
    const uint64_t mark = match->outbox.Mark();
    const auto first = finish(false);
    match->RestoreSnap(true);
    EXPECT_EQ(match->outbox.Mark(), mark);
    EXPECT_EQ(finish(true), first);
}

/// Each ability of the demonstration, started and then given its moment.
TEST_F(AbilityTest, DemonstrationAbilitiesDoWhatTheirFilesSay)
{
    const auto loses = [this](PlayerIndex player) {
        // The stamina is stored when loses is called, so it has to be called right before the
        // event whose damage is to be seen.
        return [this, player, before = Player(player).Stamina()] { return Player(player).Stamina() < before; };
    };
    const auto has = [this](PlayerIndex player, int32_t buff) { return Player(player).Effects().HasBuff(buff); };
    const auto raise = [this](SkillTrigger trigger, SpecialMove move = SpecialMove::None) {
        match->events.Dispatch(
            {.trigger = trigger, .player = kStriker, .other = kOpponent, .move = move, .action = PlayerAction::Shot});
    };
    MatchPlayer& striker = Player(kStriker);
    Pose(kMate, {190000, 50000, 0});
    Pose(kOpponent, {240000, 45000, 0});
    // Deques, because the abilities stay active while more are added and so mustn't move in
    // memory.
    std::deque<PlayerSkill> skills;
    std::deque<PlayerTechnique> techniques;
    // An activated skill has to report that it isn't ready, which shows that its cooldown has
    // started.
    const auto startSkill = [&](int32_t id, MatchPlayer& player) {
        skills.emplace_back(player, id).ResetForRecording(); // without the first cooldown
        skills.back().OnActive();
        EXPECT_FALSE(skills.back().IsReady()) << id;
    };

    startSkill(1001, striker);
    EXPECT_TRUE(has(kStriker, 101));
    raise(SkillTrigger::OwnBehavior);
    EXPECT_LT(match->TeamAt(0).KeeperDamage(), 0);

    startSkill(1002, striker);
    // The mate is 1 m from the striker and gets the buff. Player 2 is still parked at the other
    // end of the pitch and gets none.
    EXPECT_TRUE(has(kStriker, 102) && has(kMate, 102) && !has(2, 102));
    Player(kMate).GetPlayerData().FatigueFactorInv = 0.5_fix;
    raise(SkillTrigger::PasssSccess);
    EXPECT_GT(Player(kMate).Stamina(), 0.5_fix);

    startSkill(1003, striker);
    EXPECT_TRUE(has(kStriker, 103));
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::PowerDribble);
    raise(SkillTrigger::BodyCollision);
    EXPECT_GT(Player(kOpponent).ContestBonus(), 0);
    EXPECT_LT(striker.ContestBonus(), 0);

    startSkill(1004, striker);
    EXPECT_TRUE(has(2, 104) && has(3, 104));
    std::function<bool()> isHurt = loses(kOpponent);
    raise(SkillTrigger::DefenseSccess);
    EXPECT_TRUE(isHurt());

    // For this skill the opponent has the ball. Its damage comes with the skill's tick and not
    // with the start, so the stamina is stored in between. Afterwards the ball goes back to the
    // striker for the skills that follow.
    State(*match).BallOwner = kOpponent;
    startSkill(1005, striker);
    EXPECT_TRUE(has(kOpponent, 201));
    isHurt = loses(kOpponent);
    skills.back().Tick();
    EXPECT_TRUE(isHurt());
    State(*match).BallOwner = kStriker;

    startSkill(1006, Player(0));
    EXPECT_TRUE(has(0, 105));

    startSkill(995, striker);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::CrossOver);
    startSkill(996, striker);
    EXPECT_EQ(striker.SpecialMoveValue(), 500);
    // The touch passes the effect on from the player to the ball: his special move ends and the
    // ball carries one skill. The opponent loses stamina when he then gets to the ball.
    raise(SkillTrigger::TouchBall, SpecialMove::PowerShot);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::None) << "its kick ends it";
    EXPECT_EQ(match->ball.State().skills.size(), 1);
    isHurt = loses(kOpponent);
    match->ball.CanTouchBall(Player(kOpponent), true);
    EXPECT_TRUE(isHurt());

    const std::pair<int32_t, SpecialMove> kMoves[] = {{997, SpecialMove::ThroughPass},
                                                      {999, SpecialMove::HighPass},
                                                      {2001, SpecialMove::SwervingShot},
                                                      {2002, SpecialMove::CrossOver},
                                                      {2003, SpecialMove::PowerSliding}};
    for (const auto& [id, move] : kMoves) {
        techniques.emplace_back(striker, id).ResetForRecording();
        techniques.back().Activate();
        EXPECT_EQ(striker.ActiveSpecialMove(), move) << id;
        // The moves up to 2001 come with a value, 2002 and 2003 without one.
        EXPECT_EQ(striker.SpecialMoveValue() > 0, id < 2002) << id;
    }
    EXPECT_GT(Player(kOpponent).SkillCooldownUntil(), match->PlayingTime()) << "2002 lets him stand";
    isHurt = loses(kOpponent);
    raise(SkillTrigger::DefenseSccess);
    EXPECT_TRUE(isHurt() && has(kOpponent, 202)) << "2003 rattles him";

    PlayerTechnique& charge = techniques.emplace_back(striker, 998);
    charge.ResetForRecording();
    // This technique isn't activated by hand but answers the collision itself. The first one does
    // nothing; after the side's momentum has risen to 1.2 the same event does damage and starts
    // the cooldown.
    isHurt = loses(kOpponent);
    raise(SkillTrigger::BodyCollisionSP);
    EXPECT_FALSE(isHurt()) << "his side isn't on top";
    State(match->TeamAt(0)).momentum = 1.2_fix;
    raise(SkillTrigger::BodyCollisionSP);
    EXPECT_TRUE(isHurt());
    EXPECT_FALSE(charge.IsReady()) << "once in a while only";

    std::deque<TeamStrategySkill> strategies;
    // Strategies belong to the team, but are started with a player, here the striker, and a power
    // of 200. 3001 waits for his next touch of the ball, while 3002 and 3003 show their effect at
    // once, so there the stamina is set or stored before the start.
    const auto startStrategy = [&](int32_t id) {
        strategies.emplace_back(match->TeamAt(0), id).ActivateWith(striker, 200);
    };
    isHurt = loses(12);
    startStrategy(3001);
    raise(SkillTrigger::TouchBall);
    EXPECT_TRUE(isHurt());
    EXPECT_EQ(match->ball.State().ModelSourcePlayer, kStriker);
    Player(2).GetPlayerData().FatigueFactorInv = 0.5_fix;
    startStrategy(3002);
    EXPECT_GT(Player(2).Stamina(), 0.5_fix);
    isHurt = loses(kOpponent);
    startStrategy(3003);
    EXPECT_TRUE(isHurt());
    EXPECT_FALSE(match->TeamAt(1).Routines().State().buffs.empty());
}

} // namespace
