/*
 * Follows abilities from activation through their active time and cooldown until they are ready
 * again. The tests give players abilities made of small event descriptions, raise triggers through
 * the match's event dispatcher and read how often the events have fired. Time is moved by writing
 * the playing time directly, so limits can be checked to the tick. Further tests make sure that
 * endless chains and extreme values don't stop the match and that a rollback leads to the same
 * result.
 */
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

TEST_F(AbilityTest, TemporaryEventsFireOnlyAsOftenAsAllowed)
{
    // Condition 5 makes an event temporary. Condition 15 lets it fire three times instead of once.
    TestAbility& ability =
        Give(kStriker, On(SkillTrigger::Active, "") +
                           On(SkillTrigger::GoalEvent, Condition(5) + Action(49, "ActionValue='1'")) +
                           On(SkillTrigger::GoalEvent, Condition(5) + Condition(15, "3")));
    const auto raise = [&](int times) {
        for (int i = 0; i < times; ++i)
            match->events.Dispatch({.trigger = SkillTrigger::GoalEvent, .player = kMate});
        // The runs are in the order of the events: 0 is the empty Active event, 1 and 2 are the
        // temporary ones. ResetSituation sets their counts back to 0, and they don't fire again
        // until the next activation.
        return std::pair(ability.State().eventRuns[1].FireCount, ability.State().eventRuns[2].FireCount);
    };
    EXPECT_EQ(raise(1), std::pair(0, 0)) << "not active yet";
    ability.OnActive();
    EXPECT_EQ(raise(5), std::pair(1, 3));
    ability.ResetSituation();
    EXPECT_EQ(raise(5), std::pair(0, 0)) << "temporary events stop at a restart, though the ability is still active";
    State(*match).playingTime = 30000;
    ability.Tick();
    EXPECT_FALSE(ability.IsActiveTimeRunning());
    EXPECT_TRUE(ability.IsReady());
    ability.OnActive();
    EXPECT_FALSE(ability.IsReady());
    EXPECT_EQ(ability.CooldownRemainingRatio(), 1);
    EXPECT_EQ(raise(5), std::pair(1, 3));
}

TEST_F(AbilityTest, IsReadyWhenItsCooldownIsOver)
{
    auto& now = State(*match).playingTime;
    now = 0;
    TestAbility ability(Player(kStriker), On(SkillTrigger::Active, ""), {.initCooldown = 10000, .cooldown = 30000});
    const auto isReadyAt = [&](uint64_t ms) {
        now = ms;
        return ability.IsReady();
    };
    const auto ratioAt = [&](uint64_t ms) {
        now = ms;
        return ability.CooldownRemainingRatio();
    };
    EXPECT_EQ(ratioAt(5000), 0.5f);
    EXPECT_FALSE(isReadyAt(9990));
    EXPECT_TRUE(isReadyAt(10000));
    // The cooldown counts from the activation: 12000 + 30000 = 42000. At 27000 there are 15000 of
    // the 30000 ms left, hence 0.5. The wait before the first use is the shorter initCooldown.
    now = 12000;
    ability.OnActive();
    EXPECT_EQ(ratioAt(27000), 0.5f);
    EXPECT_FALSE(isReadyAt(41990));
    EXPECT_TRUE(isReadyAt(42000));
}

TEST_F(AbilityTest, CooldownsAreLongerInEasyMatches)
{
    // The expected times are 25000 * (2 - difficulty): 1.75 gives 43750, 1.5 gives 37500 and 0.5
    // gives 12500. This concerns the opponents; the striker's cooldown stays at 25000.
    const std::pair<SFix, int32_t> kCooldowns[] = {{0.25_fix, 43750}, {0.5_fix, 37500}, {1.5_fix, 12500}};
    for (const auto& [difficulty, ms] : kCooldowns) {
        State(*match).difficulty = difficulty;
        EXPECT_EQ(PlayerSkill(Player(kOpponent), 1001).Profile().cooldown, ms);
        EXPECT_EQ(PlayerSkill(Player(kStriker), 1001).Profile().cooldown, 25000);
    }
}

TEST_F(AbilityTest, NeedsARowInTheTable)
{
    // The file is there and holds an event, so the empty list below is due to the missing row.
    AbilityFiles().Add("TechEvent_1.xml", "<Ability>" + On(SkillTrigger::Active, "") + "</Ability>");
    ConfigMgr::Instance().UnLoadConfigXML();
    EXPECT_TRUE(PlayerTechnique(Player(kStriker), 1).State().eventRuns.empty());
}

