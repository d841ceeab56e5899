/*
 * Tests how buffs on a player stack, push each other out and end, and how a link between
 * team-mates catches an opponent. The tests move the playing time or the counts of attacks forward
 * by hand and then call Tick, which makes the effects follow. Several rewrite rows of the buff
 * table through const_cast to create a special case, and do so before the code that reads the row
 * runs.
 */
#include "data/MatchData.h"
#include "engine/Log.h"
#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

TEST_F(AbilityTest, BuffsStackAndReplaceEachOther)
{
    MatchPlayer& player = Player(kStriker);
    const SFix before = player.GetPlayerData().GetStat(PlayerStat::TechShot, false);
    for (int i = 0; i < 4; ++i)
        player.Effects().AddBuff(101, player, 1, 0); // stacks only three times
    State(*match).playingTime += 10;
    player.Effects().Tick();
    const SFix added = player.GetPlayerData().GetStat(PlayerStat::TechShot, false) - before;
    // Multiplies one rounded stack by three. A tenth is 6553.6 in units of 65536 and has to be
    // rounded, so 30/100 rounded once would differ slightly.
    EXPECT_EQ(added, SFix::FromRatio(10, 100) * 3);
    // The buffs are over by now, and the attribute must return to exactly its old value, with
    // nothing left over from rounding.
    State(*match).playingTime += 8000;
    player.Effects().Tick();
    player.Effects().Tick();
    EXPECT_EQ(player.GetPlayerData().GetStat(PlayerStat::TechShot, false), before);

    for (const int32_t buff : {101, 201}) // a helpful and a harmful one
        player.Effects().AddBuff(buff, player, 1, 0);
    // Removes the harmful buff, leaves the helpful one and keeps new harmful ones away for 500.
    player.Effects().CleanseAndImmunize(500);
    EXPECT_TRUE(player.Effects().HasBuff(101) && !player.Effects().HasBuff(201));
    player.Effects().AddBuff(201, player, 1, 0);
    EXPECT_FALSE(player.Effects().HasBuff(201));
    // At exactly 500 the protection is already over.
    State(*match).playingTime += 500;
    player.Effects().AddBuff(201, player, 1, 0);
    EXPECT_TRUE(player.Effects().HasBuff(201));
}

TEST_F(AbilityTest, AFullGroupDropsItsOldestBuff)
{
    MatchPlayer& player = Player(kStriker);
    PlayerEffects& effects = player.Effects();
    const auto setPriority = [this](int32_t buff, int32_t priority) {
        // Changes the row that the match itself reads, so the next AddBuff goes by the new
        // priority.
        const_cast<Config::PlayerBuffDefine*>(match->skillConstants.FindBuff(buff)->row)->BuffGroupPriority = priority;
    };
    ASSERT_TRUE(effects.HasBuff(2)) << "from the tactic of the player's team";
    // The group has room for two, so 1 joins 2 without pushing it out.
    effects.AddBuff(1, player, 1, 0);
    EXPECT_TRUE(effects.HasBuff(2));
    setPriority(3, 0);
    effects.AddBuff(3, player, 1, 0);
    EXPECT_FALSE(effects.HasBuff(3)) << "it matters less than the others";
    // With this priority the same buff gets in. Since the group still holds only two, 2 has to go,
    // as it was there before 1.
    setPriority(3, 1);
    effects.AddBuff(3, player, 1, 0);
    EXPECT_TRUE(effects.HasBuff(1) && effects.HasBuff(3));
    EXPECT_FALSE(effects.HasBuff(2));

    auto& row = const_cast<Config::PlayerBuffDefine&>(*match->skillConstants.FindBuff(2)->row);
    // Has to be a copy, since row refers to the table entry that the next lines change.
    const Config::PlayerBuffDefine original = row;
    row.BuffGroupStack = 1;
    // The raised priority doesn't help buff 2 into a group that is already over its limit.
    row.BuffGroupPriority = 2;
    effects.AddBuff(2, player, 1, 0);
    EXPECT_FALSE(effects.HasBuff(2)) << "the group may hold one buff but has two";
    row = original;
}

