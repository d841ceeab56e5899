/*
 * Fires one fixed shot at a player and checks from the ball's speed whether contact resolution
 * turned it round or let it pass, then tries the deflection formula on its own.
 */
#include "match/ball/BallContacts.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class BallContactsTest : public PosedMatch {
protected:
    /// Lets an opponent shoot at the player, who stands in the middle of the pitch.
    void ShootAt(MatchPlayer& player)
    {
        State(*match).simTime = 10000;
        State(*match).lastTouchTeamIndex = 1;
        State(match->TeamAt(1)).lastToucher = 20;
        State(Player(20)).lastTouchTime = match->SimTime() - 100;
        PlacePlayer(player.GetPlayerIndex(), {0, 0, 0});
        PlaceBall({-10000, 0, 9000}, {200000, 0, 0});
        // The ball starts 1 m before the player and covers about 2 m in these ten ticks of 10 ms,
        // so it gets past him unless something stops it.
        for (int tick = 0; tick < 10; ++tick) {
            ResolveBallContacts(*match);
            match->ball.Process();
            State(*match).simTime += 10;
        }
    }
};

TEST_F(BallContactsTest, StopAShot)
{
    MatchPlayer& player = Player(5);
    ShootAt(player);
    EXPECT_LT(match->ball.GetMovementL().x, 0);
    EXPECT_EQ(player.LastTouchIntent(), TouchIntent::Accidental);
    EXPECT_GT(match->ball.LastContactTime(), 10000);
}

TEST_F(BallContactsTest, IgnorePlayersWhoWillPlayTheBall)
{
    State(Player(5)).hasSoleBallReach = true;
    ShootAt(Player(5));
    EXPECT_GT(match->ball.GetMovementL().x, 190000);
}

TEST_F(BallContactsTest, MakeTheBallFasterOnlyBySliding)
{
    const IntVector3 shot{200000, 0, 0}, back{-10000, 0, 0};
    // At full strength a shot of 200000 comes back with about 70 percent of its speed. A resting
    // ball gains nothing from a player who isn't sliding, while a slide returns more than 170000.
    EXPECT_EQ(DeflectedVelocity(shot, back, 1, false), IntVector3(-139999, 0, 0));
    EXPECT_EQ(DeflectedVelocity(shot, back, SFix::kDotOne, false), IntVector3(-30994, 0, 0));
    EXPECT_EQ(DeflectedVelocity({}, back, 1, false), IntVector3());
    EXPECT_LT(DeflectedVelocity(shot, back, 1, true).x, -170000);
}

} // namespace
