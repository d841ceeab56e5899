#include "match/ai/Interception.h"

#include "animation/AnimationDatabase.h"
#include "data/GameplayUtil.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace AiEvaluator {

namespace {

constexpr int64_t kControlRadius = 2800;
constexpr int64_t kChallengeRadius = 9000;
/// The time that a runner needs to change to a new direction at full speed.
constexpr int64_t kTurnMs = 700;

/// Returns the smallest root of a T² + b T + c that is at least 1, or -1 if there is none. If a is 0, returns the root
/// of the linear equation, whatever its value.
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

// MatchPlayer::ScanBallReach skips balls that are out of reach. If this function ever gives shorter times, check the
// margin used there.
InterceptTimes InterceptTime(IntVector3 runner, IntVector3 velocity, IntVector3 point, int64_t topSpeed, bool wide,
                             int32_t limit)
{
    const auto times = [](int64_t control, int64_t challenge) {
        return InterceptTimes{static_cast<uint32_t>(control), static_cast<uint32_t>(challenge)};
    };
    const int64_t distance = IntVector3::Distance(runner, point);
    const int64_t roughly = (WrapInt(IntVector3::Distance(point, runner + velocity / 5)) * 1333 / topSpeed).value;
    if (distance > (wide ? 480000 : 160000)) return times(roughly, roughly - 200);

    // The run starts 0.1 m ahead.
    const bool runs = velocity.Length() > 18000;
    const IntVector3 start = runs ? runner + velocity.NormalizedOr({}) / 10 + velocity / 100
                                  : runner + (point - runner).NormalizedOr({}) / 10;
    const int64_t away = IntVector3::Distance(start, point);
    const int64_t leaving = // the runner's speed away from the point
        away == 0 ? velocity.Length() : IntVector3::Dot(start - point, velocity) * 10000 / away;
    const int64_t awayNextTick = std::abs(away + leaving / 100);
    if (awayNextTick < kControlRadius) {
        const int64_t arrivalMs = std::clamp<int64_t>(10 * distance / kControlRadius, 0, 10);
        return times(arrivalMs, arrivalMs);
    }

    const int64_t fullSpeed = topSpeed * 85 / 100;
    const auto timeTo = [&](int64_t radius) {
        return SmallestPositiveRoot(fullSpeed + leaving, -2 * kTurnMs * leaving, (radius - away) * 2 * kTurnMs * 1000);
    };
    const int64_t lastMs = limit == -1 ? kTurnMs : std::min<int64_t>(limit, kTurnMs);
    std::optional<int64_t> challenge;
    if (awayNextTick < kChallengeRadius)
        challenge = 0;
    else if (const int64_t time = timeTo(kChallengeRadius); time >= 1 && time < lastMs)
        challenge = time;

    // The root is a little too early if the runner doesn't run straight at the point. So the run is simulated from
    // there until he has turned; after that he runs straight on.
    const int64_t early = timeTo(kControlRadius);
    int64_t ms = early < 0 || early > kTurnMs ? kTurnMs : early / 10 * 10;
    IntVector3 place = start + velocity * ms / 1000 - velocity * ms / kTurnMs * ms / 2000; // by the old velocity
    int64_t run = fullSpeed * ms / kTurnMs * ms / 2000;                                    // in the new direction
    const auto left = [&] { return IntVector3::Distance(point, place) - run; };
    for (; ms < kTurnMs; ms += 10) {
        const int64_t share = ms * 10000 / kTurnMs;
        place += velocity * (10000 - share) / 1000000;
        run += fullSpeed * 10 * share / 10000000;
        if (left() < kControlRadius || (limit != -1 && ms > limit)) break;
    }
    const auto runFor = [&](int64_t length) {
        return ms < kTurnMs ? 0 : (WrapInt(std::max<int64_t>(0, length)) * 1000 / fullSpeed).value;
    };
    int64_t control = ms + runFor(left() - kControlRadius);
    if (limit != -1 && limit < ms)
        control = std::max<int64_t>(roughly, 2 * limit + 220);
    else if (!challenge)
        challenge = ms + runFor(left() - kChallengeRadius);
    return times(control, challenge.value_or(control));
}

bool BallInReach(const Ball& ball, const MatchPlayer& player)
{
    const IntVector3 now = ball.CurrentPos();
    if (IntVector3::Distance(player.Position(), now) > GameDefines::kLostPossessionDistL) return false;
    if (std::abs(now.z) > GameDefines::kLostPossessionHeightL) return false;

    const IntVector3 feet = player.PositionIn(50) + player.FacingDirection() / 10;
    const bool sprints =
        AnimationDatabase::GaitOfSpeedKey(player.CurrentPlan().pathEndVelocity.Length()) == Gait::Sprint;
    const IntVector3 ballVelocity = (ball.PredictL(10) - now) * 100;
    return IntVector3::Distance(feet, now.Flat()) <= (sprints ? 15000 : 10000) &&
           IntVector3::Distance(player.Velocity(), ballVelocity) <= GameDefines::kLostPossessionMovementDiffL;
}

namespace {

/// Snaps a direction to the nearest quantized one, where the quantized directions are relative to the ball's path.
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

/// When a player meets the ball, and the earliest time at which he could be there.
struct Meeting {
    int32_t ballMs = 2990;
    int32_t controlMs = 2990;
};

/// Searches the ball's predicted path for the best place to meet it.
class MeetingSearch {
public:
    MeetingSearch(const PerceptionFrame& frame, const MatchPlayer& player, const Course& desired)
        : frame(frame), player(player), direction(desired.direction), desiredVelocity(desired.Velocity()),
          from(player.Position()), topSpeed(player.TopSpeedInt()), reachMs(static_cast<int32_t>(player.BallReachTime()))
    {
        ballDirection = (Ball(reachMs + 10) - Ball(reachMs)).Flat().NormalizedOr(direction);
        const FixSegment nextSecond(Ball(0).Flat(), Ball(1000).Flat());
        SFix along;
        nextSecond.ClosestPoint(from, along);
        nearPath = nextSecond.GetPoint(0) + (nextSecond.GetPoint(1) - nextSecond.GetPoint(0)) * along;
    }