TEST_F(AbilityTest, ExpiredBuffsFadeAndRemovedOnesVanish)
{
    MatchPlayer& player = Player(kStriker);
    auto& row = const_cast<Config::PlayerBuffDefine&>(*match->skillConstants.FindBuff(105)->row);
    // Gives the buff an effect to show, so that its end leaves an entry in the outbox.
    row.EffectPrefab = "Fx";
    row.BuffPropTime = {0, 0, 0};
    row.BuffPropTurn = {1, 2}; // ends after two attacks by either side
    // In the first round the buff runs out, which stops its effect. In the second it is removed
    // early, which deletes the effect.
    for (const EffectRecordOp end : {EffectRecordOp::Stop, EffectRecordOp::Delete}) {
        player.Effects().AddBuff(105, player, 1, 0);
        State(*match).playingTime += 10;
        player.Effects().Tick();
        ASSERT_TRUE(player.Effects().HasBuff(105));
        const uint64_t before = match->outbox.Mark();
        // Empties the outbox, so that what is taken below comes only from the end of the buff.
        match->outbox.Take(before, [](const OutboxEntry&) {});
        // The comparison adds 1 or 0. In the first round each side gains an attack, which makes
        // the two that the buff waits for. In the second nothing is added, and RemoveBuff ends the
        // buff instead.
        for (int32_t& rounds : State(match->data).attackRounds)
            rounds += end == EffectRecordOp::Stop;
        end == EffectRecordOp::Stop ? player.Effects().Tick() : player.Effects().RemoveBuff(105);
        EXPECT_FALSE(player.Effects().HasBuff(105));
        match->outbox.Take(match->outbox.Mark(),
                           [&](const OutboxEntry& entry) { EXPECT_EQ(std::get<EffectShown>(entry).op, end); });
        // Exactly one entry must have been added. Without this check an empty outbox would pass,
        // because the lambda above would never run.
        EXPECT_EQ(match->outbox.Mark(), before + 1);
    }
    row.BuffPropTurn = {3, 1}; // ends after an attack by the opponents
    player.Effects().AddBuff(105, player, 1, 0);
    State(*match).playingTime += 10;
    // The attack of the striker's own side comes first and must leave the buff alone.
    for (const int32_t side : {0, 1}) {
        ++State(match->data).attackRounds[side];
        player.Effects().Tick();
        EXPECT_EQ(player.Effects().HasBuff(105), side == 0);
    }
}

TEST_F(AbilityTest, ABuffKeepsTheValidPartsOfItsRow)
{
    auto& row = *const_cast<Config::PlayerBuffDefine*>(match->skillConstants.FindBuff(2)->row);
    const Config::PlayerBuffDefine original = row;
    engine::LogCapture log;
    const auto attributes = [&] {
        // Builds the constants anew from the tables, so each call sees the edited row and logs its
        // mistakes again. That is why the wrong PropTransform counts in both calls.
        return SkillConstants(match->constants, match->data).FindBuff(2)->properties.size();
    };
    row.PropTransform = {1, 2}; // ignored: it needs four numbers
    EXPECT_EQ(attributes(), 2);
    row.BuffPropVal.pop_back(); // now an attribute has no value, so the attributes are ignored as well
    EXPECT_EQ(attributes(), 0);
    EXPECT_EQ(log.Lines().size(), 3); // one mistake the first time, two the second
    row = original;
}

/// A link between two team-mates catches an opponent who runs through it with the ball.
TEST_F(AbilityTest, LinksCatchOpponents)
{
    TestAbility& ability = Give(kStriker, On(SkillTrigger::LineCollision, Action(32, "ActionValue='201'")));
    PlayerEffects& effects = Player(kStriker).Effects();
    State(*match).ballOwner = kOpponent;
    State(*match).lastTouchTeamIndex = 1;
    State(match->TeamAt(1)).lastToucher = kOpponent;
    PlacePlayer(kMate, {300000, 34000, 0});
    effects.AddTeammateLinkEffect("Fx", 3000, &Player(kMate));
    // A link that is 800 old still catches nobody, but at 810 it does. The catch also uses it up.
    State(*match).playingTime += 800;
    effects.Tick();
    EXPECT_EQ(ability.State().eventRuns[0].FireCount, 0) << "a new link is inactive at first";
    State(*match).playingTime += 10;
    effects.Tick();
    EXPECT_EQ(ability.State().eventRuns[0].FireCount, 1);
    EXPECT_TRUE(Player(kOpponent).Effects().HasBuff(201));
    EXPECT_TRUE(effects.State().links.empty());

    // Moves the opponent out of the way, so that the second link lasts until its time is up: it
    // still exists at 2990 and is gone at 3000.
    PlacePlayer(kOpponent, {450000, 0, 0});
    effects.AddTeammateLinkEffect("Fx", 3000, &Player(kMate));
    State(*match).playingTime += 2990;
    effects.Tick();
    EXPECT_EQ(effects.State().links.size(), 1);
    State(*match).playingTime += 10;
    effects.Tick();
    EXPECT_TRUE(effects.State().links.empty());
}

} // namespace
