/*
 * Plays out the moment at which a body's clip touches the ball. Resolve() compares the real ball
 * with the planned contact, stores the deviation as `error` and picks a handler by action. A
 * handler typically works out the ideal velocity, mixes in an uncontrolled one in proportion to
 * `error`, asks whether the player may touch the ball, and only then changes the ball, the
 * possession and the team's record of touches. `error` therefore has to be set before any handler
 * that uses it.
 */
#include "match/bodies/ContactTouch.h"

#include "animation/HumanoidAnimation.h"
#include "match/ai/PlayersNear.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

IntVector3 ToInt(const SVector3& metres) { return IntVector3::FromSVector3(metres); }
// Falls back to a given vector, by default an empty one, where the input has no direction.
IntVector3 Unit(IntVector3 vector, IntVector3 fallback = {}) { return vector.NormalizedOr(fallback); }

} // namespace

ContactTouch::ContactTouch(SHumanoid& body, AnimationPlan& plan)
    : body(body), plan(plan), player(body.Player()), team(player.GetTeam()), match(player.GetMatch()), ball(match.ball),
      clip(body.CurrentAnimation()), motion(body.Motion()), ballPosition(ball.CurrentPos()),
      ballVelocity(ball.GetMovementL())
{
}

// Returns how badly the ball is missed, from a deviation relative to the tolerance. Subtracting
// 0.001 forgives tiny gaps: 4 at a tolerance of 4000 counts as none.
SFix ContactTouch::Error(int64_t distance, int64_t tolerance)
{
    const SFix off = SFix::Clamp(SFix(distance) / tolerance - 0.001_fix, 0, 1);
    return FixMath::SineEase(FixMath::SineEase(off, 1), 0.5_fix);
}

// Leaves the ball alone if it is too far from the planned contact. Headers allow less deviation
// than other touches.
void ContactTouch::Resolve()
{
    const bool holdsBall = !clip.properties.incomingRetainState.empty();
    const int64_t tolerance = holdsBall ? kMetre : clip.properties.Has(ClipWord::header) ? 3000 : 4000;
    // A held ball has no deviation by definition, but still has to pass the height check below.
    const int64_t distance =
        holdsBall ? 0 : IntVector3::Distance(ballPosition, plan.contactPosition + plan.shiftSinceStart);
    if (distance >= tolerance) return;
    IntVector3 clipBall;
    clip.GetExtension("football")->TryGetPosition(plan.contactFrame, clipBall);
    // Scales the height to the player as ContactSearch does, so both expect the ball at the same
    // place.
    const SFix height = player.GetPlayerData().Height / GameDefines::kDefaultPlayerHeight * clipBall.z;
    if (std::abs(SFix::ToLong(height) - ballPosition.z) >= kMetre) return;

    error = Error(distance, tolerance);
    using enum PlayerAction;
    switch (plan.action) {
    case Trap: Receive(); break;
    case BallControl:
        // The same action covers two situations: a player who already has the ball at his feet
        // pushes it on, another one has to bring it under control first.
        if (player.HasBallInReach())
            Dribble();
        else
            Receive();
        break;
    case FakeShot: Dribble(); break;
    case ShortPass:
    case ThroughPass:
    case ChipPass:
    case HighPass:
    case CrossPass:
    case ChipShot: Pass(); break;
    case Shot: Shoot(); break;
    case Interfere: PokeAway(); break;
    case Deflect: Save(); break;
    case Sliding: Slide(); break;
    default: break;
    }
}

void ContactTouch::Receive()
{
    Spin spin;
    const IntVector3 wanted = ToInt(BallTouchSolver::ControlTouchVelocity(SolverTouch(), spin));
    // An error of 0.25 gives three quarters of the wanted velocity and a quarter of the rebound.
    // The weight of the spin drops likewise, from 0.5 to 0.375.
    const IntVector3 velocity = wanted * (1 - error) + ReboundVelocity() * error;
    if (!ball.CanTouchBall(player, true)) return;
    Send(Boosted(velocity), {spin.x, spin.y, 0}, 0.5_fix * (1 - error));
    KeepBall();
}

