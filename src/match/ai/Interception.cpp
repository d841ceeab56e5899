#include "match/ai/Interception.h"

#include "animation/AnimationDatabase.h"
#include "data/GameplayUtil.h"
#include "match/Match.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace AiEvaluator {

namespace {

constexpr int64_t kControlRadius = 2800;
constexpr int64_t kChallengeRadius = 9000;
/// In this time a runner's old way fades out and he comes up to speed on the new one.
constexpr int64_t kTurnMs = 700;

/// The smallest whole T from 1 on with a T² + b T + c = 0; -1 for none. Without a square that is the linear root.
int64_t SmallestPositiveRoot(int64_t a, int64_t b, int64_t c)
{
    const int64_t discriminant = b * b - 4 * a * c;
    if (discriminant < 0) return -1;
    if (a == 0) return (-WrapInt(c) / b).value;
    const int64_t root = FixMath::ISqrt(discriminant);
    const int64_t first = (-b - root) / 2 / a, second = (root - b) / 2 / a;
    if (first >= 1 && second >= 1) return std::min(first, second);
    return first >= 1 ? first : second >= 1 ? second : -1;
}

} // namespace

InterceptTimes InterceptTime(IntVector3 runner, IntVector3 velocity, IntVector3 point, int64_t topSpeed, bool wide,
                             int32_t limit)
{
    const auto times = [](int64_t control, int64_t challenge) {
        return InterceptTimes{static_cast<uint32_t>(control), static_cast<uint32_t>(challenge)};
    };
    const int64_t distance = IntVector3::Distance(runner, point);
    const int64_t roughly = (WrapInt(IntVector3::Distance(point, runner + velocity / 5)) * 1333 / topSpeed).value;
    if (distance > (wide ? 480000 : 160000)) return times(roughly, roughly - 200);

    // He is seen a moment later and a tenth of a metre on.
    const bool runs = velocity.Length() > 18000;
    const IntVector3 start = runs ? runner + velocity.NormalizedOr({}) / 10 + velocity / 100
                                  : runner + (point - runner).NormalizedOr({}) / 10;
    const int64_t away = IntVector3::Distance(start, point);
    const int64_t leaving =
        away == 0 ? velocity.Length() : IntVector3::Dot(start - point, velocity) * 10000 / away; // 0.1 mm/s
    const int64_t awaySoon = std::abs(away + leaving / 100);
    if (awaySoon < kControlRadius) {
        const int64_t soon = std::clamp<int64_t>(10 * distance / kControlRadius, 0, 10);
        return times(soon, soon);
    }

    // On the way to the point he loses what he has in the other direction and gains his speed.
    const int64_t fullSpeed = topSpeed * 85 / 100;
    const auto timeTo = [&](int64_t radius) {
        return SmallestPositiveRoot(fullSpeed + leaving, -2 * kTurnMs * leaving, (radius - away) * 2 * kTurnMs * 1000);
    };
    const auto fromFullSpeed = [&](int64_t since, int64_t way) {
        return since + (WrapInt(std::max<int64_t>(0, way)) * 1000 / fullSpeed).value;
    };

    // The challenge: worked out at once when it falls into the time of turning and within the limit.
    bool challengeKnown = awaySoon < kChallengeRadius;
    int64_t challenge = 0;
    if (!challengeKnown) {
        const int64_t time = timeTo(kChallengeRadius);
        challengeKnown = time >= 1 && time < kTurnMs && (limit == -1 || time < limit);
        if (challengeKnown) challenge = time;
    }

    int64_t control = timeTo(kControlRadius);
    int64_t reached = kTurnMs; // the time up to which he has been followed
    if (control < 0 || control > kTurnMs) {
        const int64_t way = IntVector3::Distance(point, start + velocity * kTurnMs / 2000) - fullSpeed * kTurnMs / 2000;
        control = fromFullSpeed(kTurnMs, way - kControlRadius);
        if (!challengeKnown) challenge = fromFullSpeed(kTurnMs, way - kChallengeRadius);
    } else {
        // The root is a little early, since he doesn't run straight at the point: follow him from there.
        reached = control / 10 * 10;
        IntVector3 place = start + velocity * reached / 1000 - velocity * reached / kTurnMs * reached / 2000;
        int64_t run = fullSpeed * reached / kTurnMs * reached / 2000;
        const auto isThere = [&] {
            const int64_t radius = kControlRadius + run;
            return (point - place).SqrLength() < radius * radius;
        };
        for (;; reached += 10) {
            const int64_t share = std::clamp<int64_t>(reached * 10000 / kTurnMs, 0, 10000);
            if (share == 10000) {
                const int64_t way = IntVector3::Distance(point, place) - run;
                control = fromFullSpeed(reached, way - kControlRadius);
                if (!challengeKnown) challenge = fromFullSpeed(reached, way - kChallengeRadius);
                break;
            }
            place += velocity * (10000 - share) / 1000000;
            run += fullSpeed * 10 * share / 10000000;
            if (isThere() || (limit != -1 && reached > limit)) {
                control = reached;
                if (!challengeKnown) challenge = reached;
                break;
            }
        }
    }
    if (limit != -1 && limit < reached) {
        control = std::max<int64_t>(roughly, 2 * limit + 220);
        if (!challengeKnown) challenge = control;
    }
    return times(control, challenge);
}

