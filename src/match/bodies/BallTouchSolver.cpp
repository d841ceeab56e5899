/*
 * Works out how a player's stats, his movement and nearby opponents spoil or help a touch, a
 * curled kick, a cross or a header. The functions keep no state of their own: they read the player
 * and the match, and hand back a value or change the velocity passed in. TouchErrorFactors and
 * ApplyHeaderPressure draw random numbers, so equal input can give different results. Positions
 * and velocities are integers with 10000 units to the metre, and are unscaled before they are
 * compared with limits in metres.
 */
#include "match/bodies/BallTouchSolver.h"

#include "animation/HumanoidAnimation.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan::BallTouchSolver {

namespace {

bool IsInBoxAttackedBy(const MatchTeam& team, IntVector3 position)
{
    // Multiplying by the side folds both ends of the pitch into one test: with a side of -1, x =
    // -450000 becomes 450000 and passes.
    const int64_t advance = position.x * team.AttackSide();
    return FixMath::InRange(advance, 400000, 530000) && FixMath::InRange(position.y, -100000, 100000);
}

} // namespace

ErrorFactors TouchErrorFactors(const MatchPlayer& player, SVector3 push)
{
    const Match& match = player.GetMatch();
    const SFix control = player.GetStat(PlayerStat::TechBallControl);
    const IntVector3 inFrontOfFeet = player.Position() + player.FacingDirection() * 0.2_fix;
    const SFix ballDistance = FixMath::Unscaled(IntVector3::Distance(inFrontOfFeet, match.ball.CurrentPos().Flat()));
    const SFix speed = FixMath::Unscaled(IntVector3::Distance(player.Velocity(), match.ball.GetMovementL()));

    const SFix shift = FixMath::InverseLerp(push.GetLength(), 0, 1) * 2;
    const SFix haste = SFix::Pow(FixMath::InverseLerp(speed, 10, 50), 1.5_fix) * 5;
    // Up to 0.7 m from the feet costs nothing. The square below keeps small stretches cheap: at 1
    // m stretch is 0.5 and reach 0.5, which adds 2 to the distance factor.
    const SFix stretch = FixMath::InverseLerp(ballDistance, 0.7_fix, 1.3_fix);
    const SFix reach = stretch * stretch * 2;
    ErrorFactors factors{shift * 2 + haste + reach * 4, shift * 0.5_fix + haste * 2 + reach, 0};

    const MatchTeam& opponents = player.GetTeam().Opponent();
    if (match.LastTouchTeamIndex() == opponents.TeamIndex() && opponents.LastToucher()) {
        // A ball that an opponent has just touched comes as a surprise.
        const int32_t window = 1000 - SFix::ToInt(player.GetStat(PlayerStat::PhyReaction) * 500);
        const SFix surprise = SFix::Pow(opponents.LastToucher()->TouchRecency(window, false), 0.6_fix) * 5;
        factors.distance += surprise;
        factors.height += surprise;
        factors.movement += surprise / 10;
    }
    factors.movement = SFix::Clamp(factors.movement * control, 0, 0.9_fix);

    // One draw serves all three factors, so a touch is lucky or unlucky as a whole. With control
    // 0.8 and luck 0.5 the error is 0.1, and a raw distance of 3 ends as 0.3; control 1 removes
    // the error.
    const SFix luck = SFix::Random(0.5_fix, 1);
    const auto scaled = [error = (1 - control) * luck](SFix factor) { return SFix::Clamp(factor * error, 0, 1); };
    return {scaled(factors.distance), scaled(factors.height), scaled(factors.movement)};
}

SFix CurlOf(IntVector3 run, IntVector3 kick)
{
    const SFix turn = IntVector3::SignedAngleXY(run, kick) / SFix::kPi;
    // Past a right angle the curl falls again but keeps its side: a kick at 135 degrees has a turn
    // of 0.75 and a curl of 0.25.
    return SFix::Abs(turn) > 0.5_fix ? (1 - SFix::Abs(turn)) * FixMath::SignNonZero(turn) : turn;
}

IntVector3 Curled(IntVector3 kick, SFix curl)
{
    // Harder kicks are turned farther: curl 0.5 at 35 m/s gives pace 0.5 and a rotation of 0.5 *
    // 0.7 = 0.35 rad.
    const SFix pace = FixMath::InverseLerp(FixMath::Unscaled(kick.Length()), 0, 70);
    return kick.RotatedXY(curl * (0.4_fix + pace * 0.6_fix));
}

