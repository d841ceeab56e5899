/*
 * Puts the ball into a posed match with a chosen position and speed, lets it fly for a number of
 * ticks and compares the result with exact figures. Ball keeps a forecast of its path next to its
 * present motion, and much of the checking is about the two agreeing after bounces, touches and
 * holds. Positions are in ten-thousandths of a metre, speeds in the same unit per second, and a
 * tick lasts 10 ms.
 */
#include "match/PosedMatch.h"

#include <numeric>

using namespace drevan;

namespace {

class BallTest : public PosedMatch {
protected:
    // Moves the ball alone. The match clock isn't advanced here, so a test that depends on elapsed
    // time has to move simTime itself.
    void Fly(int ticks)
    {
        for (int i = 0; i < ticks; ++i)
            ball.Process();
    }
    IntVector3 Goal(int64_t y, int64_t z) { return {GameDefines::pitchHalfWL, y, z}; }

    Ball& ball = match->ball;
};

TEST_F(BallTest, LiesStill)
{
    PlaceBall({12345, -777, BallFlight::kGroundHeight});
    for (int tick = 0; tick < 100; ++tick) {
        Fly(1);
        for (IntVector3 position : ball.Prediction())
            ASSERT_EQ(position, IntVector3(12345, -777, 1599)) << "in tick " << tick;
    }
}

TEST_F(BallTest, BouncesLowerEachTime)
{
    PlaceBall({0, 0, 20000});
    std::vector<std::pair<int64_t, int64_t>> bounces;
    for (int64_t before = 0; bounces.size() < 3; before = ball.GetMovementL().z) {
        Fly(1);
        // A bounce is a tick in which the vertical speed turns from negative to positive. Each one
        // keeps about 62 percent of the speed, as in 59583 to 36915.
        if (before < 0 && ball.GetMovementL().z > 0) bounces.push_back({before, ball.GetMovementL().z});
    }
    EXPECT_EQ(bounces, (std::vector<std::pair<int64_t, int64_t>>{{-59583, 36915}, {-36600, 22686}, {-23382, 14499}}));
}

TEST_F(BallTest, RollsToAStop)
{
    PlaceBall({0, 0, BallFlight::kGroundHeight}, {100000, 0, 0});
    Fly(100);
    EXPECT_EQ(ball.PredictL(10).x, 62182);
    EXPECT_EQ(ball.GetMovementL().x, 43829);
    Fly(520);
    EXPECT_EQ(ball.CurrentPos(), IntVector3(153530, 0, 1599));
}

TEST_F(BallTest, SwervesWithItsSpin)
{
    PlaceBall({0, 0, BallFlight::kGroundHeight});
    ball.SetRotation(0, 0, 20, 1);
    // The kick has no sideways speed, so the 6758 units of y reached below, about 0.7 m, come from
    // the spin alone.
    ball.Touch({250000, 0, 60000}, PlayerAction::None, nullptr);
    Fly(60);
    EXPECT_EQ(ball.PredictL(10), IntVector3(131855, 6758, 15936));
}

TEST_F(BallTest, PredictsItsPath)
{
    PlaceBall({0, 0, BallFlight::kGroundHeight}, {180000, 40000, 90000});
    const auto foreseen = ball.Prediction();
    // Entry n of the forecast must equal the position after n ticks exactly, so the forecast and
    // the real motion have to round alike.
    for (int tick = 1; tick < BallState::kSteps; ++tick) {
        Fly(1);
        ASSERT_EQ(ball.CurrentPos(), foreseen[tick]) << "in tick " << tick;
    }
}

TEST_F(BallTest, AnnouncesWhereHighBallsLand)
{
    PlaceBall({0, 0, BallFlight::kGroundHeight}, {150000, 0, 100000});
    ASSERT_TRUE(ball.NextLanding());
    EXPECT_EQ(*ball.NextLanding(), IntVector3(222274, 0, 0));
    Fly(182);
    EXPECT_EQ(ball.PredictL(10).x, 222274);
    EXPECT_TRUE(ball.NextLanding());
    // The landing is withdrawn in the tick after the ball has reached it, but WasHigh stays true
    // until the next touch starts a new path.
    Fly(1);
    EXPECT_FALSE(ball.NextLanding());
    EXPECT_TRUE(ball.WasHigh());

    ball.Touch({150000, 0, 50000}, PlayerAction::None, nullptr);
    EXPECT_FALSE(ball.WasHigh()) << "the new path is flat";
}

TEST_F(BallTest, BouncesOffTheGoalFrame)
{
    const struct {
        // The start is the point on the frame that the ball is aimed at. The ball itself begins 1
        // m in front of it and hits in the fourth tick. The post throws it back, while the bar,
        // met above its height, sends it mostly upwards.
        IntVector3 start, after;
    } cases[] = {
        {Goal(GameDefines::goalHalfWidthL, 10000), {-157587, 0, -4807}},
        {Goal(0, GameDefines::goalHeightL + 500), {-61618, 0, 145117}},
    };
    for (const auto& [start, after] : cases) {
        PlaceBall(start - IntVector3(10000, 0, 0), {200000, 0, 0});
        Fly(3);
        EXPECT_EQ(ball.GetMovementL(), IntVector3(197570, 0, -3853));
        Fly(1);
        EXPECT_EQ(ball.GetMovementL(), after);
        EXPECT_LT(ball.PredictL(1000).x, start.x) << "the prediction follows the bounce";
    }
}

TEST_F(BallTest, StaysWithinBoardsAndNets)
{
    for (int64_t speed : {50000, 200000, 350000, 480000}) {
        // At 480000 the ball moves 4800 units in a tick and could jump over a thin obstacle.
        // Starts 1500 apart let it meet the boards at different points within a tick.
        for (int64_t start = 400000; start < 410000; start += 1500) {
            PlaceBall({start, 200000, BallFlight::kGroundHeight}, {speed, 0, 0});
            Fly(500);
            ASSERT_LT(ball.CurrentPos().x, 632000) << start << " at " << speed;
        }
    }
    State(*match).goalDetected = true;
    PlaceBall(Goal(0, 12000), {250000, 60000, 30000});
    Fly(300);
    EXPECT_LT(ball.CurrentPos().x, GameDefines::pitchHalfWL + GameDefines::goalDepthL + 5000);
}

TEST_F(BallTest, StaysInHands)
{
    const IntVector3 hands{1000, 2000, 12000};
    State(*match).forcedBallOwner = 3;
    ball.Hold(hands, PlayerAction::Catch, Player(3));
    Fly(2);
    EXPECT_EQ(ball.CurrentPos(), hands);
    EXPECT_EQ(ball.PredictL(2990), hands);
    // The hold depends on the forced owner: once nobody is named, the ball falls.
    State(*match).forcedBallOwner = kNobody;
    Fly(50);
    EXPECT_LT(ball.CurrentPos().z, hands.z);
}

TEST_F(BallTest, AveragesItsPastPositions)
{
    PlaceBall({0, 0, BallFlight::kGroundHeight}, {100000, 0, 0});
    std::vector<int64_t> path = {0};
    for (int tick = 0; tick < 450; ++tick) {
        Fly(1);
        path.push_back(ball.PredictL(10).x);
    }
    // A time between two windows uses the longer one, so 501 ms averages 100 ticks and not 50. 400
    // ticks is the most, even for 9000 ms, which is why 450 are recorded.
    for (const auto& [ms, ticks] : {std::pair{500, 50}, {501, 100}, {2000, 200}, {3000, 300}, {9000, 400}})
        EXPECT_EQ(ball.GetAveragePosition(ms).x, std::accumulate(path.end() - ticks, path.end(), int64_t{0}) / ticks);
}

TEST_F(BallTest, RespectsTouchRights)
{
    MatchPlayer &keeper = Player(11), &opponent = Player(15), &mate = Player(4);
    ASSERT_TRUE(keeper.IsGoalkeeper());
    EXPECT_TRUE(ball.CanTouchBall(opponent, true));
    ball.SetSpecialTouchLevel(Player(5), 500);
    EXPECT_FALSE(ball.CanTouchBall(opponent, true));
    EXPECT_TRUE(ball.CanTouchBall(keeper, true));
    EXPECT_TRUE(ball.CanTouchBall(mate, true));

    // Goes past the 500 ms of the first restriction before the second one is set.
    State(*match).simTime += 510;
    Fly(1);
    ball.SetBallTouchState(1, &Player(5), 500); // needs level 1, which only his team-mates and goalkeepers reach
    EXPECT_FALSE(ball.CanTouchBall(opponent, true));
    EXPECT_TRUE(ball.CanTouchBall(keeper, true));
    EXPECT_TRUE(ball.CanTouchBall(mate, true));
}

} // namespace