bool BallInReach(const Ball& ball, const MatchPlayer& player)
{
    const IntVector3 now = ball.CurrentPos();
    if (IntVector3::Distance(player.Position(), now) > GameDefines::kLostPossessionDistL) return false;
    if (std::abs(now.z) > GameDefines::kLostPossessionHeightL) return false;

    const IntVector3 feet = player.Position() + player.Velocity() / 20 + player.FacingDirection() / 10;
    const bool sprints =
        AnimationDatabase::GaitOfSpeedKey(player.CurrentPlan().pathEndVelocity.Length()) == Gait::Sprint;
    const IntVector3 ballVelocity = (ball.PredictL(10) - now) * 100;
    return IntVector3::Distance(feet, now.Flat()) <= (sprints ? 15000 : 10000) &&
           IntVector3::Distance(player.Velocity(), ballVelocity) <= GameDefines::kLostPossessionMovementDiffL;
}

namespace {

/// Turns a direction to the nearest of those that are laid out from the way of the ball.
IntVector3 SnapToBallPath(IntVector3 direction, IntVector3 ball, IntVector3 ballLater)
{
    const SFix heading = (ball - ballLater).NormalizedOr(direction).Heading();
    IntVector3 snapped = direction.RotatedXY(-heading);
    GameplayUtil::SnapToQuantizedDirection(snapped, 1);
    return snapped.RotatedXY(heading);
}

bool IsAtPitchEdge(IntVector3 point)
{
    constexpr int64_t kEdge = 2000;
    return std::abs(point.x) > GameDefines::pitchHalfWL - kEdge || std::abs(point.y) > GameDefines::pitchHalfHL - kEdge;
}

/// When somebody meets the ball, and from when on he can be there.
struct Meeting {
    int32_t ballMs = 2990;
    int32_t controlMs = 2990;
};

/// Walks along the ball's way in search of the best place to meet it.
class MeetingSearch {
public:
    MeetingSearch(const PerceptionFrame& frame, const MatchPlayer& player, IntVector3 direction, SFix speed)
        : frame(frame), player(player), direction(direction), wish(direction * speed), from(player.Position()),
          topSpeed(player.TopSpeedInt()), reachMs(static_cast<int32_t>(player.BallReachTime()))
    {
        ballDirection = (Ball(reachMs + 10) - Ball(reachMs)).Flat().NormalizedOr(direction);
        const FixSegment nextSecond(Ball(0).Flat(), Ball(1000).Flat());
        SFix along;
        nextSecond.ClosestPoint(from, along);
        nearPath = nextSecond.GetPoint(0) + (nextSecond.GetPoint(1) - nextSecond.GetPoint(0)) * along;
    }

    /// One who chases takes the first moment that he can make; others the one that suits their way best.
    Meeting Run(bool chases) const
    {
        // Only who chases the ball goes up to it with his head.
        const int64_t highest = chases ? SFix::ToLong(player.GetPlayerData().Height * 105) : 10000;
        const int32_t early = std::clamp(reachMs, 40, 2990);
        Meeting best;
        SFix bestScore = -10000;
        int32_t step = 10;
        for (int32_t ms = IsAtPitchEdge(Ball(early)) ? 80 : early; ms <= 2999; ms += step) {
            const IntVector3 ball = Ball(ms);
            bool isLast = IsAtPitchEdge(ball);
            if (!isLast && ball.z >= highest) continue;
            const IntVector3 point = ball.Flat();
            const int32_t controlMs =
                static_cast<int32_t>(InterceptTime(from, player.Velocity(), point, topSpeed, true, ms).controlMs);
            step = 10 * std::clamp(SFix::ToInt(SFix::Round(SFix(controlMs - ms) * SFix::FromRatio(5, 100))) - 5, 1, 10);
            if (controlMs > ms) {
                if (!isLast) continue;
                return bestScore == -10000 ? Meeting{ms, ms} : best;
            }
            if (chases) return {ms, controlMs};
            const bool runsAlong = IntVector3::Dot((point - from).NormalizedOr({}), ballDirection) > 0;
            if ((runsAlong || reachMs * 10 < ms * 6) && ball.z < 10000) isLast = true;
            if (const SFix score = Score(point); score > bestScore) {
                bestScore = score;
                best = {ms, controlMs};
            }
            if (isLast) break;
        }
        return best;
    }

private:
    IntVector3 Ball(int32_t ms) const { return frame.PredictedBall(ms, &player); }

