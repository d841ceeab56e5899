/*
 * Turns a chosen pass or shot into ball velocity and spin at the moment of the touch. Pass() and
 * Shoot() both settle the aim in the plan first, since the velocity is worked out from it, and
 * then mix in the player's error. Both give up if the ball can't be touched; otherwise Send() gets
 * the result, and the sound and the bookkeeping for team and player follow. Positions and
 * velocities are integers with 10000 to the metre, while speeds held in SFix are in m/s.
 */
#include "match/bodies/ContactTouch.h"

#include "animation/HumanoidAnimation.h"
#include "data/GameplayUtil.h"
#include "data/MatchData.h"
#include "match/ai/Kicks.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

// Passes and shots.

namespace drevan {

namespace {

SFix Metres(IntVector3 vector) { return FixMath::Unscaled(vector.Length()); }

} // namespace

void ContactTouch::Pass()
{
    const PlayerAction action = plan.action;
    // With a pass, the order that the user or the coach has given to the team loses weight.
    const TeamFocus focus = team.Focus();
    if (team.FocusLevel() > 30 &&
        (focus == TeamFocus::focusPass || focus == TeamFocus::focusThrough || focus == TeamFocus::focusDribble))
        team.SetFocus(focus, 30);
    ActionTarget& kick = plan.command.target;
    // The receiver is looked up again after this call because the kick is handed over for changes,
    // and PassVelocity() reads its strength and launch direction afterwards.
    const IntVector3 target = AiEvaluator::BuildKick(player, plan.command.specialMove, plan.command.action, kick,
                                                     player.UserSlotControlled(), match.PlayerByIndex(kick.receiver));
    MatchPlayer* receiver = match.PlayerByIndex(kick.receiver);
    IntVector3 velocity = ApplyKickError(PassVelocity(kick, target));

    Spin spin;
    if (action == PlayerAction::HighPass || action == PlayerAction::CrossPass) {
        // The spin runs against the curl. A curl of 0.5 gives a cross a spin.z of -50, but a high
        // pass keeps a fifth of it and gets -10.
        SFix curl = BallTouchSolver::CurlOf(motion.snappedDirection, velocity);
        if (action == PlayerAction::HighPass) curl *= 0.2_fix;
        velocity = BallTouchSolver::Curled(velocity, curl);
        spin.z = curl * -100;
    }
    // Crosses count with the low passes here, unlike in isHigh. At 20 m/s the speed is clamped to
    // 15, so a high pass gets a roll of 15 and the others get -6.
    const SFix roll = SFix::Clamp(Metres(velocity), 0, 15) * (action == PlayerAction::HighPass ? SFix(1) : -0.4_fix);
    const SVector3 direction = velocity.NormalizedOr({}).ToSVector3();
    spin.x = direction.y * roll;
    spin.y = direction.x * roll;

    // From here on the pass is really played. Leaving now skips the sound, the receiver and the
    // records, but the lowered focus and the built kick remain.
    if (!ball.CanTouchBall(player, true)) return;
    BallTouchSolver::ApplyHeaderPressure(velocity, player);
    velocity = Boosted(velocity);
    if (action == PlayerAction::ShortPass || action == PlayerAction::ThroughPass)
        velocity = AiEvaluator::AdjustPassTarget(velocity, target, player, receiver);
    // A short pass keeps its full spin weight however bad the touch; for other passes an error of
    // 0.5 leaves 0.45.
    Send(velocity, spin, action == PlayerAction::ShortPass ? SFix(1) : 0.9_fix * (1 - error));

    const bool isHigh = action == PlayerAction::HighPass || action == PlayerAction::CrossPass;
    if (match.ForcedBallOwner() != &player) SendKickSound(MatchSound::Pass, velocity, 0.7_fix);
    team.SetLastTouchQuality(BallTouchSolver::CrossQuality(player, receiver));
    player.Controller().OnActiveChanged(); // also resets the intent to cross
    LetHeaderThrough();
    if (receiver && !isHigh) team.SetPassReceiver(receiver);
    RegisterKick();
    team.Routines().RecordPass(player, action, receiver);
    if (isHigh) {
        team.Opponent().FlagHighBall();
        team.FlagHighBall();
    }
    if (match.LastToucher() == &player) player.DribbleSucceeded();
}

/// Returns the velocity of a pass: along the launch direction, or straight at the target for a ball above 1.5 m.
IntVector3 ContactTouch::PassVelocity(const ActionTarget& kick, IntVector3 target) const
{
    SFix power = kick.kickStrength;
    if (plan.action == PlayerAction::ChipPass || plan.action == PlayerAction::ChipShot)
        power *= 0.5_fix;
    else if (!team.IsUserControlled(player.GetPlayerIndex()) && match.RestartBeingTaken() == SetPieceType::Corner)
        power *= 0.8_fix;
    SFix base = 0.25_fix;
    if (plan.action == PlayerAction::ShortPass) {
        // A teamPower of 30 after the division raises the base from 0.25 to 0.35.
        const int64_t teamPower = team.GetTeamData().TeamPower / 10000;
        base += 0.1_fix * FixMath::InverseLerpToSFix(teamPower, 1, 30);
        base += 0.05_fix * FixMath::InverseLerpToSFix(teamPower, 30, 1000);
    }

    int64_t speed = 36;
    IntVector3 direction = kick.launchDirection;
    if (ballPosition.z >= 15000) {
        const auto toTargetAt = [&](int64_t height) { return IntVector3{target.x, target.y, height} - ballPosition; };
        // Aims 0.15 m above the ground if that point is within 20 m, otherwise 0.4 m. The launch
        // direction of the kick is dropped.
        const IntVector3 toTarget = toTargetAt(toTargetAt(1500).Length() <= 20 * kMetre ? 1500 : 4000);
        speed = toTarget.Length() >= 3 * kMetre ? 18 : 8;
        if (player.IsGoalkeeper()) speed = speed * 3 / 2;
        direction = toTarget.NormalizedOr({});
    }
    // With a power of 0.5 and a base of 0.25 the factor is 1, so a ball on the ground leaves at 36
    // m/s before ApplyKickError() caps it.
    IntVector3 velocity = direction * speed * (power * 1.5_fix + base);
    if (ballPosition.z > 3000 && ballPosition.z < 15000) {
        velocity *= 0.8_fix;
        // Comes on top of the 0.8 above, so a ball between 0.3 and 1.5 m keeps only 0.24 of its
        // climb.
        velocity.z = SFix::ToLong(velocity.z * 0.3_fix);
    }
    return velocity;
}

IntVector3 ContactTouch::CapKickPower(IntVector3 velocity, SFix maxSpeed)
{
    const SFix excess = Metres(velocity) - maxSpeed;
    if (excess <= 0) return velocity;
    velocity = velocity.NormalizedOr({}) * maxSpeed;
    // The height is added after the cut, so the result can exceed maxSpeed a little. At 40 m/s
    // with a limit of 30, the ball gets 2.5 m/s of lift, which is also the most it can get.
    velocity.z += SFix::ToLong(SFix::Clamp(excess, 0, 10) * 2500);
    return velocity;
}

IntVector3 ContactTouch::ApplyKickError(IntVector3 velocity) const
{
    const bool isHigh = plan.action == PlayerAction::HighPass || plan.action == PlayerAction::CrossPass;
    // A factor of 0 in the clip means no limit of its own and counts as 1.
    const SFix power = clip.properties.touchMaxPowerFactor == 0 ? SFix(1) : clip.properties.touchMaxPowerFactor;
    const SFix push = FixMath::Unscaled(body.PushStrength());
    // A low pass from a still ball may reach 30 m/s, or 22.5 once the push strength is 0.1 or
    // more. An incoming ball adds 30% of its speed.
    const SFix maxSpeed =
        (isHigh ? 42 : 30) * (0.7_fix * power + 0.3_fix) * (1 - SFix::Clamp(push * 2.5_fix, 0, 0.25_fix)) +
        0.3_fix * Metres(ballVelocity);
    velocity = CapKickPower(velocity, maxSpeed);

    SFix difficulty = clip.properties.touchDifficultyFactor;
    if (isHigh)
        difficulty *= 1 - 0.9_fix * player.GetStat(PlayerStat::TechHighPass);
    else if (plan.action != PlayerAction::ChipShot)
        difficulty *= SFix::Clamp(1 - player.GetStat(PlayerStat::TechShortPass), 0, 0.2_fix);
    const SFix chance = match.IsLockstep() ? SFix(1) : GameplayUtil::AttributeChance(match.GetDifficulty());
    const BallTouchSolver::ErrorFactors errors =
        BallTouchSolver::TouchErrorFactors(player, body.State().pushVector.ToSVector3());
    const SFix distance = errors.distance * chance, height = errors.height * chance;
    // A distance error of 0.5 makes the ball 15% slower and lifts it by 0.75 m/s.
    velocity *= 1 - 0.3_fix * distance;
    velocity.z += SFix::ToLong(distance * 15000);
    // A ball falling at 2 m/s cancels the height error; a faster one presses the kick down.
    velocity.z += FixMath::Scaled(FixMath::Unscaled(ballVelocity.z) * height * 0.5_fix + height);
    const SFix slip = SFix::Random(0.2_fix, 1);
    velocity.z += FixMath::Scaled(difficulty * chance * 5 * slip);
    return velocity;
}

void ContactTouch::Shoot()
{
    // Has to be stored before SolverTouch() is called, as the solver takes the aim from the plan.
    plan.command.target.launchDirection = AiEvaluator::ResolveShotTarget(player, plan.command);
    Spin spin;
    const IntVector3 wanted = IntVector3::FromSVector3(BallTouchSolver::ShotVelocity(SolverTouch(), spin));
    // At an error of 1, a third of the ball's old velocity survives in the shot.
    IntVector3 velocity = wanted * (1 - error / 3) + ballVelocity * error / 3;
    player.GetTeam().ClearFocus();
    if (!ball.CanTouchBall(player, true)) return;
    LetHeaderThrough();
    if (match.RestartBeingTaken() == SetPieceType::Penalty) velocity.z = SFix::ToLong(velocity.z * 0.7_fix);
    Send(velocity, spin, 0.7_fix * (1 - error));

    SendKickSound(MatchSound::Shot, velocity, 0.9_fix);
    if (match.LastToucher() == &player) player.DribbleSucceeded();
    RegisterKick();
    if (team.IsLocalTeam()) match.AddScoreDamage(DamageCategory::Shot, SFix::Abs(team.DamageToKeeper().Total()));
    player.RecordShot();
}

void ContactTouch::SendKickSound(MatchSound sound, IntVector3 velocity, SFix exponent)
{
    // An exponent below 1 lifts the middle of the range: a pass at 22 m/s is halfway between 4 and
    // 40 and sounds at about 0.62 instead of 0.5.
    const SFix strength = SFix::Pow(FixMath::InverseLerp(Metres(velocity), 4, 40), exponent);
    match.outbox.Send(PlaySound{sound, strength});
}

/// Lets a header past the players close by, who would otherwise block it at once.
void ContactTouch::LetHeaderThrough()
{
    if (clip.properties.Has(ClipWord::header))
        ball.SetCollisionNeg(match.SimTime() + GameDefines::kHighBallCollisionNeg);
}

} // namespace drevan