SFix CrossQuality(const MatchPlayer& passer, const MatchPlayer* receiver)
{
    if (!receiver) return 0;
    const Match& match = passer.GetMatch();
    const auto stat = [&passer](PlayerStat which) { return passer.GetStat(which); };
    const bool isUserCross = passer.UserSlotControlled() && passer.Controller().CrossIntent() == 1;
    const SetPieceType restart = match.RestartBeingTaken();
    const bool isSetPieceCross = (restart == SetPieceType::Corner || restart == SetPieceType::FreeKick) &&
                                 IsInBoxAttackedBy(passer.GetTeam(), receiver->Position());
    if (!isUserCross && !isSetPieceCross) return 0;

    const IntVector3 kick = passer.CurrentPlan().command.target.launchDirection;
    const SFix angle = SFix::Abs(IntVector3::SignedAngleXY(passer.FacingDirection(), kick));
    // Dribbling pace is the ideal for crossing; being 4 m/s slower or faster costs the full 0.1.
    const SFix pace = SFix::Abs(passer.GaitSpeed() - GameDefines::kDribbleVelocity);
    SFix quality = -0.1_fix * FixMath::InverseLerp(angle, SFix::kPi / 4, SFix::kPi * 3 / 4);
    quality += -0.1_fix * FixMath::InverseLerp(pace, 0, 4);
    if (isUserCross) quality += -0.4_fix * Nervousness(passer);
    quality += 0.2_fix * FixMath::InverseLerp(stat(PlayerStat::TechCrossing), 0.4_fix, 1.2_fix);
    quality += 0.16_fix * FixMath::InverseLerp(stat(PlayerStat::TechCurve), 0.4_fix, 1.2_fix);
    if (restart != SetPieceType::None)
        quality += 0.2_fix * FixMath::InverseLerp(stat(PlayerStat::TechKick), 0.4_fix, 1.2_fix);
    return quality;
}

SFix Nervousness(const MatchPlayer& player)
{
    const SFix calm =
        player.GetStat(PlayerStat::MentalCalmness) * 0.5_fix + player.GetStat(PlayerStat::PhyBalance) * 0.3_fix;
    // An opponent within 0.5 m leaves no room; from 1.5 m on, room is 1 and the whole product
    // drops to 0.
    const SFix room = FixMath::InverseLerp(FixMath::Unscaled(player.NearestOpponentDistance()), 0.5_fix, 1.5_fix);
    const SFix endSpeed = player.Humanoid().CurrentAnimation().EndSpeed();
    const SFix pace = FixMath::InverseLerp(endSpeed, GameDefines::kIdleVelocity, GameDefines::kSprintVelocity);
    return (1 - room) * (1 - calm) * FixMath::SineEase(pace, 0.7_fix);
}

void ApplyHeaderPressure(IntVector3& velocity, MatchPlayer& player)
{
    if (!player.IsHeaderAnim()) return;
    const SFix pressure = player.ReceiveFactor();
    if (pressure <= 0) return;

    constexpr SFix kHard = 0.3_fix;
    IntVector3 direction = velocity.NormalizedOr({});
    // Taken before the direction is altered, so that the changes below bend the header without
    // adding speed.
    int64_t speed = velocity.Length();
    const SFix turn = IntVector3::SignedAngleXY(-player.GetMatch().ball.GetMovementL(), direction);
    if (direction.z < 0) {
        // The player can't get above the ball to head it down.
        if (pressure > kHard)
            direction.z += FixMath::RandomLong(4000, 8000);
        else
            direction.z += SFix::ToLong(FixMath::RandomLong(0, 5000) * pressure);
    }
    // A negative share turns the header back towards where the ball came from, a positive one
    // farther away. For a turn of 90 degrees under hard pressure the share lies between -0.785 and
    // 0.4, so the header leaves at about 19 to 126 degrees.
    const SFix share = SFix::Random((SFix::Abs(turn) - SFix::kPi) / 2, pressure > kHard ? 0.4_fix : pressure);
    direction = direction.RotatedXY(turn * share).NormalizedOr({});
    speed = pressure > kHard ? speed / 2 : SFix::ToLong(speed * (1 - pressure));
    velocity = direction * speed / 10000;
}

TouchIntent TouchIntentOfBone(std::string_view bone)
{
    // Matching part of the name makes the side of the body irrelevant; "right_elbow" matches
    // neither word and counts as not kicked.
    const auto has = [bone](std::string_view part) { return bone.find(part) != std::string_view::npos; };
    return has("ankle") || has("knee") ? TouchIntent::IntentionalKicked : TouchIntent::IntentionalNonkicked;
}

} // namespace drevan::BallTouchSolver