void ContactTouch::Dribble()
{
    Spin spin;
    const IntVector3 wanted = ToInt(BallTouchSolver::DribbleTouchVelocity(SolverTouch(), 0, spin));
    // Unlike in Receive(), a poor touch lets the ball keep its own velocity instead of rebounding.
    const IntVector3 velocity = wanted * (1 - error) + ballVelocity * error;
    if (!ball.CanTouchBall(player, true)) return;
    // Comes after the permission check, so a touch that doesn't take place deceives nobody.
    if (player.PossessionTime() > 300 && HasLargeSpeedChange()) { // a feint deceives the nearest opponent
        MatchPlayer* opponent = AiEvaluator::NearestTeammate(team.Opponent(), motion.position, false);
        if (opponent && IntVector3::Distance(opponent->Position(), motion.position) < 10 * kMetre)
            opponent->StartBallPerceptionOffset(plan.startVelocity / 2);
    }
    Send(Boosted(velocity), {spin.x, spin.y, 0}, 0.6_fix * (1 - error));
    KeepBall();
}

bool ContactTouch::HasLargeSpeedChange() const
{
    // Compares vectors, so a sharp turn at constant speed counts too: 90 degrees at 3 * kMetre
    // make a difference of about 4.2 * kMetre.
    return IntVector3::Distance(plan.pathEndVelocity, plan.startVelocity) > 3 * kMetre;
}

void ContactTouch::PokeAway()
{
    Spin spin;
    const IntVector3 wanted = ToInt(BallTouchSolver::ControlTouchVelocity(SolverTouch(), spin));
    const IntVector3 away = Unit(ballPosition.Flat() - motion.position);
    const int64_t lift = FixMath::RandomLong(5000, 15000);
    // Half of a controlled touch, plus a push away from the player and a random lift, so the
    // result is less predictable than a pass.
    const IntVector3 velocity = wanted / 2 + away * 4 + IntVector3(0, 0, lift);
    if (!ball.CanTouchBall(player, true)) return;
    LetHeaderThrough();
    Send(Boosted(velocity * (1 - error) + ReboundVelocity() * error), {spin.x, spin.y, 0.3_fix * (1 - error)}, 1);
    TakePossession();
    RegisterTouch(TouchIntent::Accidental);
}

void ContactTouch::Slide()
{
    const IntVector3 away = clip.properties.ballDirection.RotatedXY(motion.yaw);
    const IntVector3 velocity = away * 6 - ballVelocity * 28 / 100 + IntVector3(0, 0, 2 * kMetre);
    if (!ball.CanTouchBall(player, true)) return;
    // Calls the ball directly rather than through Send(), so no rotation is set.
    ball.Touch(Boosted(velocity * (1 - error) + ballVelocity * error), plan.action, &player);
    TakePossession();
    RegisterTouch(TouchIntent::Accidental);
}

/// A goalkeeper catches the ball if the clip ends with it in his hands; otherwise he parries it.
void ContactTouch::Save()
{
    TouchQuality quality = plan.command.touchQuality;
    const SkillEventRecord* skill = player.ActiveSkillEventRecord(PlayerAction::Deflect);
    if (skill && skill->move == SkillMoveKind::supersave) {
        // Raises the quality by one level. This order matters: the other way round, a BadTouch
        // would become a Touch and then Normal.
        if (quality == TouchQuality::Touch) quality = TouchQuality::Normal;
        if (quality == TouchQuality::BadTouch) quality = TouchQuality::Touch;
    }
    const bool mayTouch = ball.CanTouchBall(player, true);
    const bool isParry = clip.properties.failedSave > 0;
    // A failing dive with a Miss leaves the ball untouched, so it flies on.
    if (isParry && quality == TouchQuality::Miss) return;
    const bool spoils = quality == TouchQuality::Touch || quality == TouchQuality::BadTouch;
    // A catch needs a clip that ends with the ball held, and nobody else holding it. Poor quality
    // prevents it only for clips with failedSave above 0. The ball isn't given a velocity, as it
    // now belongs to the goalkeeper.
    if (mayTouch && !(isParry && spoils) && !match.ForcedBallOwner() && !clip.properties.outgoingRetainState.empty()) {
        match.SetForcedBallOwner(&player);
        const bool isOurs = &team == &match.UserTeam();
        match.outbox.Send(PlaySound{isOurs ? MatchSound::AwayAttackFailed : MatchSound::HomeAttackFailed});
        RegisterTouch(TouchIntent::Accidental);
        return;
    }
    if (!mayTouch) return;
    Send(Boosted(ParryVelocity(quality)), {}, 0.2_fix * (1 - error));
    TakePossession();
    RegisterTouch(TouchIntent::Accidental);
}

