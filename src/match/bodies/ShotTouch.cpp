// Where a shot goes, and how well it is hit.

#include "animation/AnimationDatabase.h"
#include "match/bodies/BallTouchSolver.h"
#include "match/bodies/RootPath.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan::BallTouchSolver {

namespace {

/// A shot at the moment of contact. Qualities range from 0 to 1.
struct Strike {
    // Has to stay the first member: the initializers of the clip, the ball and the goal distance
    // go through GetMatch() or AttackSide(), which read it.
    const MatchPlayer& player;
    const HumanoidAnimation& clip;
    const ActionTarget& target;
    const bool isHeader;
    const bool isFreeKick;
    const IntVector3 ball;
    // From the player, not the ball, to the middle of the attacked goal line, in 1/10000 m.
    const int64_t goalDistance;
    SFix power;
    SFix bodySpeed;    ///< m/s
    SFix calm;         ///< 1 if nobody pushes the player
    SFix angleQuality; ///< how well the player's run suits the direction of the kick
    SFix impact;       ///< how fast the player and the ball meet

    explicit Strike(const Touch& touch);

    const Match& GetMatch() const { return player.GetMatch(); }
    SFix Stat(PlayerStat stat) const { return player.GetStat(stat); }
    int32_t AttackSide() const { return player.GetTeam().AttackSide(); }
    /// Returns the direction from the ball to a point of the goal line.
    IntVector3 Toward(int64_t y) const
    {
        // The point lies on the ground, so a ball in the air gives a direction that also leads
        // downwards. If the ball is exactly at the point, the result is zero.
        return (IntVector3(AttackSide() * GameDefines::pitchHalfWL, y, 0) - ball).NormalizedOr({});
    }
};

Strike::Strike(const Touch& touch)
    : player(touch.player), clip(GetMatch().content.animations.GetAnimation(touch.plan.animationIndex)),
      target(touch.plan.command.target), isHeader(player.IsHeaderAnim()),
      isFreeKick(GetMatch().RestartBeingTaken() == SetPieceType::FreeKick), ball(GetMatch().ball.CurrentPos()),
      goalDistance(IntVector3::Distance({AttackSide() * GameDefines::pitchHalfWL, 0, 0}, player.Position())),
      power(target.kickStrength)
{
    // The run is taken from the clip's path at the frame of contact. Turning it by the body's yaw
    // brings it into the same frame as the ball's movement and the kick.
    const SVector3 velocity = SamplePath(clip.RootPath(), touch.plan.frame, 0).RotatedXY(touch.motion.yaw).ToSVector3();
    bodySpeed = velocity.GetLength();
    const SFix push = FixMath::Unscaled(touch.pushVector.Length());
    // A push of 0.05 halves the calm, and one of 0.1 uses it up.
    calm = 1 - FixMath::InverseLerp(push, 0, 0.1_fix);
    // Uses the difference of the two velocities, so a ball that rolls along with the runner has
    // little impact, while a difference of 5 m/s gives 0.5.
    impact = FixMath::InverseLerp((velocity - GetMatch().ball.GetMovementL().ToSVector3()).GetLength(), 0, 10);

    // The best kick goes a little to the side of the run.
    const SVector3 facing = touch.motion.facing.ToSVector3();
    const bool isStanding = AnimationDatabase::GaitOfSpeed(bodySpeed) == Gait::Idle;
    // A standing body has no useful direction of movement, so its facing takes the place of the
    // run.
    const SVector3 run = isStanding ? facing : velocity.GetNormalized(facing);
    const SVector3 kick = target.launchDirection.ToSVector3();
    const auto angleTo = [&](SFix aside) { return SFix::Abs(run.GetAngle2D(kick.GetRotated2D(aside * SFix::kPi))); };
    // The ideal is 0.2 pi, or 36 degrees, to either side. A kick straight along the run is 0.2 off
    // and enters the easing as 0.8; one at 90 degrees is 0.3 off and enters as 0.7.
    const SFix angle = SFix::Min(angleTo(-0.2_fix), angleTo(0.2_fix)) / SFix::kPi;
    angleQuality = FixMath::SineEase(1 - SFix::Clamp(angle, 0, 1), 0.8_fix);
}

/// Returns the speed of the shot in m/s.
SFix SpeedOf(const Strike& strike)
{
    const SFix run = SFix::Pow(FixMath::InverseLerp(strike.bodySpeed, 0, GameDefines::kSprintVelocity), 0.3_fix);
    // Each factor has a floor, so even the worst angle, a standing start and a hard push together
    // leave 0.7 * 0.8 * 0.5 = 0.28 of the speed.
    const SFix quality = (0.7_fix + SFix::Pow(strike.angleQuality, 0.8_fix) * 0.3_fix) * (0.8_fix + run * 0.2_fix) *
                         (0.5_fix + strike.calm * 0.5_fix);
    // Within 12 m even a slight tap counts as a power of 0.2.
    const SFix power = strike.goalDistance < 120000 ? SFix::Clamp(strike.power, 0.2_fix, 1) : strike.power;
    const SFix strength = strike.Stat(PlayerStat::PhyShotPower);
    const SFix wanted = SFix::Clamp(SFix::Pow(strength, 0.4_fix), 0.7_fix, 1.2_fix) * 40 *
                        (0.6_fix + SFix::Pow(power, 0.7_fix) * 0.4_fix);

    // A factor of 0 counts as 1, which means no limit from the clip. With a strength of 1 the cap
    // is then 45 m/s; a factor of 0.5 lowers it to 45 * 0.55 = 24.75.
    const SFix clipFactor = strike.clip.properties.touchMaxPowerFactor;
    SFix maxSpeed = (30 + strength * 15) * (0.1_fix + (clipFactor == 0 ? SFix::kOne : clipFactor) * 0.9_fix);
    if (strike.isHeader) maxSpeed *= 0.4_fix + strike.Stat(PlayerStat::TechHeader) / 2;
    // The impact is applied after the cap, so a fast meeting with the ball can lift the shot up to
    // a fifth above it.
    return SFix::Clamp(SFix::Clamp(quality, 0, 1) * wanted, 0, maxSpeed) * (1 + strike.impact * 0.2_fix);
}

/// Returns the error of the shot, from 0 for a perfect one to 1.
SFix ErrorOf(const Strike& strike)
{
    SFix skill = strike.Stat(PlayerStat::TechShot);
    if (strike.isHeader) skill = skill * 0.4_fix + strike.Stat(PlayerStat::TechHeader) * 0.6_fix;
    const SFix pace = SFix::Abs(strike.bodySpeed - GameDefines::kDribbleVelocity);
    const SFix angle = SFix::Pow(strike.angleQuality, 0.8_fix);
    // Best at dribbling speed; being 4 m/s slower or faster loses the whole share.
    const SFix run = 1 - FixMath::InverseLerp(pace, 0, 4);
    // Skill absorbs the impact: at skill 0 the full impact costs half the control, at skill 1
    // nothing.
    const SFix control = 1 - strike.impact * (0.5_fix - skill * 0.5_fix);
    const SFix care = FixMath::SineEase(1 - strike.power, 1);
    // The factors multiply, so one bad condition spoils a shot that is good otherwise. The last
    // one drops sharply for shots near full power: it is 0.55 just above a care of 0.1, but 0.28
    // at 0.1 and 0.2 at 0.
    const SFix accuracy = (0.4_fix + angle * 0.6_fix) * (0.7_fix + run * 0.3_fix) * (0.3_fix + strike.calm * 0.7_fix) *
                          (0.5_fix + control * 0.5_fix) *
                          (care > 0.1_fix ? 0.5_fix + care * 0.5_fix : 0.2_fix + care * 0.8_fix);
    return SFix::Clamp(1 - accuracy, 0, 1);
}

/// Returns the direction in which the computer shoots. The better the computer plays and the more tired the goalkeeper
/// is, the nearer to a post it aims.
IntVector3 ComputerAim(const Strike& strike, SFix error, int64_t side)
{
    const Match& match = strike.GetMatch();
    const MatchTeam& team = strike.player.GetTeam();
    SFix boldness = team.IsLocalTeam() ? 1 : SFix::Clamp(match.GetDifficulty() + 0.2_fix, 0.3_fix, 1);
    if (const MatchPlayer* keeper = team.Opponent().Goalkeeper()) {
        const SFix stamina = keeper->Stamina() / keeper->MaxStamina();
        // A keeper with at least 0.9 of his stamina cuts the boldness to 0.7 of its value, one
        // with at least 0.6 to 0.9. Against a more tired keeper, or none, it stays whole.
        if (stamina >= 0.6_fix) boldness *= stamina >= 0.9_fix ? 0.7_fix : 0.9_fix;
    }
    const SFix luck = SFix::Random(0.9_fix, 1.1_fix);
    // An error up to 0.3 costs nothing. A boldness of 0.7 with an error of 0.5 and neutral luck
    // gives 0.7 * 0.8 = 0.56; as 1 stands for 80 % of the way to the post, that is about 45 % of
    // the way.
    const SFix aside = SFix::Clamp(boldness * SFix::Clamp(1.3_fix - error, 0.5_fix, 1) * luck, 0.2_fix, 1);
    return strike.Toward(SFix::ToLong(aside * match.constants.pitch.goalWidth / 2 * 8 / 10 * side));
}

/// Returns how far off an aim may be and still count as being on target, as a multiple of half the goal's width.
SFix AimTolerance(const Strike& strike, SFix error, SFix skill)
{
    if (strike.isFreeKick) {
        const SFix luck = SFix::Random(1, 1.2_fix);
        return luck + (SFix::Clamp(skill - 0.2_fix, 0.3_fix, 1) + 0.5_fix) * 0.4_fix;
    }
    constexpr int64_t kFar = 150000;
    // Between 3.5 and 4.5: an error of 0.2 at skill 0.8 gives 4.25. Aim() keeps the shooting skill
    // at 0.2 or more before it gets here, which protects the division.
    SFix tolerance = 3.5_fix + SFix::Clamp(1 - error / skill, 0, 1);
    const IntVector3 goal{strike.AttackSide() * GameDefines::pitchHalfWL, 0, 0};
    if (IntVector3::Distance(goal, strike.ball) > kFar) tolerance *= 1.3_fix;
    return strike.GetMatch().constants.IsOnSmallPitch() ? tolerance * 2 : tolerance;
}

/// Returns where a shot that was aimed wide of the goal ends up: 0 in the middle, 1 at the post.
SFix WideShotPlacement(const Strike& strike, SFix error, SFix skill)
{
    const MatchPlayer* keeper = strike.player.GetTeam().Opponent().Goalkeeper();
    if (!keeper) return 0.5_fix;
    // An even duel of 1 places the shot at 0.25 plus luck; the better the shooter does against the
    // keeper, the nearer it gets to the post.
    const SFix duel = (1 - error) * skill / keeper->GetStat(PlayerStat::KeeperCatch);
    const SFix luck = SFix::Random(0, 0.2_fix);
    return FixMath::InverseLerp(duel, 0.7_fix, 1.3_fix) * 0.5_fix + luck;
}

/// Returns the horizontal velocity of the shot.
IntVector3 Aim(const Strike& strike, SFix error, SFix speed)
{
    const Match& match = strike.GetMatch();
    const int32_t ownSide = -strike.AttackSide();
    const IntVector3 middle = strike.Toward(0);
    const SFix aimAngle = IntVector3::SignedAngleXY(middle, strike.target.aimDirection);
    // The half of the goal at which the player aims, as the sign of its y
    const int32_t side = FixMath::SignNonZero(aimAngle) * ownSide;
    const IntVector3 post = strike.Toward(side * GameDefines::goalHalfWidthL);
    const auto between = [&](SFix aside) { return middle * (1 - aside) + post * aside; };

    SFix skill = SFix::Clamp(strike.Stat(PlayerStat::TechShot), 0.2_fix, 1);
    if (strike.isHeader) skill = skill * 0.4_fix + strike.Stat(PlayerStat::TechHeader) * 0.6_fix;
    if (match.RestartBeingTaken() == SetPieceType::Penalty) {
        // Penalties return here, so neither the tolerance nor ComputerAim() applies to them. At
        // skill 1 an aim 0.5 rad aside ends between 0.5 and 0.7 of the way to the post. At low
        // skill the luck alone can exceed 1, which is wide.
        const SFix luck = SFix::Random(0.1_fix, 0.3_fix / skill);
        return between(SFix::Abs(aimAngle) * 0.8_fix + luck) * speed;
    }

    const SFix tolerance = AimTolerance(strike, error, skill);
    const SFix opening = SFix::Abs(IntVector3::SignedAngleXY(middle, post));
    // The floor of 0.2 rad keeps the aim from becoming too sensitive when the goal looks narrow.
    // With an opening of 0.1 and a tolerance of 4, the divisor is 0.8 instead of 0.4, so an aim
    // angle of 0.4 gives 0.5.
    const SFix aim = aimAngle / SFix::Max(opening * tolerance, tolerance * 0.2_fix);
    const SFix offset = SFix::Abs(aim);
    const int64_t goalWidth = match.constants.pitch.goalWidth;
    if (strike.isFreeKick) speed *= 0.7_fix + SFix::Clamp(strike.Stat(PlayerStat::TechKick) - 0.2_fix, 0, 1) * 0.1_fix;
    IntVector3 direction;
    if (offset <= 1) {
        // The aim still carries its sign, so it is multiplied by the own side and not by `side`,
        // which already contains that sign.
        direction = strike.Toward(SFix::ToLong(aim * goalWidth / 2 * 8 / 10 * ownSide));
    } else if (strike.isFreeKick) {
        // Starts at 0.9 of the goal's width from the middle, while the post is at 0.5, so these
        // free kicks miss.
        direction = strike.Toward(SFix::ToLong((offset * 0.4_fix + 0.5_fix) * goalWidth * side));
    } else {
        direction = between(WideShotPlacement(strike, error, skill));
        speed *= 0.9_fix;
    }
    // Replaces only the direction; a loss of speed from the branches above remains.
    if (!strike.player.UserSlotControlled()) direction = ComputerAim(strike, error, side);
    // An aim close to the limit, on either side of it, goes for the post in about 40 % of cases,
    // whoever controls the player.
    if (offset > 0.8_fix && offset < 1.2_fix) {
        const SFix luck = SFix::Random(0, 1);
        if (luck < 0.4_fix) direction = post;
    }
    return direction * speed;
}

/// Returns the angle at which the shot rises, in radians.
SFix Elevation(const Strike& strike)
{
    if (strike.goalDistance < 1) return SFix::kPiOver2;
    const SFix far = ShotDistanceFactor(strike.goalDistance);
    const SFix maxHeight = SFix::Clamp(SFix(strike.goalDistance) / GameDefines::pitchHalfWL * 18, 5, 18);
    // The distance factor comes after the clamp, so near the goal the height can be less than 1 m.
    const SFix height = SFix::Clamp(ShotCurve(strike.power, far) * maxHeight, 1, maxHeight) * far;
    SFix angle = SFix::Atan(height / (strike.goalDistance / 10000));
    if (strike.ball.z > 15000) angle = -angle / 2; // volleyed downwards
    if (strike.GetMatch().constants.IsOnSmallPitch()) angle *= 0.4_fix;
    return strike.isFreeKick ? angle * 1.3_fix : angle;
}

} // namespace

