#include "animation/AnimationDatabase.h"
#include "match/bodies/BallTouchSolver.h"
#include "match/bodies/ContactSearch.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixSegment.h"

// Whether the ball is within reach when a clip gets to its contact.

namespace drevan {

using enum PlayerAction;

namespace {

constexpr int64_t kFar = 20000;

SFix Metres(IntVector3 vector) { return FixMath::Unscaled(vector.Length()); }
bool IsMoving(IntVector3 velocity) { return velocity.Length() >= GameDefines::kIdleDribbleSwitchL; }

/// Returns the extra reach of a user's player on the ball. It grows in the first 100 ms after the kick button is
/// released.
SFix UserBonus(const MatchPlayer& player, SFix radius)
{
    constexpr int32_t kWindowMs = 100;
    const Match& match = player.GetMatch();
    if (!player.GetTeam().IsUserControlled(player.GetPlayerIndex()) || !player.HasBallInReach() ||
        match.LastToucher() != &player)
        return 0;
    const int32_t sinceRelease = std::min(player.Controller().State().action.sinceReleaseMs, kWindowMs);
    return (radius * 30 / 100 + 0.5_fix) * sinceRelease / kWindowMs;
}

} // namespace

SFix ContactSearch::BallControlReachScore(const HumanoidAnimation& clip, const BodyPrediction& predicted,
                                          IntVector3 ball, IntVector3 ballVelocity, Tolerances tolerances) const
{
    const AnimationProperties& properties = clip.properties;
    const IntVector3 contact = predicted.contact.Flat();
    const IntVector3 direction = IsMoving(predicted.endVelocity) ? predicted.endVelocity.NormalizedOr(IntVector3::Zero)
                                                                 : kClipForward.RotatedXY(predicted.endAngle);
    // The faster and straighter the body runs on, the farther the ball may be behind the contact.
    const IntVector3 backwards = -(bodyVelocity / 10 + predicted.velocity / 5 + predicted.endVelocity * 7000 / 10000);
    const SFix pace = SFix::Sqrt(FixMath::InverseLerpToSFix(backwards.Length(), 0, 80000));
    const SFix ahead = SFix::Clamp(FixMath::Unscaled(IntVector3::Dot(kClipForward, direction)) / 2 + 0.5_fix, 0, 1);
    const SFix straight = 0.5_fix + 0.5_fix * ahead;

    const SFix reach = ReachRadiusFactor(predicted, ball, tolerances.horizontal);
    const SFix shift = pace * straight * (reach + 0.4_fix * tolerances.vertical) * 0.5_fix;
    const IntVector3 target = contact + backwards.NormalizedOr(IntVector3::Zero) * shift;
    SFix radius = (reach + tolerances.vertical) * 0.5_fix + 0.1_fix;
    if (properties.Has(ClipWord::ballcontrol) && !properties.Has(ClipWord::straight))
        radius *= properties.Has(ClipWord::walk) ? 2.3_fix : 1.5_fix;
    if (command.action == BallControl && properties.Has(ClipWord::far)) radius *= 0.5_fix;
    if (command.action != BallControl) radius += UserBonus(player, radius);

    const int64_t limit = FixMath::Scaled(radius);
    if (IntVector3::Distance(ball.Flat(), target) <= limit) return 1;
    const bool isClose = clip.AnimationType() == AnimationTag::ballcontrol && properties.Has(ClipWord::close) &&
                         AnimationDatabase::GaitOfSpeedKey(clip.StartSpeedKey()) == Gait::Walk;
    if (isClose && ball.Flat().Length() <= contact.Length() && IntVector3::Distance(ball.Flat(), contact) <= 10000)
        return 1;
    const bool wantsHold = body.CurrentPlan().command.touchQuality == TouchQuality::HoldBall;
    if (command.action != Deflect || !acceptsMiss || wantsHold) return 0;
    return DeflectReach(clip, predicted, ball.Flat(), ballVelocity.Flat(), direction, limit);
}

/// Returns the reach. It is longer for a ball in the ideal place for dribbling, and for a slow body.
SFix ContactSearch::ReachRadiusFactor(const BodyPrediction& predicted, IntVector3 ball, SFix tolerance) const
{
    const SVector3 offset =
        BallTouchSolver::DribbleBallOffset(Metres(predicted.velocity), 0, FixMath::Unscaled(ball.z));
    IntVector3 ideal = IntVector3::FromSVector3(offset);
    if (IsMoving(predicted.velocity)) ideal.RotateXY(AnimationDatabase::DirectionToYaw(predicted.velocity.Heading()));
    const IntVector3 place = predicted.root.Flat() + ideal.NormalizedOr(IntVector3::Zero) / 10;
    const auto nearness = [&](IntVector3 point, SFix ease) {
        const SFix distance = FixMath::InverseLerp(Metres(place - point.Flat()), 0, 0.7_fix);
        return 1 - FixMath::SineEase(distance, ease);
    };
    const SFix contactNearness = nearness(predicted.contact, 0.7_fix), ballNearness = nearness(ball, 0.4_fix);
    const SFix pace = FixMath::InverseLerp(Metres(bodyVelocity + predicted.endVelocity) / 2, GameDefines::kIdleVelocity,
                                           GameDefines::kSprintVelocity);
    return tolerance *
           (1 + contactNearness + 0.6_fix * ballNearness + 0.8_fix * contactNearness * ballNearness + (1 - pace));
}

/// Returns how close a dive that misses the ball gets to it, from 0.1 to 0.5 for the nearest; 0 if it goes the wrong
/// way.
SFix ContactSearch::DeflectReach(const HumanoidAnimation& clip, const BodyPrediction& predicted, IntVector3 ball,
                                 IntVector3 ballVelocity, IntVector3 direction, int64_t radius) const
{
    if (clip.properties.Has(ClipWord::straight)) return 0;
    const IntVector3 contact = predicted.contact.Flat();
    IntVector3 off = ball - contact;
    const IntVector3 look = body.Motion().snappedDirection.RotatedXY(-yaw);
    const auto sideOf = [&](IntVector3 point) {
        return FixMath::SignNonZeroL(IntVector3::SignedAngleXYL(point, look));
    };
    const bool isSameSide = sideOf(contact) == sideOf(ball);
    const bool changesSide = isSameSide && DeflectSideChange(clip, ball, contact);
    const bool isFarOut = contact.Length() > kFar;

    bool isStretched = IntVector3::Dot(contact, off) >= 1;
    if (isStretched && !isFarOut) {
        const FixSegment ballPath(ball, ball + ballVelocity);
        SFix t;
        isStretched = ballPath.ClosestPoint(IntVector3::Zero, t) - contact.Length() > radius;
    }
    if (changesSide && off.Length() <= (isStretched ? kFar : 3000)) return 0.5_fix;
    if (isStretched && !changesSide && isFarOut) {
        // To the side of the dive, the ball has to be close; along the dive, the arm reaches far.
        off.RotateXY(IntVector3::SignedAngleXY(kClipForward, predicted.velocity.NormalizedOr(direction)));
        const SFix slow = 0.6_fix - 0.4_fix * FixMath::InverseLerpToSFix(predicted.velocity.Length(), 0, 80000);
        const SFix ease = FixMath::SineEase(1 - FixMath::InverseLerp(slow, 0.2_fix, 0.6_fix), 1);
        const SFix stretch = 10 + 0.5_fix * ease;
        const int64_t along = off.y;
        off.x *= 10;
        off.y = SFix::ToLong(along <= kFar ? along / stretch : kFar / stretch + (along - kFar) / (stretch * 5));
        if (off.Length() <= kFar) return 0.5_fix;
    }
    if (!isSameSide) return 0;
    return changesSide ? isStretched ? 0.4_fix : 0.3_fix : isStretched ? 0.2_fix : 0.1_fix;
}

/// Returns whether the ball passes from one side of the dive to the other before the contact.
bool ContactSearch::DeflectSideChange(const HumanoidAnimation& clip, IntVector3 ball, IntVector3 contact) const
{
    const IntVector3 now = (view.PredictedBall(0, &player) - body.Position()).RotatedXY(-yaw);
    if (clip.StartSpeedKey() == 0) return ball.y > contact.y && now.y < 0;
    const auto sideOf = [&](IntVector3 point) {
        return FixMath::SignNonZeroL(IntVector3::Cross(point.Flat(), contact).z);
    };
    return sideOf(ball) != sideOf(now);
}

} // namespace drevan