IntVector3 ContactTouch::ParryVelocity(TouchQuality quality) const
{
    const IntVector3 incoming = ballVelocity.Flat(), own = motion.velocity;
    // Dividing by kMetre leaves a plain factor for the unit vectors below: a ball at 20 * kMetre
    // and a goalkeeper at 2 * kMetre give 6 + 5 = 11.
    int64_t speed = (incoming.Length() * 3 / 10 + own.Length() * 25 / 10) / kMetre;
    const int64_t goalSide = team.OwnGoalSide(), goalLine = GameDefines::pitchHalfWL;
    IntVector3 velocity;
    if (ballPosition.z > 18000) { // tipped up
        const IntVector3 up{0, 0, ballPosition.z + own.Length()};
        velocity = Unit(incoming / 10 + own + up, IntVector3::AxisZ) * speed;
    } else if (IntVector3::Distance(motion.position, body.State().basePosition) <= 2 * kMetre) {
        const int64_t aside = FixMath::RandomLong(-kMetre, kMetre);
        // Away from his own goal, with a random share to the side.
        const IntVector3 out = IntVector3(-goalSide * 4 * kMetre, aside, 0);
        velocity = Unit(-incoming / 10 + own * 2 + out) * speed;
        velocity.z += 12000;
    } else {
        velocity = Unit(-incoming / 15 + own * 3) * speed;
    }

    const int64_t side = FixMath::SignNonZeroL(ballPosition.y);
    // With the factor at the end, such a ball keeps 0.7 * 0.7 = 0.49 of the speed.
    if (quality == TouchQuality::BadTouch) { // barely deflected
        const SFix share = SFix::Random(0.8_fix, 0.9_fix);
        velocity = velocity.RotatedXY(IntVector3::SignedAngleXY(incoming, velocity) * share) * 0.7_fix;
    } else if (FixMath::SignNonZeroL(own.y) == side) {
        IntVector3 target{goalLine * goalSide, 0, 0};
        if (ballPosition.z > 15000 && std::abs(ballPosition.x) > goalLine - 2 * kMetre) { // over the bar
            target.y = ballPosition.y + FixMath::RandomLong(0, kMetre);
            target.z = GameDefines::goalHeightL + FixMath::RandomLong(3 * kMetre, 4 * kMetre);
            speed = speed * 12 / 10;
        } else { // past the post
            // Aims at least one kMetre outside the post, on the ball's side.
            target.y = side * (GameDefines::goalHalfWidthL + FixMath::RandomLong(kMetre, 3 * kMetre));
        }
        velocity = Unit(target - ballPosition) * speed;
    }
    return velocity * 0.7_fix;
}

