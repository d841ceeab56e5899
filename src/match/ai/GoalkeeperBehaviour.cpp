/*
 * Decides where a goalkeeper goes and how fast. The constructor first settles whether the ball is
 * heading for his goal and keeps the expected crossing point, which the later steps rely on.
 * ComputeMove then picks one of three targets: a point 10 m out while play is in the other half, a
 * point on the path of a shot, or a point that narrows the angle for the attacker. It turns that
 * target into a direction and a speed. Positions are in units of 0.1 mm, so 10000 is one metre,
 * and multiplying x by ownEnd makes the keeper's own end positive.
 */
#include "match/ai/GoalkeeperBehaviour.h"

#include "data/GameplayUtil.h"
#include "match/ai/AiController.h"
#include "match/ai/PlayersNear.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

GoalkeeperBehaviour::GoalkeeperBehaviour(const AiController& ai)
    : ai(ai), keeper(ai.Player()), ownEnd(ai.Team().OwnGoalSide())
{
    const Ball& ball = keeper.GetMatch().ball;
    // Without a shot, shotCrossingY stays empty. The ball must be past the keeper's goal line
    // within 1.2 s and, 0.25 s from now, be less than 32 m from him.
    if (ball.PredictL(1200).x * ownEnd <= GameDefines::pitchHalfWL) return;
    if (IntVector3::Distance(ball.PredictL(250), keeper.Position()) >= 320000) return;
    // The path is extended as a line, so the crossing is found even if the ball needs longer than
    // these 800 ms to reach the goal line.
    const FixSegment path(ball.CurrentPos().Flat(), ball.PredictL(800).Flat());
    const int64_t y = path.IntersectLines(GameplayUtil::GetPitchEdgeSegment(static_cast<int32_t>(ownEnd))).y;

    // A keeper who reads the game well leaves more balls that will go wide.
    const SFix insight =
        keeper.GetStat(PlayerStat::MentalDefensive) * 0.6_fix + keeper.GetStat(PlayerStat::MentalVision) * 0.4_fix;
    // An insight of 1 accepts crossings up to 1.3 goal half widths from the centre, an insight of
    // 0.5 up to 1.55.
    const SFix doubt = 1.3_fix + (1 - insight) / 2;
    if (std::abs(y) <= SFix::ToLong(doubt * GameDefines::goalHalfWidthL)) shotCrossingY = y;
}

Course GoalkeeperBehaviour::ComputeMove() const
{
    // A ball exactly on the halfway line counts as in the other half. This test comes before the
    // one for a shot.
    const bool isBallInOtherHalf = ai.BallSeen(0).x * ownEnd < 1;
    const Target target = isBallInOtherHalf ? Target{InFrontOfGoal(100000), GameDefines::kSprintVelocityL}
                          : ShotOnGoal()    ? MeetShot()
                                            : CloseAngle();
    // Keeps the target at least 0.2 m inside the goal line at either end.
    const int64_t line = GameDefines::pitchHalfWL - 2000;
    const IntVector3 point = {std::clamp(target.point.x, -line, line), target.point.y, 0};
    const IntVector3 toPoint = point - keeper.Position();
    constexpr int64_t kNear = 15000;
    // A short way isn't worth a run, so the keeper only turns. With a shot on its way this is
    // skipped, because small corrections matter then.
    if (!ShotOnGoal() && !ai.IsWorthARun(toPoint, kNear)) return {toPoint.NormalizedOr(keeper.FacingDirection()), 0};
    // The speed falls with the remaining distance, so he slows down as he arrives. A topSpeed of 0
    // keeps him on the spot, facing the target.
    const int64_t speed = SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * toPoint.Length());
    return {toPoint.NormalizedOr(keeper.FacingDirection()), std::clamp<int64_t>(speed, 0, target.topSpeed)};
}