TEST_F(AbilityTest, PeriodicEventsComeInEveryThirdTick)
{
    const TestAbility& ability = Give(kStriker, On(SkillTrigger::AtkDefState, ""));
    const auto firingTicks = [&] {
        std::vector<int> ticks;
        for (int tick = 1; tick <= 9; ++tick) {
            const int32_t before = ability.State().eventRuns[0].FireCount;
            match->events.Tick();
            if (ability.State().eventRuns[0].FireCount > before) ticks.push_back(tick);
        }
        return ticks;
    };
    EXPECT_EQ(firingTicks(), (std::vector{3, 6, 9}));
    // After nine ticks the phase is back at its start and would give 3, 6, 9 again. The reset lets
    // the very next tick fire, hence 1, 4, 7.
    match->events.ResetTickPhase();
    EXPECT_EQ(firingTicks(), (std::vector{1, 4, 7}));
}

TEST_F(AbilityTest, EndlessChainsAreCut)
{
    // The first two raise their own trigger, 25, again. With the others, each change of stamina causes the next one.
    const std::string looping = On(SkillTrigger::Active, "") + On(SkillTrigger::RageInspect, "", 25);
    // Both events answer the trigger that both raise, so the firings double with each step: 2, 4,
    // 8 and so on. That is why the time is checked as well as the message.
    const std::string doubling = On(SkillTrigger::RageInspect, "", 25) + On(SkillTrigger::RageInspect, "", 25);
    const std::string hurt = On(SkillTrigger::RageChange, Action(8, "ActionValue='1|3|18' Value1='1|202|-50'"));
    const std::string heal = On(SkillTrigger::RageChange, Action(8, "ActionValue='1|1|1' Value1='1|202|50'"));
    for (const auto& [strikersEvents, opponentsEvents] :
         {std::pair(looping, std::string()), {doubling, ""}, {hurt, heal}}) {
        Give(kStriker, strikersEvents);
        if (!opponentsEvents.empty()) Give(kOpponent, opponentsEvents);
        engine::LogCapture log;
        const auto start = std::chrono::steady_clock::now();
        const RageChange change[] = {{kStriker, -1}};
        match->events.Dispatch(
            {.trigger = opponentsEvents.empty() ? SkillTrigger::RageInspect : SkillTrigger::RageChange,
             .changes = change});
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(50)); // 1 ms on an idle machine
        EXPECT_TRUE(log.Contains("endless chain"));
        // The abilities stay in the list, but without an owner they no longer answer in the next
        // round.
        for (TestAbility& ability : abilities)
            State(ability).owner = kNobody;
    }
}

TEST_F(AbilityTest, ExtremeValuesAreHarmless)
{
    const char* const kLists[] = {"", "1", "0|0", "2147483647|-2147483648|2147483647|2147483647|2147483647|999999",
                                  "-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1|-1"};
    engine::LogCapture log;
    for (const std::string list : kLists) {
        std::string events;
        for (int kind = 0; kind < 57; ++kind) {
            events += On(SkillTrigger::PiercedEvent, Condition(kind, list));
            if (kind == 54) continue; // starts other techniques
            events += On(SkillTrigger::PiercedEvent,
                         Action(kind, "ActionValue='" + list + "' Value1='" + list + "' Value2='" + list + "'"));
        }
        Give(kStriker, events);
    }
    EXPECT_GT(log.Lines().size(), 50u);
    // No expectation follows: the test passes if the match survives this event and 30 more ticks.
    match->events.Dispatch({.trigger = SkillTrigger::PiercedEvent, .player = kOpponent});
    Run(30);
}

/// Covers abilities that start, hurt, heal, end and cool down.
TEST_F(AbilityTest, AbilitiesRollBackIdentically)
{
    Run(600);
    for (const PlayerIndex i : {3, 7, 9, 13, 16, 20})
        for (PlayerSkill& skill : Player(i).Skills())
            skill.OnActive();
    match->AdvanceTimeTarget();
    match->PreTick();
    match->TakeSnap();
    // The snapshot is taken between PreTick and Tick, so finish first completes that tick before
    // it runs whole ones. The second run also asks for cooldowns. Equal results thus show both
    // that the snapshot is complete enough and that asking changes nothing.
    const auto finish = [&](bool asksForCooldowns) { // which mustn't change anything
        match->AdvanceTimeTarget();
        match->Tick();
        for (int i = 0; i < 300; ++i) {
            Run(1);
            for (PlayerIndex player = 0; asksForCooldowns && player < kMaxPlayers; ++player)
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

} // namespace