// Ignores `error` and the extra power of Boosted(), unlike Receive().
void ContactTouch::Control()
{
    Spin spin;
    IntVector3 velocity = ToInt(BallTouchSolver::ControlTouchVelocity(SolverTouch(), spin));
    if (plan.command.specialMove & SpecialMove::KnockOn) velocity = velocity * 13500 / 10000;
    const int64_t speed = velocity.Length(), limit = 8 * kMetre;
    if (speed > limit) { // the better the ball control, the more of the excess is taken off
        const SFix skill = SFix::Clamp(player.GetStat(PlayerStat::TechBallControl), 0.5_fix, 1);
        const SFix excess = SFix(speed - limit) / speed;
        // At 10 * kMetre the excess is 0.2. A skill of 0.5 gives 0.7 + 0.2 * 0.65 = 0.83, a skill
        // of 1 gives 0.7 + 0.2 * 0.3 = 0.76.
        velocity *= 0.9_fix - excess + excess * (1 - 0.7_fix * skill);
    }
    if (!ball.CanTouchBall(player, true)) return;
    Send(velocity, {spin.x, spin.y, 0}, 0.2_fix);
    RunWithBall();
    RegisterTouch(BallTouchSolver::TouchIntentOfBone(clip.properties.contactBone));
    player.UpdateBallReach();
}

BallTouchSolver::Touch ContactTouch::SolverTouch() const
{
    const BodyState& state = body.State();
    return {player,
            plan,
            motion,
            state.pushVector,
            state.predictedEndPosition,
            state.predictedEndYaw,
            state.baseYaw + clip.EndMoveAngle() + clip.EndYawOffset() + plan.yawCorrection.end};
}

IntVector3 ContactTouch::ReboundVelocity() const
{
    const IntVector3 away = Unit(ballPosition.Flat() - motion.position);
    // A ball flying straight at the player gets a factor of 0 and stops, one passing sideways
    // keeps its speed, and one already moving away is doubled.
    return ballVelocity * (1 + SFix::Cos(IntVector3::SignedAngleXY(ballVelocity, away)));
}

/// Adds the extra power that abilities give to touches.
IntVector3 ContactTouch::Boosted(IntVector3 velocity) const
{
    const SFix power = player.GetStat(PlayerStat::SpecialTouchballPower);
    // Adds a fixed amount to the speed and keeps the direction: a power of 2 turns 10 * kMetre
    // into 12 * kMetre.
    return velocity * (1 + power * kMetre / velocity.Length());
}

void ContactTouch::Send(IntVector3 velocity, Spin spin, SFix spinWeight)
{
    ball.SetRotation(spin.x, spin.y, spin.z, spinWeight);
    ball.Touch(velocity, plan.action, &player);
}

void ContactTouch::TakePossession()
{
    if (plan.command.specialMove != SpecialMove::None) player.OnAnimTouch(plan.command.specialMove);
    RunWithBall();
}

/// Makes this player the dribbler, in place of whoever touched the ball last.
void ContactTouch::RunWithBall()
{
    MatchPlayer* former = match.LastToucher();
    // Without the second check the player would briefly stop dribbling between his own touches.
    if (former && former != &player) former->SetDribbling(false);
    player.SetDribbling(true);
}

/// Ends a touch after which the player runs on with the ball.
void ContactTouch::KeepBall()
{
    const SpecialMove move = player.ActiveSpecialMove();
    // Reports the move that is active on the player, while TakePossession() reports the one in the
    // command, so both may be reported for one touch.
    if (plan.action != PlayerAction::Trap && move & (SpecialMove::Dash | SpecialMove::KnockOn))
        player.OnAnimTouch(move);
    TakePossession();
    RegisterTouch(BallTouchSolver::TouchIntentOfBone(clip.properties.contactBone));
    player.UpdateBallReach();
}

// Unlike KeepBall(), this doesn't make the player the dribbler, as the ball leaves him.
void ContactTouch::RegisterKick()
{
    if (plan.command.specialMove != SpecialMove::None) player.OnAnimTouch(plan.command.specialMove);
    RegisterTouch(BallTouchSolver::TouchIntentOfBone(clip.properties.contactBone));
}

void ContactTouch::RegisterTouch(TouchIntent intent) { team.RegisterBallTouch(player, &plan, intent); }

} // namespace drevan