    /// Finds the first possible meeting if the player chases the ball, otherwise the one that best suits his own run.
    Meeting Run(bool chases) const
    {
        // Only a player who chases the ball goes for a header, up to 5 % above his height, which is in cm.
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
            // The later the player would get there, the further the search skips ahead.
            step = 10 * std::clamp(SFix::ToInt(SFix::Round(SFix(controlMs - ms) * 0.05_fix)) - 5, 1, 10);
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

    /// Delays the meeting with a through ball, so that the ball can catch up with the receiver in his run: up to the
    /// last possible moment before it crosses his path or becomes slower than he is.
    Meeting RunOn(Meeting meeting) const
    {
        const int64_t side = Ball(0).y - from.y;
        for (int32_t ms = meeting.ballMs + 10; ms < 2990; ms += 10) {
            const IntVector3 ball = Ball(ms), point = ball.Flat();
            const bool hasCrossed = (ball.y - from.y) * side < 0;
            if (hasCrossed || ball.z >= 10000 || IsAtPitchEdge(ball)) break;
            if (IntVector3::Distance(Ball(ms + 10).Flat(), point) * 100 < topSpeed) break;
            const auto controlMs =
                static_cast<int32_t>(InterceptTime(from, player.Velocity(), point, topSpeed, true, ms).controlMs);
            if (controlMs > ms) break;
            meeting = {ms, controlMs};
        }
        return meeting;
    }

private:
    IntVector3 Ball(int32_t ms) const { return frame.PredictedBall(ms, &player); }

    /// Rates how well a run to the point agrees with the run that the player has in mind.
    SFix Score(IntVector3 point) const
    {
        const IntVector3 toPoint = point - from;
        const int64_t speed = std::clamp<int64_t>(
            SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * toPoint.Length()), 0, topSpeed);
        const IntVector3 velocity = toPoint.NormalizedOr({}) * speed / 10000;
        const int64_t change = FixMath::InverseLerpL(IntVector3::Distance(desiredVelocity, velocity), 0, topSpeed);
        const SFix turn = SFix::Abs(IntVector3::SignedAngleXY(direction, velocity.NormalizedOr(direction)));
        const SFix along = 1 - FixMath::InverseLerp(turn, 0, SFix::kPiOver2);
        const SFix suits = FixMath::Unscaled(SFix::ToLong((along * 60000 + 4 * (10000 - change)) / 10));
        const SFix near = 1 - FixMath::InverseLerpToSFix(IntVector3::Distance(nearPath, point), 0, 160000);
        return suits + near * 0.1_fix;
    }

