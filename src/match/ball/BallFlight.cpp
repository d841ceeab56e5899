#include "match/ball/BallFlight.h"

#include "data/GameDefines.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/SVector3.h"

namespace drevan::BallFlight {

namespace {

// In metres and seconds unless noted otherwise
constexpr SFix kGravity = -9.81_fix;
constexpr SFix kAirDrag = 0.015_fix;
constexpr SFix kRadius = GameDefines::kBallRadius;

constexpr SFix kRestitution = 0.62_fix;
constexpr int64_t kBounceLoss = 599; // 0.1 mm/s

constexpr SFix kGroundBand = 0.025_fix; // the height up to which grass slows the ball down
constexpr SFix kRollingDrag = 0.15_fix;
constexpr SFix kRollingDecel = 0.6_fix;
constexpr SFix kSpinRadius = 0.5_fix; // larger than the ball's own, so a rolling ball spins more slowly

constexpr SFix kPostReach = 0.07_fix + kRadius; // from the axis of a post to the ball's centre
constexpr SFix kPostSpring = 1.1_fix;

constexpr SFix kBoardX = 63.06_fix, kBoardY = 40.2_fix; // advertising boards, from the centre spot
constexpr SFix kBoardHeight = 1.17_fix;
constexpr SFix kBoardReach = 0.1_fix;

constexpr SFix kNetDamping = 0.85_fix;
constexpr SFix kNetStiffness = 0.3_fix;

/// Converts a change per second to the change in one step.
constexpr auto InStep(auto perSecond) { return perSecond * kStepMs / 1000; }

/// Returns the velocity with its length set to `speed`, in m/s.
IntVector3 WithSpeed(IntVector3 velocity, SFix speed) { return velocity.NormalizedOr(IntVector3::Zero) * speed; }

void Fall(IntVector3& velocity)
{
    velocity.z = SFix::ToLong(velocity.z + InStep(kGravity) * FixMath::kUnit);
    const SFix speed = FixMath::Unscaled(velocity.Length());
    velocity = WithSpeed(velocity, speed - InStep(kAirDrag * speed * speed));
}

/// Lets the ball bounce if it has reached the ground. Returns how hard it hit, from 0 to 1.
SFix Bounce(BallMotion& ball)
{
    if (ball.position.z > kGroundHeight) return 0;
    ball.position.z = kGroundHeight;
    int64_t& rise = ball.velocity.z;
    if (rise >= 0) return 0;
    const SFix impact = FixMath::InverseLerpToSFix(-rise - 5000, 0, 120000);
    rise = std::max<int64_t>(SFix::ToLong(-rise * kRestitution) - kBounceLoss, 0);
    return impact;
}

/// How strongly the ground affects the ball: 1 if it lies on the ground, 0 above the grass.
SFix GroundFactor(int64_t height)
{
    const SFix above = (FixMath::Unscaled(height) - kRadius) / kGroundBand;
    return SFix::Clamp(1 - FixMath::EaseInOut(SFix::Clamp(above, 0, 1)), 0, 1);
}

void Roll(IntVector3& velocity, SFix ground)
{
    SFix speed = FixMath::Unscaled(velocity.Flat().Length());
    SFix drag = kRollingDrag * ground;
    if (speed < GameDefines::kSprintVelocity) {
        const SFix pace = FixMath::InverseLerp(speed, GameDefines::kIdleDribbleSwitch, GameDefines::kSprintVelocity);
        drag *= pace * 0.7_fix + 0.1_fix;
    }
    speed -= InStep(drag * speed * speed);
    speed -= InStep(kRollingDecel * ground);
    const IntVector3 rolling = WithSpeed(velocity.Flat(), SFix::Clamp(speed, 0, 100000));
    velocity = {rolling.x, rolling.y, velocity.z};
}

/// Lets the ball bounce off a post or crossbar, which passes through `bar` along one axis. Returns whether they
/// touched.
bool BounceOffBar(BallMotion& ball, IntVector3 bar, int64_t IntVector3::*axis, IntVector3 fallbackNormal)
{
    const auto across = [axis](IntVector3 v) {
        v.*axis = 0;
        return v;
    };
    const IntVector3 away = across(ball.position) - bar;
    if (away.Length() >= kPostReach * FixMath::kUnit) return false;
    const IntVector3 normal = away.NormalizedOr(fallbackNormal);
    const int64_t along = ball.position.*axis, speedAlong = ball.velocity.*axis;
    const IntVector3 velocity = across(ball.velocity);
    const IntVector3 direction = (velocity.NormalizedOr(normal) + normal * kPostSpring).Normalized();
    ball.position = bar + normal * kPostReach;
    ball.velocity = direction * velocity.Length() * 8 / 10 / FixMath::kUnit;
    ball.position.*axis = along;
    ball.velocity.*axis = speedAlong;
    return true;
}

bool CollideWithGoalFrame(BallMotion& ball)
{
    const int64_t sideX = ball.position.x < 0 ? -1 : 1, sideY = ball.position.y < 0 ? -1 : 1;
    const int64_t line = sideX * GameDefines::pitchHalfWL;
    bool hit = false;
    if (ball.position.z < (GameDefines::goalHeight + kPostReach) * FixMath::kUnit) {
        const IntVector3 post{line, sideY * GameDefines::goalHalfWidthL, 0};
        hit = BounceOffBar(ball, post, &IntVector3::z, IntVector3::AxisX * -sideX);
        // The conversion may lose 0.1 mm, which affects the rest of the match.
        if (hit) ball.position.z = FixMath::Scaled(FixMath::Unscaled(ball.position.z));
    }
    if (std::abs(ball.position.y) < GameDefines::goalHalfWidthL + kPostReach * FixMath::kUnit) {
        const IntVector3 crossbar{line, 0, GameDefines::goalHeightL};
        hit |= BounceOffBar(ball, crossbar, &IntVector3::y, IntVector3::AxisZ * -sideX);
    }
    return hit;
}

bool CollideWithBoards(BallMotion& ball)
{
    if (FixMath::Unscaled(ball.position.z) > kBoardHeight + kRadius) return false;
    // The reach grows with the speed, or a fast ball would pass through the boards in one step.
    const auto bounces = [](int64_t position, int64_t& velocity, SFix board) {
        const SFix gap = SFix::Abs(FixMath::Unscaled(std::abs(position)) + kRadius - board);
        const SFix reach = SFix::Max(kBoardReach, InStep(FixMath::Unscaled(std::abs(velocity))));
        if (gap > reach || FixMath::SignNonZeroL(position) * velocity <= 0) return false;
        velocity = -velocity;
        return true;
    };
    if (!bounces(ball.position.x, ball.velocity.x, kBoardX) && !bounces(ball.position.y, ball.velocity.y, kBoardY))
        return false;
    ball.velocity *= 0.4_fix;
    return true;
}

/// Returns whether the ball touches a net. After a goal the nets push the ball back inside, otherwise they keep it out.
bool CollideWithNets(BallMotion& ball, bool isGoal)
{
    const int64_t x = std::abs(ball.position.x), y = std::abs(ball.position.y), z = ball.position.z;
    const int64_t behindLine = x - GameDefines::pitchHalfWL;
    if (behindLine <= SFix::ToLong(kPostReach * FixMath::kUnit)) return false;

    const int inward = isGoal ? 1 : -1;
    const auto push = [](int64_t& velocity, int64_t depth, int direction, SFix stiffness) {
        const SFix stretch = SFix::Clamp(FixMath::Unscaled(std::abs(depth)), 0, 1) * direction;
        velocity = SFix::ToLong(velocity * kNetDamping + FixMath::Scaled(stretch * stiffness));
        return true;
    };
    // 3.3, but only 0.3 if the ball's speed along the pitch, in 0.1 mm/s, is above the pitch's half length: 55 m/s on a
    // pitch 110 m long
    const auto sideStiffness = [&] {
        const int64_t excess = 2 * (std::abs(ball.velocity.x) - GameDefines::pitchHalfWL);
        return kNetStiffness + (1 - FixMath::Unscaled(FixMath::Clamp(excess, 0, FixMath::kUnit))) * 3;
    };
    const int64_t depth = GameDefines::goalDepthL, width = GameDefines::goalHalfWidthL;
    bool touched = false;
    const bool atSide = isGoal ? y >= width - kGroundHeight
                               : y <= width + kGroundHeight && z < GameDefines::goalHeightL + kGroundHeight &&
                                     behindLine <= depth + kGroundHeight;
    if (atSide)
        touched = push(ball.velocity.y, y - width, -FixMath::SignNonZeroL(ball.position.y) * inward, sideStiffness());
    if (isGoal && behindLine >= depth - kGroundHeight)
        touched = push(ball.velocity.x, behindLine - depth, -FixMath::SignNonZeroL(ball.position.x), kNetStiffness);
    if (isGoal && z >= GameDefines::goalHeightL + kGroundHeight)
        touched = push(ball.velocity.z, z - GameDefines::goalHeightL, -1, sideStiffness());
    return touched;
}

/// Brings the spin nearer to that of a ball that rolls without slipping.
void Grip(BallMotion& ball, SFix ground, SFix impact)
{
    const auto turn = [](int64_t speed) { return FixMath::Unscaled(speed) / kSpinRadius * 0.01_fix; };
    const IntQuaternion rolling =
        SpinAbout(SVector3::SV100, turn(-ball.velocity.y)) * SpinAbout(SVector3::SV010, turn(ball.velocity.x));
    IntQuaternion change = ball.spin.RelativeTo(rolling).Normalized();
    const SFix rate = FixMath::Unscaled(std::abs(change.AngleTo(IntQuaternion::Identity) * 100));
    const SFix limit = SFix::kPi * ground + (impact > 0 ? SFix::kPi * 4 : 0);
    if (rate > limit) change = change.ScaleAngle(limit / rate);
    ball.spin = (change * ball.spin).Normalized();
}

/// Lets a spinning ball swerve in the air, most of all at 35 m/s.
void Swerve(BallMotion& ball)
{
    const IntVector3 turn = ball.spin.ToEulerL();
    const SFix pace = SFix::Sin(FixMath::InverseLerpToSFix(ball.velocity.Length(), 0, 700000) * SFix::kPi);
    const IntVector3 wind = WithSpeed(ball.velocity, pace * pace) * 30;
    ball.velocity += InStep(IntVector3::Cross(wind, -turn));
}

} // namespace

void Step(BallMotion& ball, Obstacles* obstacles)
{
    Fall(ball.velocity);
    const SFix impact = Bounce(ball);
    const SFix ground = GroundFactor(ball.position.z);
    constexpr int64_t kGrassTop = SFix::ToLong((kRadius + kGroundBand) * FixMath::kUnit);
    if (ball.position.z < kGrassTop) Roll(ball.velocity, ground);
    if (obstacles) {
        obstacles->hasBounced = CollideWithGoalFrame(ball);
        obstacles->hasBounced |= CollideWithBoards(ball);
        obstacles->touchedNet = CollideWithNets(ball, obstacles->isGoal);
    }
    if (ball.position.z <= kGrassTop) Grip(ball, ground, impact);
    Swerve(ball);
    ball.position += InStep(ball.velocity);
}

IntQuaternion SpinAbout(const SVector3& axis, SFix turn)
{
    constexpr SFix kMax = 0.49_fix * SFix::kPi;
    return IntQuaternion::FromAngleAxis(SFix::Clamp(turn, -kMax, kMax), axis);
}

IntQuaternion Turned(const IntQuaternion& rotation, const IntQuaternion& spin)
{
    const SVector3 angles = spin.ToEuler();
    IntQuaternion turn;
    turn.SetEuler(angles.x, angles.y, angles.z);
    return (turn * rotation).Normalized();
}

} // namespace drevan::BallFlight