SFix ShotDistanceFactor(int64_t distance)
{
    // About 0.69 up to 10 m, rising to 1 from 25 m on.
    return SFix::Pow(SFix::Clamp(SFix(distance) / 250000, 0.4_fix, 1), 0.4_fix);
}

SFix ShotCurve(SFix power, SFix distanceFactor)
{
    if (power <= 0.2_fix) return SFix::Pow(power, 1.3_fix);
    const SFix low = SFix::Pow(0.2_fix, 1.3_fix);
    if (power <= 0.7_fix) return low + SFix::Pow(power - 0.2_fix, 0.8_fix);
    // Each piece starts at the value where the one before ends: about 0.12 at a power of 0.2 and
    // 0.70 at 0.7. Full power then gives only 0.75 up to roughly 19 m, where the factor reaches
    // 0.9, but 0.93 beyond, so near shots stay lower.
    const SFix exponent = distanceFactor <= 0.9_fix ? 2.5_fix : 1.2_fix;
    return low + SFix::Pow(0.5_fix, 0.8_fix) + SFix::Pow(power - 0.7_fix, exponent);
}

SVector3 ShotVelocity(const Touch& touch, Spin& spin)
{
    MatchPlayer& player = touch.player;
    const MatchTeam& team = player.GetTeam();
    const Strike strike(touch);
    const SFix error = ErrorOf(strike);
    SFix speed = SpeedOf(strike);
    if (strike.ball.z > 15000) speed *= 0.8_fix;
    // The sign of the own goal's side makes the shot rise whichever way the team plays. Turning in
    // the XZ plane leaves the sideways speed as Aim() chose it.
    IntVector3 velocity = Aim(strike, error, speed).Flat().RotatedXZ(Elevation(strike) * team.OwnGoalSide());
    ApplyHeaderPressure(velocity, player);

    const IntVector3 kick = strike.target.launchDirection;
    // Even a shot without error keeps 0.3 of the random spin, up to 3 either way; the worst one
    // gets up to 10.
    const SFix wobble = 0.3_fix + error * 0.7_fix;
    const SFix wobbleX = FixMath::RandomRangeInt(-10, 10) * wobble;
    const SFix wobbleY = FixMath::RandomRangeInt(-10, 10) * wobble;
    spin.x = wobbleX - FixMath::Unscaled(kick.y) * 20;
    spin.y = wobbleY - FixMath::Unscaled(kick.x) * 20;

    SFix curl = CurlOf(touch.motion.snappedDirection, velocity) * 0.25_fix;
    if (touch.plan.command.specialMove & SpecialMove::SwervingShot)
        curl = 0.25_fix * FixMath::SignNonZeroL(player.Position().y) * team.OwnGoalSide();
    velocity = Curled(velocity, curl);
    const SFix wobbleZ = FixMath::RandomRangeInt(-20, 20) * 0.7_fix;
    // Uses the same curl that has just bent the velocity, so path and spin belong together. A curl
    // of 0.25 gives -105, give or take 14.
    spin.z = wobbleZ - curl * 420;
    if (strike.isFreeKick) {
        const SFix technique = SFix::Clamp(player.GetStat(PlayerStat::TechKick) - 0.2_fix, 0, 1) + 0.2_fix;
        // Overwrites the spin from the kick and its wobble. The value lies between 14.4 and 26.4,
        // depending on technique.
        spin.y = (12 + technique * 12) * team.AttackSide();
    }
    return velocity.ToSVector3();
}

} // namespace drevan::BallTouchSolver
