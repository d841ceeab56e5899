/*
 * Checks the conditions of abilities by giving the striker an ability with one condition, raising
 * an event and looking whether the ability's action ran. Holds does this for a single condition.
 * The first test runs it over a table of values that should pass or fail, and then over conditions
 * that depend on changing state. The second test controls the random numbers to find the exact
 * limit of a chance. Each test uses one match throughout, so state set for one check also applies
 * to the later ones.
 */
#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

class ConditionTest : public AbilityTest {
protected:
    /// Returns whether an active ability of the striker with this condition reacts to the event. `change` can modify
    /// its state first.
    bool Holds(int condition, const std::string& values, const MatchEvent& event,
               const std::function<void(AbilityState&)>& change = {})
    {
        // Action 11 sets eventFrameCount.
        TestAbility& ability =
            Give(kStriker, On(event.trigger, Condition(condition, values) + Action(11, "ActionValue='77'")));
        AbilityState& state = State(ability);
        // The table relies on these times. With the clock at 20000 the activation is 5000 ago, so
        // condition 13 holds with 6000 and fails with 4000, and condition 14 does the opposite.
        state.activationTime = 15000;
        state.activeUntil = 30000;
        state.areTemporaryEventsOn = true;
        // Must differ from 77: the action writes 77, so finding it after the dispatch proves that
        // the condition let the event through.
        state.eventFrameCount = 3;
        // Runs after the defaults so that it can override them, and before the dispatch so that
        // the condition sees the change.
        if (change) change(state);
        match->events.Dispatch(event);
        // Without this, abilities from earlier calls would react to the events of later ones.
        // Those with condition 23 would then also use up random numbers that the next check counts
        // on.
        state.owner = kNobody; // no longer reacts to events
        return state.eventFrameCount == 77;
    }
};

TEST_F(ConditionTest, HoldsOnlyWhenItShould)
{
    const MatchEvent shot = {.trigger = SkillTrigger::OwnBehavior, .player = kStriker, .action = PlayerAction::Shot};
    const MatchEvent pass = {
        .trigger = SkillTrigger::OtherBehavior, .player = kMate, .action = PlayerAction::ShortPass};
    const MatchEvent touch = {.trigger = SkillTrigger::TouchBall, .player = kStriker, .move = SpecialMove::PowerShot};
    const MatchEvent collision = {.trigger = SkillTrigger::BodyCollision, .player = kStriker, .other = kOpponent};
    const MatchEvent end = {.trigger = SkillTrigger::SkillEnd, .player = kStriker, .skill = 1001};
    const RageChange loss[] = {{kOpponent, -20}}, ownLoss[] = {{kStriker, -20}};
    const MatchEvent change = {.trigger = SkillTrigger::RageChange, .player = kStriker, .changes = loss};
    const MatchEvent effort = {.trigger = SkillTrigger::RageChange, .player = kStriker, .changes = ownLoss};
    RoutineActivation activation = {.team = 0, .poolGroup = 101, .kind = BehaviorKind::Shot};
    activation.participants = {kMate, kStriker};
    const MatchEvent routine = {.trigger = SkillTrigger::RoutineActivated, .routine = &activation};

    // One setup serves all rows of the table, so a change here can affect several of them. Area 5,
    // for example, is why condition 3 holds with 5|6 and fails with 6, and buff 101 is why
    // condition 39 holds with 101 but not with 102.
    State(Player(kStriker)).pitchArea = 5;
    State(Player(kMate)).pitchArea = 8;
    match->TeamAt(0).SetPassReceiver(&Player(kMate));
    State(match->TeamAt(0)).momentum = 1.2_fix;
    State(match->ball).now.velocity = {150000, 0, 0};
    State(*match).scoringTeamIndex = 0;
    State(*match).assistCandidate = kOpponent;
    State(Player(kOpponent).Skills().front()).activeUntil = 30000;
    Player(kStriker).Effects().AddBuff(101, Player(kStriker), 1, 0);
    match->TeamAt(0).GetTeamData().LastGoalTime = 16000;

    // An empty string isn't null: condition 99 is run with one and has to fail. For condition 15
    // the value limits how often the event may run, so 1 lets it run and 0 doesn't. Condition 23
    // takes a chance in percent and uses -1 to fail, because a draw equal to the chance still
    // counts.
    const struct {
        // A SkillCondition. SkillConditions.cpp explains the values.
        int condition;
        const char *holds, *fails; // values with which the condition holds or fails; null if there are none
        // Refers to one of the events above instead of holding a copy, so they have to outlive the
        // table.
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
        {47, "2|1|1|10", "1|1|1|10", effort},
        {48, "0", "1", shot},
        {49, "", nullptr, shot},
        {50, "0", "5", shot},
        {51, "0", "5", collision},
        {52, "10|0", "3|0", shot},
        {53, "1|0|1001", "1|0|1002", end},
        {99, nullptr, "", shot},
    };
    for (const auto& test : kCases) {
        // A null pointer passes at once, without creating an ability. The && below does the same
        // for values that should fail.
        EXPECT_TRUE(!test.holds || Holds(test.condition, test.holds, test.event)) << test.condition;
        EXPECT_FALSE(test.fails && Holds(test.condition, test.fails, test.event)) << test.condition;
    }

    // These conditions depend on the ability or its player, not on values.
    EXPECT_TRUE(Holds(2, "", shot));
    // 20001 is one past the clock, so the cooldown still runs. The 19999 below is one before it,
    // so the active time is over.
    EXPECT_FALSE(Holds(2, "", shot, [](AbilityState& state) { state.cooldownEnd = 20001; }));
    EXPECT_TRUE(Holds(5, "", shot));
    EXPECT_FALSE(Holds(5, "", shot, [](AbilityState& state) { state.activeUntil = 19999; }));
    EXPECT_TRUE(Holds(1, "0|0", shot));
    EXPECT_TRUE(Holds(54, "", shot));
    // From here on the changes stay and add up. Condition 9 still holds further down, which shows
    // that neither low stamina nor Silent keeps the striker from reacting to events as such.
    Player(kStriker).GetPlayerData().FatigueFactorInv = 0.05_fix; // stamina; the ability needs more
    EXPECT_FALSE(Holds(1, "0|0", shot));
    Player(kStriker).GetPlayerData().SetStat(PlayerStat::Silent, 1, false); // blocks the striker's abilities
    EXPECT_FALSE(Holds(54, "", shot));
    State(*match).ballOwner = kOpponent;
    EXPECT_TRUE(Holds(9, "1|6", shot));
    EXPECT_FALSE(Holds(9, "1|4", shot));
    State(*match).isBallInPlay = false;
    EXPECT_TRUE(Holds(30, "1", shot));
    // Nothing else changes between the two checks, so this flag alone makes the condition fail.
    State(match->TeamAt(0)).hasUserControl = true;
    EXPECT_FALSE(Holds(30, "1", shot)) << "a user may control the player again when play resumes";
}