// Needs ShotOnGoal() to be true, since it reads shotCrossingY without a check.
GoalkeeperBehaviour::Target GoalkeeperBehaviour::MeetShot() const
{
    const PlayerAction kick = keeper.GetMatch().ball.GetBallTouchType();
    const bool isShot = kick == PlayerAction::Shot || kick == PlayerAction::ChipShot;
    const IntVector3 ball = ai.BallSeen(10).Flat();
    // Too late to run: the keeper can only dive.
    if (isShot && ai.BallSeen(static_cast<int32_t>(keeper.BallReachTime())).x * ownEnd > GameDefines::pitchHalfWL)
        return {ball, 0};

    const IntVector3 crossing = InFrontOfGoal(0, *shotCrossingY);
    // The path ends 0.4 m short of the crossing point, on the ball's side, so that the keeper
    // meets the ball in front of the line. He goes to the point of it nearest to where he will be
    // in 50 ms.
    const FixSegment path(ball, crossing + (ball - crossing).NormalizedOr({}) * 4 / 10);
    const SFix along = SFix::Clamp(path.ProjectParameter(keeper.PositionIn(50)), 0, 1);
    return {path.GetPoint(0) + (path.GetPoint(1) - path.GetPoint(0)) * along, GameDefines::kSprintVelocityL};
}

/// Returns a point between the ball and the goal. The less cover the keeper's team-mates give, the further out it is.
GoalkeeperBehaviour::Target GoalkeeperBehaviour::CloseAngle() const
{
    const Match& match = keeper.GetMatch();
    const IntVector3 ball = ai.BallSeen(0);
    const MatchPlayer* owner = match.BallOwner();
    const IntVector3 threat =
        owner ? ball.Flat() * 0.3_fix + ai.Perception().Image(owner->GetPlayerIndex()).position * 0.7_fix : ball.Flat();
    const IntVector3 guard = GuardPoint(threat);

    const MatchPlayer& attacker = ai.Opponent().ActivePlayer();
    const SFix momentum = ai.Momentum();
    // These values stay in force if the ball is 0.5 m up or higher, the momentum is 1 or more, or
    // the attacker is inactive. The advance then grows from 0 at a momentum of 1 to 0.3 at 1.5.
    IntVector3 from = threat;
    SFix advance = FixMath::InverseLerp(momentum, 1, 1.5_fix) * 0.3_fix;
    bool isCalm = true;
    if (ball.z < 5000 && momentum < 1 && attacker.IsActive()) {
        const bool hasBall = attacker.HasBallInReach();
        const bool isOutside = ai.IsBallOutsideOwnBox();
        const int32_t lookAheadMs = static_cast<int32_t>(keeper.BallReachTime()) / 5 + 600;
        // Against an attacker on the ball, the keeper aims between him and the ball's coming
        // position. Otherwise he expects the attacker where that man can first reach the ball.
        from = hasBall ? attacker.Position() * 0.6_fix + ai.BallSeen(lookAheadMs).Flat() * 0.4_fix
                       : ai.BallSeen(static_cast<int32_t>(attacker.BallReachTime())).Flat();
        advance = AdvanceAgainst(attacker, from);
        if (isOutside) {
            // Limits the advance to the share of the way that ends 1 m inside the depth of the
            // box, so a ball outside it doesn't draw him out.
            const SFix toBoxEdge = SFix(GameDefines::boxWidthL - 10000) / IntVector3::Distance(from, guard);
            advance = SFix::Min(advance, toBoxEdge);
        }
        isCalm = hasBall && isOutside;
    }

    // Stops 0.5 m short of the attacker. With 20.5 m between from and guard and an advance of 0.5,
    // he stands 10 m out. Even an advance of 0 puts him 2 m in front of the guard point.
    const int64_t length = std::max<int64_t>(IntVector3::Distance(from, guard) - 5000, 0);
    const int64_t distance = std::clamp<int64_t>(SFix::ToLong(advance * length), 20000, GameDefines::pitchHalfWL);
    // A keeper who isn't between the attacker and the guard point has to sprint back, unless the
    // situation is calm.
    const SFix along = FixSegment(from, guard).ProjectParameter(keeper.Position());
    const bool isBetween = along > 0 && along < 1;
    return {guard + (from - guard).NormalizedOr({}) * distance / 10000,
            isCalm || isBetween ? GameDefines::kWalkVelocityL : GameDefines::kSprintVelocityL};
}

