#include "match/bodies/ContactSearch.h"
#include "match/bodies/ContactTouch.h"
#include "match/Drill.h"

#include <gtest/gtest.h>

#include <set>

using namespace drevan;

namespace {

class BodyTest : public testing::Test, public Drill {
protected:
    using Drill::Run;

    void Want(const ActionCandidate& wish)
    {
        match->inputs.drill = [wish](const MatchPlayerBase&, ActionCandidateList& list) {
            list.push_back(wish);
            return true;
        };
    }
    /// All run about; some go for the ball and want something else with it each time. A few slide or charge.
    void MakeWild(Match& wild)
    {
        State(wild).IsBallInPlay = true;
        wild.inputs.drill = [&wild](const MatchPlayerBase& person, ActionCandidateList& list) {
            if (person.GetPlayerIndex() >= kMostPlayers) return false;
            MatchPlayer& player = *wild.PlayerByIndex(person.GetPlayerIndex());
            const auto second = static_cast<uint32_t>(wild.SimTime() / 1000);
            FixRandom random(second * 31 + player.GetPlayerIndex() * 1001);
            const auto oneIn = [&](int32_t n) { return random.Range(0, n) == 0; };
            const auto turned = [&](IntVector3 way, int32_t most) { return way.RotatedXYL(random.Range(-most, most)); };
            const bool holdsBall = wild.ForcedBallOwner() == &player;
            for (const PlayerAction action :
                 {Sliding, Charge, Interfere, FakeShot, BallControl, Trap, ShortPass, HighPass, Shot}) {
                if (!oneIn(action == Sliding || action == Charge ? 30 : 3) && !holdsBall) continue;
                const IntVector3 way = turned(player.FacingDirection(), 8000);
                ActionCandidate wish = Wish(action, player, way, random.Range(0, 8));
                wish.target.aimDirection = wish.target.launchDirection = way;
                wish.target.kickPower = wish.target.kickStrength = SFix::kDotTwo;
                list.push_back(wish);
            }
            if (player.IsGoalkeeper()) list.push_back(Wish(Deflect, player, {}, 0));
            const IntVector3 toBall = wild.ball.PredictL(300).Flat() - player.Position();
            const IntVector3 way = oneIn(2) ? toBall.NormalizedOr(IntVector3::AxisX) : turned(IntVector3::AxisX, 31416);
            list.push_back(Wish(Movement, player, way, 8));
            return true;
        };
    }
};

TEST_F(BodyTest, DoTheSameWhetherPredictedOrNot)
{
    const auto other = MakeMatch();
    MakeWild(*match);
    MakeWild(*other);
    std::set<const MatchPlayer*> touchers;
    for (int tick = 0; tick < 3000; ++tick) {
        match->AdvanceTimeTarget();
        match->PreTick();
        if (tick % 20 == 0) {
            match->TakeSnap();
            match->Tick();
            Run(9);
            match->RestoreSnap(true);
            match->DiscardSnap(true);
            match->AdvanceTimeTarget();
        }
        match->Tick();
        touchers.insert(match->LastToucher());
        Run(*other, 1);
        ASSERT_EQ(tick % 20 ? "" : match->Difference(*other), "") << "after tick " << tick;
    }
    EXPECT_GT(touchers.size(), 8u);
}

TEST_F(BodyTest, RunEvenlyWhateverTheirAgility)
{
    for (const int agility : {80, 83, 86, 90}) {
        Fall(0, SFix::FromRatio(agility, 100));
        for (int tick = 0; tick < 200; ++tick) {
            Step();
            EXPECT_NEAR(Player(kFirst).Velocity().Length(), Player(kFirst).TopSpeedInt(), 1500)
                << "agility " << agility;
        }
    }
}

TEST_F(BodyTest, TurnRound)
{
    // Who stands is round in little more than a quarter of a second; who sprints has to stop first.
    const struct {
        SFix speed;
        int least, most;
    } cases[] = {{0, 20, 40}, {8, 40, 100}};
    for (const auto& [speed, least, most] : cases) {
        Fall(0);
        const MatchPlayer& player = Player(kFirst);
        Want(Wish(Movement, player, IntVector3::AxisX, speed));
        for (int tick = 0; tick < 200; ++tick)
            Step();
        Want(Wish(Movement, player, IntVector3::NegAxisX, speed));
        int ticks = 0;
        for (; ticks < 300 && player.FacingDirection().x > -8000; ++ticks)
            Step();
        EXPECT_GE(ticks, least);
        EXPECT_LE(ticks, most);
    }
}

TEST_F(BodyTest, LeaveABallBehindThem)
{
    Fall(0);
    const MatchPlayer& player = Player(kFirst);
    for (const int64_t ahead : {-10000, 15000}) {
        Want(Wish(Movement, player, IntVector3::AxisX, 5));
        for (int tick = 0; tick < 100; ++tick)
            Step();
        PoseBall(player.Position() + IntVector3(ahead, 0, BallFlight::kGroundHeight));
        Want(Wish(BallControl, player, {7071, 7071, 0}, 5));
        for (int tick = 0; tick < 40; ++tick)
            Step();
        EXPECT_EQ(contacts.size(), ahead > 0) << ahead;
    }
}

/// From 16 m; only the fastest far aside, and a few just below the bar, are too much for a good keeper. What comes near
/// him he holds.
TEST_F(BodyTest, SaveNearlyAllThatComesNearThem)
{
    int32_t shots = 0, met = 0, near = 0, held = 0;
    for (const int32_t speed : {15, 25, 32}) {
        for (const int64_t height : {2000, 9000, 16000, 22000}) {
            for (const int64_t aside : {-30000, -14000, 6000, 22000}) {
                Save(aside, height, speed);
                Player(kKeeper).GetPlayerData().SetStat(PlayerStat::KeeperAssault, SFix::kDotNine, true);
                for (int tick = 0; tick < 150 && contacts.empty(); ++tick)
                    Step();
                ++shots;
                met += Touches(kKeeper, Deflect);
                const bool isNear = height < 16000 && std::abs(aside) < 15000;
                near += isNear;
                held += isNear && match->ForcedBallOwner();
            }
        }
    }
    EXPECT_GE(met, shots * 9 / 10);
    EXPECT_GE(held, near * 9 / 10);
}

TEST(ContactSearch, CountsTheTimeToTheContact)
{
    const struct {
        int32_t agility, ms, scaledMs;
    } cases[] = {{100, 150, 110}, {90, 160, 130}, {80, 180, 140}};
    for (const auto& [agility, ms, scaledMs] : cases) {
        const SFix slowness = 1 / SFix::FromRatio(agility, 100);
        EXPECT_EQ(ContactSearch::MsToContact(15, slowness, false), ms);
        EXPECT_EQ(ContactSearch::MsToContact(15, slowness, true), scaledMs);
    }
}

TEST(ContactTouch, JudgesByDistance)
{
    const struct {
        int64_t distance, error;
    } cases[] = {{0, 0}, {400, 826}, {1000, 6417}, {2000, 32566}, {3000, 58950}};
    for (const auto& [distance, error] : cases)
        EXPECT_EQ(ContactTouch::Error(distance, 4000).rawValue, error) << distance;
    EXPECT_EQ(ContactTouch::CapKickPower({630000, 0, 0}, 30), IntVector3(300000, 0, 25000));
    EXPECT_EQ(ContactTouch::CapKickPower({0, 250000, 0}, 30), IntVector3(0, 250000, 0));
}

} // namespace