    /// How well a run to the point goes with the one that he has in mind.
    SFix Score(IntVector3 point) const
    {
        const IntVector3 way = point - from;
        const int64_t speed =
            std::clamp<int64_t>(SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * way.Length()), 0, topSpeed);
        const IntVector3 velocity = way.NormalizedOr({}) * speed / 10000;
        const int64_t change = FixMath::InverseLerpL(IntVector3::Distance(wish, velocity), 0, topSpeed);
        const SFix turn = SFix::Abs(IntVector3::SignedAngleXY(direction, velocity.NormalizedOr(direction)));
        const SFix along = 1 - FixMath::InverseLerp(turn, 0, SFix::kPiOver2);
        const SFix suits = FixMath::Unscaled(SFix::ToLong((along * 60000 + 4 * (10000 - change)) / 10));
        const SFix near = 1 - FixMath::InverseLerpToSFix(IntVector3::Distance(nearPath, point), 0, 160000);
        return suits + near * SFix::kDotOne;
    }

    const PerceptionFrame& frame;
    const MatchPlayer& player;
    const IntVector3 direction, wish, from;
    const int64_t topSpeed;
    const int32_t reachMs;
    IntVector3 ballDirection;
    IntVector3 nearPath; ///< the point of the ball's next second that is nearest to him
};

} // namespace

Steering InterceptSteer(const PerceptionFrame& frame, const MatchPlayer& player, IntVector3 direction, SFix speed,
                        bool chases)
{
    const auto ball = [&](int32_t ms) { return frame.PredictedBall(ms, &player); };
    const IntVector3 from = player.Position();
    const IntVector3 wish = SnapToBallPath(direction, ball(0).Flat(), ball(1000).Flat());
    const Meeting meeting = MeetingSearch(frame, player, wish, speed).Run(chases);

    Steering result;
    result.reachMs = meeting.ballMs;
    const IntVector3 meetingPoint = ball(meeting.ballMs);
    const bool isHigh = meetingPoint.z > 10000;
    result.direction = (meetingPoint.Flat() - from).NormalizedOr(player.FacingDirection());

    // He arrives just in time; under a high ball a little earlier.
    SFix pace = 1;
    if (isHigh) {
        if (meeting.ballMs < 700) pace = FixMath::SineEase(FixMath::InverseLerpToSFix(meeting.controlMs, 0, 700), 1);
        pace *= SFix::FromRatio(12, 10);
    }
    const int64_t topSpeed = player.TopSpeedInt();
    const int64_t inTime = SFix::ToLong(pace * topSpeed * meeting.controlMs / meeting.ballMs);
    result.speed = FixMath::Unscaled(std::clamp<int64_t>(inTime, 0, topSpeed));
    if (meeting.ballMs > 250)
        result.speed = result.speed * SFix::FromRatio(97, 100) + player.GaitSpeed() * SFix::FromRatio(3, 100);

    // Meanwhile he looks where he wants to go, but not far away from the ball.
    const IntVector3 toBall = (ball(20).Flat() - from).NormalizedOr(wish);
    IntVector3 look = wish;
    if (!isHigh && meeting.ballMs >= 100 && AnimationDatabase::GaitOfSpeed(result.speed) != Gait::Idle)
        look = wish.ClampDirectionBetween(toBall, result.direction);
    constexpr SFix kEighthTurn = SFix::kPi / 4;
    result.aim = toBall.RotatedXY(SFix::Clamp(IntVector3::SignedAngleXY(look, toBall), -kEighthTurn, kEighthTurn));
    return result;
}

Steering DribbleTouchSteer(const PerceptionFrame& frame, const MatchPlayer& player, SFix speed)
{
    const IntVector3 facing = player.FacingDirection();
    const IntVector3 toBall = frame.PredictedBall(330, &player).Flat() - player.Position();
    const int64_t distance = toBall.Length();

    Steering result;
    result.reachMs = static_cast<int32_t>(player.BallReachTime());
    const SFix turn = distance < 4000 ? SFix::Sqrt(FixMath::InverseLerpToSFix(distance, 2000, 4000)) : 1;
    result.direction = (toBall.NormalizedOr(facing) * turn + facing * (1 - turn)).NormalizedOr(facing);
    result.aim = result.direction;

    const SFix urge =
        FixMath::InverseLerp(speed, GameDefines::kDribbleVelocity, GameDefines::kSprintVelocity) * SFix::kDotThree +
        SFix::kDotSeven;
    result.speed = FixMath::Unscaled(SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * urge * distance));
    if (result.speed < GameDefines::kDribbleVelocity) return result;

    // Close to a speed class he runs at the speed of the class.
    SFix& pace = result.speed;
    pace = SFix::Clamp(speed, pace, pace + 8);
    const SFix slower = AnimationDatabase::SnapSpeed(pace);
    if (slower < pace) pace = pace * SFix::kDotNine + slower * SFix::kDotOne;
    const SFix faster = AnimationDatabase::SnapSpeed(pace);
    if (faster > pace) pace = pace * SFix::kDotOne + faster * SFix::kDotNine;
    return result;
}

} // namespace AiEvaluator

} // namespace drevan