/// Returns the point near the goal line that halves the angle between the posts, as seen from the threat.
IntVector3 GoalkeeperBehaviour::GuardPoint(IntVector3 threat) const
{
    const IntVector3 toPost = InFrontOfGoal(0, GameDefines::goalHalfWidthL) - threat;
    const IntVector3 toOther = InFrontOfGoal(0, -GameDefines::goalHalfWidthL) - threat;
    // The order of the arguments gives the half turn its sign: swapped, it would lead away from
    // the other post.
    const IntVector3 between =
        toPost.RotatedXY(IntVector3::SignedAngleXY(toOther, toPost) / 2).NormalizedOr(ai.Team().OwnGoalVector());
    const FixSegment guardLine(InFrontOfGoal(7000, -GameDefines::pitchHalfHL),
                               InFrontOfGoal(7000, GameDefines::pitchHalfHL));
    const IntVector3 point = FixSegment(threat, threat + between).IntersectLines(guardLine);
    // Threats from a sharp angle would pull the point far to the side, so it stays within 3.7 m of
    // the goal's centre.
    return {point.x, std::clamp<int64_t>(point.y, -37000, 37000), 0};
}

/// How far the keeper comes out towards the attacker, from 0 to 1. He stays if a team-mate can cover the attacker, and
/// is more cautious if a second opponent is free.
SFix GoalkeeperBehaviour::AdvanceAgainst(const MatchPlayer& attacker, IntVector3 from) const
{
    const IntVector3 goal = InFrontOfGoal(0);
    // Gives the distance from the goal at which a team-mate should cover this opponent. One who
    // will be 30 m away, with full at 40 m, is covered at 15 m.
    const auto coverDistance = [&](const MatchPlayer& opponent, int64_t full) {
        const int64_t distance = IntVector3::Distance(goal, opponent.PositionIn(320));
        const int64_t half = SFix::ToLong(FixMath::InverseLerpToSFix(distance, 0, full) * (full / 2));
        return std::clamp<int64_t>(distance - half, 0, GameDefines::pitchHalfWL);
    };
    // Measures how far the nearest team-mate will be from the covering point in 240 ms. The keeper
    // himself is left out, and without a team-mate the huge result counts as no cover.
    const auto nearestCover = [&](IntVector3 toward, int64_t distance) {
        const IntVector3 point = goal + (toward - goal).NormalizedOr({}) * distance / 10000;
        const MatchPlayer* mate = AiEvaluator::NearestTeammate(ai.Team(), point, false, &keeper);
        return mate ? IntVector3::Distance(mate->PositionIn(240), point) : INT32_MAX;
    };

    const int64_t depth = coverDistance(attacker, 400000);
    // With a depth of 15 m, a team-mate within 16 m of the covering point is enough to keep the
    // keeper back.
    if (nearestCover(from, depth) <= depth + 10000) return 0;
    const MatchPlayer* other = AiEvaluator::NearestTeammate(ai.Opponent(), goal, false, &attacker);
    if (!other) return 1;
    const int64_t otherDepth = coverDistance(*other, 480000);
    // Freedom is 0 if a team-mate is no further from his covering point than otherDepth, and 1
    // from 2 m beyond that.
    const SFix freedom = FixMath::InverseLerpToSFix(nearestCover(other->Position(), otherDepth) - otherDepth, 0, 20000);
    const SFix nearness = 1 - FixMath::InverseLerp(SFix(otherDepth) / (depth + 10000), 1, 1.5_fix);
    // With a depth of 15 m, an unmarked second opponent at an otherDepth of 20 m has a ratio of
    // 1.25 and a nearness of 0.5, which leaves 0.65. A second opponent holds the result to 0.9 at
    // most, even if he is covered.
    return SFix::Clamp(1 - freedom * nearness * 0.7_fix, 0, 0.9_fix);
}

IntVector3 GoalkeeperBehaviour::InFrontOfGoal(int64_t distance, int64_t y) const
{
    return {ownEnd * (GameDefines::pitchHalfWL - distance), y, 0};
}

} // namespace drevan
