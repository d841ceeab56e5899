/*
 * Plays the demonstration abilities through one long match: skills first, then techniques, then
 * team strategies. Each is set up for a player or team, and where it waits for something, an event
 * is raised or a tick is run. The results show up as buffs, stamina, special moves or state of the
 * ball. Ball owner, momentum and stamina carry over from one ability to the next, so the order of
 * the steps matters.
 */
#include "match/skills/AbilityTest.h"

using namespace drevan;

namespace {

/// Starts each demonstration ability, and then raises the event that it waits for. Abilities have the numbers of their
/// files in content/abilities, and buffs (101 to 202) those of their rows in PlayerBuff.csv.
TEST_F(AbilityTest, DemonstrationAbilitiesDoWhatTheirFilesSay)
{
    // Notes the stamina at the time of this call and compares it when the result is called. It has
    // to be called right before the step that should hurt the player, or an earlier loss would
    // count as well.
    const auto loses = [this](PlayerIndex player) {
        return [this, player, before = Player(player).Stamina()] { return Player(player).Stamina() < before; };
    };
    const auto has = [this](PlayerIndex player, int32_t buff) { return Player(player).Effects().HasBuff(buff); };
    // The striker is the player of each event and the opponent the other one. Who has the ball
    // isn't part of the event and is set through ballOwner.
    const auto raise = [this](SkillTrigger trigger, SpecialMove move = SpecialMove::None) {
        match->events.Dispatch(
            {.trigger = trigger, .player = kStriker, .other = kOpponent, .move = move, .action = PlayerAction::Shot});
    };
    MatchPlayer& striker = Player(kStriker);
    PlacePlayer(kMate, {190000, 50000, 0});
    PlacePlayer(kOpponent, {240000, 45000, 0});
    // A deque doesn't move its elements when it grows at the end, so references such as charge
    // below stay valid. The abilities also live until the test ends instead of being replaced by
    // the next one.
    std::deque<PlayerSkill> skills;
    std::deque<PlayerTechnique> techniques;
    const auto startSkill = [&](int32_t id, MatchPlayer& player) {
        skills.emplace_back(player, id).ResetForRecording(); // without the first cooldown
        skills.back().OnActive();
        EXPECT_FALSE(skills.back().IsReady()) << id;
    };

    startSkill(1001, striker);
    EXPECT_TRUE(has(kStriker, 101));
    raise(SkillTrigger::OwnBehavior);
    EXPECT_LT(match->TeamAt(0).DamageToKeeper().Total(), 0);

    startSkill(1002, striker);
    EXPECT_TRUE(has(kStriker, 102) && has(kMate, 102) && !has(2, 102));
    // Half stamina leaves room for a rise. The event names the striker as usual, so the mate is
    // made the owner of the ball before it is raised.
    Player(kMate).GetPlayerData().FatigueFactorInv = 0.5_fix;
    State(*match).ballOwner = kMate;
    raise(SkillTrigger::PasssSccess);
    EXPECT_GT(Player(kMate).Stamina(), 0.5_fix);
    State(*match).ballOwner = kStriker;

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

    // The opponent has the ball when skill 1005 starts, and gets its buff.
    State(*match).ballOwner = kOpponent;
    startSkill(1005, striker);
    EXPECT_TRUE(has(kOpponent, 201));
    isHurt = loses(kOpponent);
    // This loss comes from a tick of the skill, without an event.
    skills.back().Tick();
    EXPECT_TRUE(isHurt());
    // The same event is raised twice. Without a user the move outlasts the end of the animation,
    // but once a user controls the striker it ends.
    raise(SkillTrigger::AnimationEnd, SpecialMove::Pressure);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::Pressure);
    match->AttachUserInputs();
    match->TeamAt(0).UserSlots().front().SwitchTo(kStriker);
    raise(SkillTrigger::AnimationEnd, SpecialMove::Pressure);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::None) << "a user steers the player again after one run";
    State(*match).ballOwner = kStriker;

    startSkill(1006, Player(0));
    EXPECT_TRUE(has(0, 105));
    Player(0).GetPlayerData().FatigueFactorInv = 0.5_fix;
    // These calls make up a save and belong in this order: the opponent starts it, player 0 is
    // named next, and the corner, without a player, comes last.
    match->StartSaveCredit(Player(kOpponent));
    match->UpdateSaveCredit(&Player(0), SetPieceType::None);
    match->UpdateSaveCredit(nullptr, SetPieceType::Corner);
    EXPECT_GT(Player(0).Stamina(), 0.5_fix) << "after a save";

    startSkill(995, striker);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::CrossOver);
    raise(SkillTrigger::AnimationBegin, SpecialMove::CrossOver);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::None) << "the move works only once";
    startSkill(996, striker);
    EXPECT_EQ(striker.SpecialMoveValue(), 500);
    // The touch ends the move, but the ball then carries one skill. The opponent loses stamina
    // through the CanTouchBall call below, so that call does more than answer a question.
    raise(SkillTrigger::TouchBall, SpecialMove::PowerShot);
    EXPECT_EQ(striker.ActiveSpecialMove(), SpecialMove::None) << "the kick ends the move";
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
        // Compares two truth values: 997, 999 and 2001 must have a value above zero, while 2002
        // and 2003 must not.
        EXPECT_EQ(striker.SpecialMoveValue() > 0, id < 2002) << id; // only kicks have a charge
    }
    EXPECT_GT(Player(kOpponent).SkillCooldownUntil(), match->PlayingTime()) << "2002 locks the opponent's skills";
    isHurt = loses(kOpponent);
    raise(SkillTrigger::DefenseSccess);
    EXPECT_TRUE(isHurt() && has(kOpponent, 202)) << "2003 rattles the opponent";

    // This technique is never activated here. It reacts to the collision by itself, and its
    // cooldown starts only when it takes effect.
    PlayerTechnique& charge = techniques.emplace_back(striker, 998);
    charge.ResetForRecording();
    // One note of the stamina serves both collisions, because the first must not change it.
    isHurt = loses(kOpponent);
    raise(SkillTrigger::BodyCollisionSP);
    EXPECT_FALSE(isHurt()) << "the striker's team isn't on top";
    State(match->TeamAt(0)).momentum = 1.2_fix;
    raise(SkillTrigger::BodyCollisionSP);
    EXPECT_TRUE(isHurt());
    EXPECT_FALSE(charge.IsReady()) << "once in a while only";

    std::deque<TeamStrategySkill> strategies;
    const auto startStrategy = [&](int32_t id) {
        strategies.emplace_back(match->TeamAt(0), id).ActivateWith(striker, 200);
    };
    isHurt = loses(12);
    startStrategy(3001);
    raise(SkillTrigger::TouchBall);
    EXPECT_TRUE(isHurt());
    EXPECT_EQ(match->ball.State().modelSourcePlayer, kStriker); // the striker's ball will weaken an opponent
    Player(2).GetPlayerData().FatigueFactorInv = 0.5_fix;
    // 3002 and 3003 work as soon as they start, so no event is raised for them.
    startStrategy(3002);
    EXPECT_GT(Player(2).Stamina(), 0.5_fix);
    isHurt = loses(kOpponent);
    startStrategy(3003);
    EXPECT_TRUE(isHurt());
    // Besides hurting the opponent, 3003 leaves a buff with the routines of the other team.
    EXPECT_FALSE(match->TeamAt(1).Routines().State().buffs.empty());
}

} // namespace