TEST_F(ConditionTest, ChancesFollowAnAttribute)
{
    // Returns the first number that follows a seed, as a raw value where 65536 is 1.
    const auto draw = [](uint32_t seed) {
        FixMath::SharedRandom().SetState(seed);
        return SFix::Random(0, 1).rawValue;
    };
    const MatchEvent shot = {.trigger = SkillTrigger::OwnBehavior, .player = kStriker, .action = PlayerAction::Shot};
    // Tries one seed after another until the first number drawn is exactly this one, so the search
    // ends only if such a seed exists. The trial draw has moved the generator on. The seed is
    // therefore set again, and the condition gets the wanted number.
    const auto holdsWhenDrawn = [&](int64_t luck) {
        uint32_t seed = 1;
        while (draw(seed) != luck)
            ++seed;
        FixMath::SharedRandom().SetState(seed);
        return Holds(23, "20|5|30", shot); // 20 percent, and more or less depending on attribute 5 (TechCurve)
    };
    PlayerData& data = Player(kStriker).GetPlayerData();
    // 20 percent of 65536 is 13107.2, so 13107 is the limit while the attribute is 0.9. A tenth
    // less or more moves it by 3880, to 9227 or 16987.
    const std::pair<SFix, int64_t> kChances[] = {{0.8_fix, 9227}, {0.9_fix, 13107}, {1, 16987}};
    for (const auto& [property, chance] : kChances) {
        // SetStat gets the difference from the present value, for example about 0.1 on the way
        // from 0.8 to 0.9.
        data.SetStat(PlayerStat::TechCurve, property - data.GetStat(PlayerStat::TechCurve, true), false);
        EXPECT_TRUE(holdsWhenDrawn(chance)) << chance;
        // The limit itself still counts: with 0.9, drawing 13107 holds and 13108 fails.
        EXPECT_FALSE(holdsWhenDrawn(chance + 1)) << chance;
    }

    // A strategy can have a chance to begin even before it has a player.
    const MatchEvent kickOff = {.trigger = SkillTrigger::CenterKickOff};
    TestAbility& strategy = abilities.emplace_back(Player(kStriker), On(kickOff.trigger, Condition(23, "100|0|0")),
                                                   AbilityProfile{.kind = SkillKind::TeamStrategy});
    // In Holds, an ability without an owner stops reacting. A team strategy must still run its
    // event here.
    State(strategy).owner = kNobody;
    match->events.Dispatch(kickOff);
    EXPECT_EQ(strategy.State().eventRuns[0].FireCount, 1);

    // No random number is drawn if another condition fails anyway.
    Give(kStriker, On(shot.trigger, Condition(31, "0|0|0") + Condition(23, "20|5|30")));
    // Comparing the state reveals even a draw whose result is ignored. The abilities from the
    // checks above have no owner any more, so they can't disturb it.
    FixMath::SharedRandom().SetState(5);
    match->events.Dispatch(shot);
    EXPECT_EQ(FixMath::SharedRandom().GetState(), 5u);
}

} // namespace
