/*
 * Checks the rules that belong to a single player: how his stats weaken, when he reaches the ball,
 * how he tires and recovers, and what shots, contests, header duels and cards do to him. The tests
 * write the stats and the match state directly and then call one method or a few ticks. Since the
 * clock moves only when a test moves it, time limits can be checked to the tick.
 */
#include "data/MatchData.h"
#include "match/PosedMatch.h"
#include "math/FixMath.h"

using namespace drevan;

namespace {

class MatchPlayerTest : public PosedMatch {
protected:
    void SetStat(MatchPlayer& player, PlayerStat stat, SFix value)
    {
        player.GetPlayerData().SetStat(stat, value, true);
    }
};

TEST_F(MatchPlayerTest, WeakensWithDifficultyAndStamina)
{
    // Both are on the computer's side.
    MatchPlayer &keeper = Player(11), &striker = Player(20);
    const struct {
        MatchPlayer& player;
        PlayerStat stat;
        // The stat itself is 1 in each case, so the value is the factor applied to it. A striker's
        // shot falls to 0.6 at the lowest difficulty and to 0.85 at half stamina, while
        // PhyInvaliding ignores both. A keeper's save can exceed the stat and reach 1.4.
        SFix difficulty, stamina, value;
    } cases[] = {
        {striker, PlayerStat::TechShot, 0, 1, 0.6f},         {striker, PlayerStat::TechShot, 1, 1, 1},
        {striker, PlayerStat::TechBallControl, 0, 1, 0.8f},  {striker, PlayerStat::PhyInvaliding, 0, 0.1f, 1},
        {striker, PlayerStat::TechShot, 1, 0.5f, 0.85f},     {striker, PlayerStat::Phystrength, 1, 0.25f, 0.5f},
        {striker, PlayerStat::TechShot, 1, 0.04f, 0.2f},     {keeper, PlayerStat::KeeperSave, 1, 1, 1.4f},
        {keeper, PlayerStat::KeeperSave, 0.5f, 0.6f, 0.96f}, {keeper, PlayerStat::KeeperSave, 1, 0.4f, 0.85f},
    };
    for (const auto& [player, stat, difficulty, stamina, value] : cases) {
        State(*match).difficulty = difficulty;
        SetStat(player, stat, 1);
        // This field holds the stamina that is left, so a higher value means a fresher player.
        player.GetPlayerData().FatigueFactorInv = player.MaxStamina() * stamina;
        EXPECT_NEAR(SFix::ToFloat(player.GetStat(stat)), SFix::ToFloat(value), 0.0005)
            << static_cast<int>(stat) << " at " << stamina.ToString();
    }
}

TEST_F(MatchPlayerTest, KnowsWhenHeGetsToTheBall)
{
    MatchPlayer& player = Player(5);
    SetStat(player, PlayerStat::PhyVelocity, SFix::kDotSeven);
    EXPECT_EQ(player.TopSpeedInt(), 75998);
    SetStat(player, PlayerStat::PhyVelocity, SFix::kDotEight);
    PlacePlayer(5, {0, 0, 0});
    for (const auto& [metres, ms] : {std::pair{1, 350}, {5, 1030}, {10, 1770}, {20, 3333}}) {
        PlaceBall({metres * 10000, 0, BallFlight::kGroundHeight});
        // The time is worked out here and only read by BallReachTime, so it has to be updated
        // after the ball is placed.
        player.UpdateBallReach();
        EXPECT_EQ(player.BallReachTime(), ms) << metres << " m away";
    }
    // An ability may take all speed away from a player who runs with the ball.
    SetStat(player, PlayerStat::TechDribble, -10);
    State(player).hasBallInReach = true;
    State(player.Body()).plan.pathEndVelocity = {GameDefines::kSprintVelocityL, 0, 0};
    EXPECT_EQ(player.TopSpeedInt(), 0);
    player.UpdateBallReach();
    // Without any speed the time is a fixed 3000 ms, and nothing is divided by zero.
    EXPECT_EQ(player.BallReachTime(), 3000);
}

TEST_F(MatchPlayerTest, TiresBySprinting)
{
    // This setting is shared by the whole program, so the test sets it and doesn't rely on what
    // ran before.
    GameDefines::FatigueRecovery = SFix::kDotSeven;
    MatchPlayer& player = Player(5);
    SetStat(player, PlayerStat::PhyStamina, SFix::kDotEight);
    State(player.Body()).motion.gait = Gait::Sprint;
    EXPECT_EQ(player.StaminaChange(800).rawValue, -7); // 8 cm in a tick, which is 8 m/s
    State(player.Body()).motion.gait = Gait::Walk;
    // The gait counts as well as the distance: a walker recovers a little even at 5 m/s, and more
    // when he stands still.
    EXPECT_EQ(player.StaminaChange(500).rawValue, 1);
    EXPECT_EQ(player.StaminaChange(0).rawValue, 4);
}

TEST_F(MatchPlayerTest, RecoversQueuedStaminaTogether)
{
    MatchPlayer& player = Player(5);
    State(*match).simTime = 5000;
    // Makes room for the recovery, which could otherwise be cut off at full stamina.
    player.ChangeStamina(-0.5f);
    const SFix before = player.Stamina();
    player.QueueStaminaRecovery(5.5f);
    player.QueueStaminaRecovery(7.2f);
    // Several ticks show that the queued amount is paid out once and not again.
    for (int tick = 0; tick < 5; ++tick) {
        player.Tick();
        State(*match).simTime += 10;
    }
    EXPECT_EQ(player.Stamina() - before, SFix::FromRatio(12, 100)); // 12.7 points, rounded down
}

TEST_F(MatchPlayerTest, CountsAShotAsOnGoalIfAGoalFollowsWithinTwoSeconds)
{
    MatchPlayer& player = Player(9);
    State(*match).simTime = 5000;
    // The limit itself is too late: a goal after 1990 ms makes the shot count, one after 2000 ms
    // doesn't. Both are still goals.
    for (const int sinceShot : {1990, 2000}) {
        player.RecordShot();
        State(*match).simTime += sinceShot;
        player.RecordGoal();
    }
    EXPECT_EQ(player.GetPlayerData().GoalCount, 2);
    EXPECT_EQ(player.GetPlayerData().ShotsForGoal, 1);
    EXPECT_EQ(match->data.State().shotsForGoal[0], 1);
}

TEST_F(MatchPlayerTest, IsRarelyInjured)
{
    MatchPlayer &player = Player(5), &opponent = Player(16), &other = Player(17);
    SetStat(player, PlayerStat::PhyInvaliding, SFix::kDotTwo);
    const auto contest = [&](int32_t level, MatchPlayer& attacker) {
        return player.ResolveContest(IntVector3::AxisX, level, attacker);
    };
    const auto hurtIn = [&](int contests) {
        int count = 0;
        for (int i = 0; i < contests; ++i) {
            // A contest counts only if the last one is long enough ago and was with someone else.
            // Hence the step of 2010 ms and the two opponents in turn.
            State(*match).simTime += 2010;
            player.GetPlayerData().SetInjuryState(0);
            EXPECT_GT(contest(2, i % 2 ? opponent : other), 0);
            count += player.GetPlayerData().InjuryState;
        }
        return count;
    };
    // About 2 percent of the contests injure a player with this stat, and 5 percent if the
    // opponent slides. The margins are about four standard deviations wide, so chance alone rarely
    // breaks them.
    EXPECT_NEAR(hurtIn(20000), 400, 80);
    State(opponent.Body()).plan.action = State(other.Body()).plan.action = PlayerAction::Sliding;
    EXPECT_NEAR(hurtIn(20000), 1000, 130);

    State(*match).simTime += 1000;
    // The last contest above was with the first opponent, as 19999 is odd. This call therefore
    // fails because of the time alone, and the one with the same opponent fails although enough
    // time has passed.
    EXPECT_EQ(contest(3, other), 0) << "so soon again";
    State(*match).simTime += 2000;
    EXPECT_EQ(contest(1, other), 0) << "a light one";
    EXPECT_EQ(contest(3, opponent), 0) << "the same opponent";
    EXPECT_EQ(contest(3, Player(4)), 0) << "a team-mate";
}

TEST_F(MatchPlayerTest, SharesOneDrawInAHeaderDuel)
{
    MatchPlayer &player = Player(9), &opponent = Player(13);
    const auto& clips = match->content.animations.Animations();
    const auto isHeader = [](const HumanoidAnimation& clip) { return clip.properties.Has(ClipWord::header); };
    const auto header = static_cast<int32_t>(std::ranges::find_if(clips, isHeader) - clips.begin());
    // Moves everybody out of the way, so that only the two players placed below can meet.
    for (int32_t i = 0; i < kMaxPlayers; ++i)
        PlacePlayer(i, {200000, i * 10000, 0});
    for (const int64_t distance : {21000, 19000}) {
        PlacePlayer(9, {0, 0, 0});
        PlacePlayer(13, {distance, 0, 0});
        State(player.Body()).plan.animationIndex = State(opponent.Body()).plan.animationIndex = header;
        const SFix factor = player.ReceiveFactor(), opponentFactor = opponent.ReceiveFactor();
        // Without a duel, both factors are -1.
        EXPECT_EQ(factor + opponentFactor, distance > 20000 ? -2 : 1);
        EXPECT_EQ(player.ReceiveFactor(), factor) << "the second call returns the same result";
    }
}

TEST_F(MatchPlayerTest, LeavesAfterARedCardAndHandsOverTheGoal)
{
    MatchTeam& team = match->TeamAt(1);
    MatchPlayer& keeper = Player(11);
    // Chosen before the cards, while the keeper is still in goal. He counts as 0 so that he can't
    // be his own successor.
    const auto strongest = std::ranges::max(
        team.Players(), {}, [&](const MatchPlayer* p) { return p == &keeper ? 0 : p->GetPlayerData().Power; });
    keeper.GiveYellowCard(0);
    // The second card takes effect only at its given time, so the first tick leaves him on the
    // pitch and the one 20 ms later sends him off.
    keeper.GiveYellowCard(match->SimTime() + 20);
    keeper.Tick();
    EXPECT_TRUE(keeper.IsActive());
    State(*match).simTime += 20;
    keeper.Tick();
    EXPECT_FALSE(keeper.IsActive());
    EXPECT_TRUE(strongest->IsGoalkeeper());
    // The new keeper also takes over the first place in the team data.
    EXPECT_EQ(team.GetTeamData().GetPlayerData(0), &strongest->GetPlayerData());
}

} // namespace