    const PerceptionFrame& frame;
    const MatchPlayer& player;
    const IntVector3 direction, desiredVelocity, from;
    const int64_t topSpeed;
    const int32_t reachMs;
    IntVector3 ballDirection;
    IntVector3 nearPath; ///< the point on the ball's path of the next second that is nearest to the player
};

} // namespace

Steering InterceptSteer(const PerceptionFrame& frame, const MatchPlayer& player, const Course& desired, bool chases)
{
    const auto ball = [&](int32_t ms) { return frame.PredictedBall(ms, &player); };
    const IntVector3 from = player.Position();
    const IntVector3 direction = SnapToBallPath(desired.direction, ball(0).Flat(), ball(1000).Flat());
    const MeetingSearch search(frame, player, {direction, desired.speed});
    Meeting meeting = search.Run(chases);
    const bool isPlayedIntoRun = player.GetMatch().ball.GetBallTouchType() == PlayerAction::ThroughPass &&
                                 player.GetTeam().BallPartner(nullptr) == &player;
    if (isPlayedIntoRun && !chases) meeting = search.RunOn(meeting);
    const IntVector3 meetingPoint = ball(meeting.ballMs);
    const bool isHigh = meetingPoint.z > 10000;

    // The player runs just fast enough to be there in time, and a little faster to a high ball.
    SFix pace = 1;
    if (isHigh) {
        if (meeting.ballMs < 700) pace = FixMath::SineEase(FixMath::InverseLerpToSFix(meeting.controlMs, 0, 700), 1);
        pace *= 1.2_fix;
    }
    const int64_t topSpeed = player.TopSpeedInt();
    const int64_t inTime = SFix::ToLong(pace * topSpeed * meeting.controlMs / meeting.ballMs);
    int64_t speed = std::clamp<int64_t>(inTime, 0, topSpeed);
    if (meeting.ballMs > 250) speed = (speed * 97 + player.GaitBucketSpeed() * 3) / 100;
    const Course course = {(meetingPoint.Flat() - from).NormalizedOr(player.FacingDirection()), speed};

    // On the way, the player looks where he wants to go, but never far away from the ball.
    const IntVector3 toBall = (ball(20).Flat() - from).NormalizedOr(direction);
    IntVector3 look = direction;
    if (!isHigh && meeting.ballMs >= 100 && AnimationDatabase::GaitOfSpeedKey(speed) != Gait::Idle)
        look = direction.ClampDirectionBetween(toBall, course.direction);
    constexpr SFix kEighthTurn = SFix::kPi / 4;
    const SFix turn = SFix::Clamp(IntVector3::SignedAngleXY(look, toBall), -kEighthTurn, kEighthTurn);
    return {course, toBall.RotatedXY(turn), meeting.ballMs};
}

Steering DribbleTouchSteer(const PerceptionFrame& frame, const MatchPlayer& player, int64_t speed)
{
    const IntVector3 facing = player.FacingDirection();
    const IntVector3 toBall = frame.PredictedBall(330, &player).Flat() - player.Position();
    const int64_t distance = toBall.Length();
    const SFix turn = distance < 4000 ? SFix::Sqrt(FixMath::InverseLerpToSFix(distance, 2000, 4000)) : 1;
    const IntVector3 direction = (toBall.NormalizedOr(facing) * turn + facing * (1 - turn)).NormalizedOr(facing);

    const SFix urge =
        FixMath::InverseLerpToSFix(speed, GameDefines::kDribbleVelocityL, GameDefines::kSprintVelocityL) * 0.3_fix +
        0.7_fix;
    int64_t pace = SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * urge * distance);
    if (pace >= GameDefines::kDribbleVelocityL) {
        // Pulls the speed towards the standard speed of its gait.
        pace = std::clamp(speed, pace, pace + 80000);
        if (const int64_t slower = AnimationDatabase::SpeedKey(pace); slower < pace) pace = (pace * 9 + slower) / 10;
        if (const int64_t faster = AnimationDatabase::SpeedKey(pace); faster > pace) pace = (pace + faster * 9) / 10;
    }
    return {{direction, pace}, direction, static_cast<int32_t>(player.BallReachTime())};
}

} // namespace AiEvaluator

} // namespace drevan
