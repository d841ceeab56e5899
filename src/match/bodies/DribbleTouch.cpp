// How the ball moves after the touch of a player who runs on with it.

#include "animation/AnimationDatabase.h"
#include "match/bodies/BallTouchSolver.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan::BallTouchSolver {

namespace {

/// Returns the direction in which a body with that yaw faces.
SVector3 Forward(SFix yaw) { return SVector3(0, -1, 0).GetRotated2D(yaw); }

/// Scales the speeds of sprints to the player's own top speed.
SFix ScaleSprintSpeed(SFix speed, SFix topSpeed)
{
    constexpr SFix kSprint = GameDefines::kWalkSprintSwitch;
    if (speed < kSprint) return speed;
    return kSprint + (speed - kSprint) * (topSpeed - kSprint) / (GameDefines::kSprintVelocity - kSprint);
}

/// Returns by how much the player may be faster than the end of his clip, in m/s.
SFix LeadAllowance(const Touch& touch, const HumanoidAnimation& clip, SVector3 endFacing)
{
    const ActionCandidate& command = touch.plan.command;
    if (AnimationDatabase::GaitOfSpeed(clip.EndSpeed()) == Gait::Idle) return 0;
    if (command.desiredSpeed < GameDefines::kDribbleWalkSwitch) return 0;
    const SFix maxLead = command.desiredSpeed > GameDefines::kWalkSprintSwitch ? 1.8_fix * 0.6_fix : 0.6_fix;
    const SFix now = FixMath::Unscaled(IntVector3::Dot(touch.motion.facing, command.desiredDirection));
    const SFix then = endFacing.Dot(command.desiredDirection.ToSVector3());
    return maxLead * SFix::Min(now * 0.5_fix + 0.5_fix, then * 0.5_fix + 0.5_fix);
}

/// Returns where the player touches the ball next, relative to his position at that time.
SVector3 ContactOffset(const Touch& touch, SFix speed, SFix extraDistance)
{
    const SFix ballHeight = FixMath::Unscaled(touch.player.GetMatch().ball.CurrentPos().z);
    const SVector3 offset = DribbleBallOffset(speed, touch.endBodyYaw - touch.motion.yaw, ballHeight);
    const SFix distance = offset.GetLength() + extraDistance + Nervousness(touch.player) * 3;
    const SFix bounce = FixMath::InverseLerp(ballHeight, 0.5_fix, 1) * 0.5_fix;
    return Forward(touch.endBodyYaw) * distance + offset * bounce * 0.5_fix +
           touch.motion.snappedDirection.ToSVector3() * bounce * 0.5_fix;
}

/// Returns the factor for the clip's gait: the faster the player runs on, the farther the ball has to roll.
SFix GaitFactor(const AnimationProperties& clip)
{
    if (clip.Has(ClipWord::walk) && clip.Has(ClipWord::accel)) return 1.25_fix;
    if (clip.Has(ClipWord::sprint))
        return clip.Has(ClipWord::nondecel) || !clip.Has(ClipWord::decel) ? 1.25_fix : 1.3_fix;
    if (clip.Has(ClipWord::walk)) return 1.3_fix;
    return clip.Has(ClipWord::idle) ? 1.2_fix : 1.0_fix;
}

} // namespace

SVector3 DribbleBallOffset(SFix speed, SFix relativeYaw, SFix ballHeight)
{
    const SFix distance = 0.34_fix + speed * 80 / 1000;
    if (speed < GameDefines::kIdleDribbleSwitch) relativeYaw = 0;
    const SVector3 ahead(0, -0.8_fix * distance, 0), aside(0, -0.2_fix * distance, 0);
    return (ahead + aside.GetRotated2D(relativeYaw)) * (1 - SFix::Clamp((ballHeight - 0.11_fix) / 4, 0, 0.5_fix));
}

