/*
 * Checks the figures that decide where a dribbled ball is kept and how a shot rises, then follows
 * whole shots to the goal line. The formulas are compared exactly, whereas the shots only have to
 * cross inside the goal on the side they were aimed at.
 */
#include "match/bodies/BallTouchSolver.h"
#include "match/PosedMatch.h"

using namespace drevan;
using namespace drevan::BallTouchSolver;

namespace {

TEST(BallTouchSolver, KeepsTheBallFartherAheadAtSpeed)
{
    const SFix groundHeight = SFix::FromRatio(1599, 10000);
    // Ahead of the player is negative y. The distance grows evenly by 790 units per m/s: 3357 + 8
    // * 790 = 9677.
    for (const auto& [speed, y] : {std::pair{0.0f, -3357}, {3.5f, -6122}, {5.0f, -7307}, {8.0f, -9677}})
        EXPECT_EQ(IntVector3::FromSVector3(DribbleBallOffset(speed, 0, groundHeight)).y, y) << speed;
    EXPECT_EQ(DribbleBallOffset(8, 0, 3).y, DribbleBallOffset(8, 0, 5).y) << "no ball is too high";
}

TEST(BallTouchSolver, LiftsShotsByPowerAndDistance)
{
    EXPECT_EQ(ShotDistanceFactor(100000).rawValue, 45427);
    EXPECT_EQ(ShotDistanceFactor(200000).rawValue, 59941);
    const struct {
        SFix power;
        int64_t distance;
        int64_t raw;
    } cases[] = {
        {SFix::kDotTwo, 250000, 8087},
        {SFix::kHalf, 250000, 33101},
        {SFix::kDotSeven, 250000, 45728},
        {1, 250000, 61181},
        {1, 100000, 48958},
    };
    for (const auto& [power, distance, raw] : cases)
        EXPECT_EQ(ShotCurve(power, ShotDistanceFactor(distance)).rawValue, raw) << power.ToString();
}

class ShotTest : public PosedMatch {
protected:
    /// Returns where a shot crosses the goal line. It's taken from 12 m and aimed at y = `aim`.
    IntVector3 Shoot(PlayerIndex shooter, int64_t aim)
    {
        MatchPlayer& player = Player(shooter);
        // The side is the sign of x towards which the team attacks, so the same code serves both
        // teams.
        const int64_t side = player.GetTeam().AttackSide(), line = GameDefines::pitchHalfWL;
        const IntVector3 place{side * (line - 120000), 0, 0};
        const IntVector3 direction = (IntVector3(side * line, aim, 0) - place).Normalized();
        PlacePlayer(shooter, place, direction);
        PlaceBall(place + IntVector3(side * 5000, 0, BallFlight::kGroundHeight));

        BodyState& body = State(player.Body());
        const auto& clips = match->content.animations.Animations();
        body.plan.animationIndex =
            std::ranges::find(clips, AnimationTag::shot, &HumanoidAnimation::AnimationType) - clips.begin();
        ActionTarget& target = body.plan.command.target;
        target.aimDirection = target.launchDirection = direction;
        target.kickStrength = SFix::kHalf;
        Spin spin;
        const SVector3 velocity = ShotVelocity({player, body.plan, body.motion, {}, place, body.motion.yaw, 0}, spin);
        // The spin comes out of ShotVelocity and is set before the motion is copied, so that the
        // copy carries it. Only this copy is stepped to the line, without contacts and without
        // moving the ball of the match.
        match->ball.SetRotation(spin.x, spin.y, spin.z, SFix::kDotSeven);
        BallMotion ball = match->ball.State().now;
        ball.velocity = IntVector3::FromSVector3(velocity);
        while (ball.position.x * side < line)
            BallFlight::Step(ball);
        return ball.position;
    }
};

TEST_F(ShotTest, GoesToTheAimedPost)
{
    for (const PlayerIndex shooter : {9, 20}) {
        for (const int64_t aim : {-30000, 30000}) {
            const IntVector3 crossing = Shoot(shooter, aim);
            // The product is positive only if the shot crosses on the same side of the middle as
            // its aim.
            EXPECT_GT(crossing.y * aim, 0) << shooter << " to " << aim;
            EXPECT_LT(std::abs(crossing.y), GameDefines::goalHalfWidthL);
            EXPECT_GT(crossing.z, 3000);
            EXPECT_LT(crossing.z, GameDefines::goalHeightL);
        }
    }
}

} // namespace