SVector3 DribbleTouchVelocity(const Touch& touch, SFix extraDistance, Spin& spin)
{
    const MatchPlayer& player = touch.player;
    const Match& match = player.GetMatch();
    const ActionCandidate& command = touch.plan.command;
    const HumanoidAnimation& clip = match.content.animations.GetAnimation(touch.plan.animationIndex);
    const SVector3 endFacing = Forward(touch.predictedEndYaw);

    // The run after the touch: as the clip ends, and a little towards the wanted direction
    const SFix topSpeed = player.TopSpeed();
    const SFix wantedSpeed = command.desiredSpeed * 0.7_fix + player.Controller().WishedSpeed() * 0.3_fix;
    SVector3 wanted = (command.desiredDirection * wantedSpeed).ToSVector3();
    const SFix clipSpeed = ScaleSprintSpeed(FixMath::Unscaled(touch.plan.pathEndVelocity.Length()), topSpeed);
    const SFix speed = SFix::Clamp(ScaleSprintSpeed(wanted.GetLength(), topSpeed), clipSpeed,
                                   clipSpeed + LeadAllowance(touch, clip, endFacing));
    wanted = wanted.GetNormalized(endFacing) * speed;

    // Place and time of the next touch
    const SFix pace = FixMath::InverseLerp(speed, 0, GameDefines::kSprintVelocity);
    const SFix leadTime = pace * pace * 0.6_fix + 0.25_fix;
    const SVector3 offset = ContactOffset(touch, speed, extraDistance);
    const bool endsIdle = AnimationDatabase::GaitOfSpeed(clip.EndSpeed()) == Gait::Idle;
    const SFix straight = endsIdle ? 1.0_fix : player.HasBallInReach() ? 0.7_fix : 0.9_fix;
    const SVector3 end = touch.predictedEndPosition.ToSVector3();
    const SVector3 target =
        (end + endFacing * speed * leadTime + offset) * straight + (end + wanted * leadTime + offset) * (1 - straight);
    const SVector3 toTarget = target - match.ball.CurrentPos().Flat().ToSVector3();
    const SFix clipRemaining =
        SFix(clip.EffectiveFrameCount() - touch.plan.frame) * 10 / 1000 * player.InverseAgilityFactor();
    const SFix skill = 0.35_fix + player.GetStat(PlayerStat::TechDribble) * 0.1_fix;
    const SFix time = (clipRemaining + leadTime + 0.08_fix) * skill * 1.1_fix;

    // Strength of the push that this takes
    SFix push = clip.EndSpeedKey() < 10000 ? SFix::Sqrt(toTarget.GetLength() / 1.4_fix)
                                           : SFix::Pow(toTarget.GetLength() / time, 0.7_fix);
    push *= GaitFactor(clip.properties);
    const SFix control = 1.45_fix - SFix::Clamp(player.GetStat(PlayerStat::TechBallControl), 0.3_fix, 1) * 0.1_fix;
    const SFix sprint = FixMath::InverseLerp(speed, GameDefines::kWalkVelocity, GameDefines::kSprintVelocity - 0.8_fix);
    push *= 1 - sprint + control * sprint;
    SVector3 velocity = toTarget.GetNormalized(Forward(touch.endBodyYaw)) * push + SVector3(0, 0, 0.08_fix);
    if (match.ball.CurrentPos().z > 3000) velocity *= 0.7_fix;

    const SFix ballSpeed = velocity.GetLength();
    const SFix turn = SFix::kPiTimes2 * ballSpeed - SFix::Pow(FixMath::InverseLerp(ballSpeed, 0, 10), 0.7_fix) * 30;
    const SVector3 axis = (offset.GetNormalized() * 0.6_fix + velocity.GetNormalized() * 0.4_fix).GetNormalized();
    spin = {axis.y * turn, axis.x * turn, 0};
    return velocity;
}

SVector3 ControlTouchVelocity(const Touch& touch, Spin& spin)
{
    const MatchPlayer& player = touch.player;
    const ErrorFactors error = TouchErrorFactors(player, touch.pushVector.ToSVector3());
    const SFix clumsiness = SFix::Clamp(1 - player.GetStat(PlayerStat::TechBallControl), 0, 1);
    const SVector3 incoming = player.GetMatch().ball.GetMovementL().ToSVector3();
    SVector3 velocity = DribbleTouchVelocity(touch, error.distance, spin);
    velocity.z += (incoming.z * error.height + error.height * 4) * clumsiness;
    return velocity * (1 - error.movement) + incoming * error.movement;
}

} // namespace drevan::BallTouchSolver
