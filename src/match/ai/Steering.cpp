// Adjusts a player's run to the ball and to opponents who have it.

#include "animation/AnimationDatabase.h"
#include "match/ai/Interception.h"
#include "match/ai/PlayerController.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

/// A run that the situation suggests, and its weight (0 to 1) against the run that the player wants.
struct PlayerController::Guidance {
    AiEvaluator::Steering steering;
    SFix weight;
};

void PlayerController::AddMovementCandidate(ActionCandidateList& list, const Course& desired, bool pursuesBall,
                                            bool ignoresBall) const
{
    const Guidance guidance = Guide(desired, pursuesBall);
    const SFix weight = ignoresBall ? 0 : guidance.weight;
    const IntVector3 aim = guidance.steering.aim;
    const IntVector3 velocity = desired.Velocity() * (1 - weight) + guidance.steering.course.Velocity() * weight;
    const int64_t speed = std::min(velocity.Length(), GameDefines::kSprintVelocityL);
    const bool stands = speed < GameDefines::kIdleDribbleSwitchL;
    AddRunCandidate(list, {stands ? aim : velocity.NormalizedOr(desired.direction), speed},
                    Player().Position() + aim * 10);
    // Nobody can turn round in a power dribble. If it continued without the ball, the player would run off the pitch.
    const bool hasBall = match.BallOwner() == &Player();
    const SpecialMove moves = hasBall ? SpecialMove::Pressure | SpecialMove::PowerDribble : SpecialMove::Pressure;
    list.back().specialMove = Common(Player().ActiveSpecialMove(), moves);
}

PlayerController::Guidance PlayerController::Guide(const Course& desired, bool pursuesBall) const
{
    MatchPlayer& player = Player();
    const MatchPlayer* owner = match.BallOwner();
    const bool isPartner = Team().BallPartner(nullptr) == &player;
    const Guidance alone = {{.aim = TurnToBall(desired)}, 0};
    player.SetReachLock(0);
    if (match.ForcedBallOwner() == &player) return alone;
    if (!pursuesBall && owner != &player && !isPartner && !GoesForBall()) {
        const bool isAssisted = owner && &owner->GetTeam() != &Team() && IsActivePlayer() && ControlFreshness() > 0;
        const Guidance shadow = isAssisted ? ShadowOpponent(desired) : alone;
        return shadow.weight > 0 ? shadow : alone;
    }

    const PerceptionFrame frame = Perception();
    const IntVector3 ball = BallSeen(0);
    const bool isAtFeet = IntVector3::Distance(ball.Flat(), player.Position()) < 30000 && player.BallReachTime() < 400;
    Guidance result = {.steering = {}, .weight = 1};
    if (ControlsBall() && isAtFeet) {
        result.steering = AiEvaluator::DribbleTouchSteer(frame, player, desired.speed);
    } else {
        const bool chases = pursuesBall || ReachAdvantage() < 1.1_fix;
        result.steering = AiEvaluator::InterceptSteer(frame, player, desired, chases);
        if (pursuesBall) GoRoundCarrier(result.steering.course);
        if (ball.z < 10000 && owner != &player && !pursuesBall && !isPartner)
            result.weight = PullOfBall(desired, result.steering.course.direction);
    }
    player.SetReachLock(result.steering.reachMs);
    return result;
}

/// If an opponent shields the ball with his back, leads the run around him, on the side where the ball is.
void PlayerController::GoRoundCarrier(Course& course) const
{
    constexpr int64_t kNear = 20000, kRadius = 7000;
    const IntVector3 place = Player().Position();
    const MatchPlayer* carrier = match.BallOwner();
    if (!carrier || &carrier->GetTeam() == &Team() || !carrier->HasBallInReach()) return;
    const IntVector3 toCarrier = carrier->Position() - place;
    const IntVector3 onToBall = match.ball.CurrentPos().Flat() - carrier->Position();
    const int64_t distance = toCarrier.Length();
    if (distance == 0 || distance > kNear || IntVector3::Dot(toCarrier, onToBall) <= 0) return;
    const SFix turn = SFix::Asin(SFix(std::min(kRadius, distance)) / distance);
    const SFix side = FixMath::SignNonZero(IntVector3::SignedAngleXY(onToBall, toCarrier));
    course.direction = toCarrier.NormalizedOr(course.direction).RotatedXY(turn * side);
    course.speed = std::min(course.speed, GameDefines::kDribbleVelocityL);
}

/// Returns the direction that a player faces on his own run: towards the ball, or less so the faster he is.
IntVector3 PlayerController::TurnToBall(const Course& desired) const
{
    const MatchPlayer& player = Player();
    const IntVector3 pastBall = BallSeen(40).Flat() + player.FacingDirection() / 2;
    const IntVector3 toBall = (pastBall - player.Position()).NormalizedOr(desired.direction);
    const SFix pace = FixMath::InverseLerpToSFix(std::min(desired.speed, player.GaitBucketSpeed()),
                                                 GameDefines::kIdleDribbleSwitchL, GameDefines::kSprintVelocityL);
    return desired.direction.RotatedXY(IntVector3::SignedAngleXY(toBall, desired.direction) * (1 - pace * 0.3_fix));
}

/// Helps a user's player to stay between his own goal and the opponent who goes for the ball.
PlayerController::Guidance PlayerController::ShadowOpponent(const Course& desired) const
{
    const MatchPlayer& player = Player();
    const MatchPlayer* opponent = OpponentChaser();
    if (!opponent) return {};
    const IntVector3 place = player.Position();
    const IntVector3 ahead = opponent->PositionIn(140) + opponent->FacingDirection() * 6 / 10;
    const int64_t distance = IntVector3::Distance(ahead, place);

    // The nearer the opponent is, the more the player runs alongside him.
    const SFix far = FixMath::SineEase(FixMath::InverseLerpToSFix(distance, 0, 70000), 0.7_fix);
    const SFix along = SFix::Pow(1 - far, 1.2_fix);
    const IntVector3 toShadow = ahead + (OwnGoal() - ahead).NormalizedOr({}) * distance / 10000 * 3 / 10 - place;
    const IntVector3 direction = opponent->Velocity().NormalizedOr(desired.direction) * along +
                                 toShadow.NormalizedOr(desired.direction) * (1 - along);
    const int64_t topSpeed = player.TopSpeedInt();
    const int64_t speedToShadow =
        std::min(SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * toShadow.Length()), topSpeed);
    const int64_t speed = SFix::ToLong(along * opponent->GaitBucketSpeed() + (1 - along) * speedToShadow);

    return {
        .steering = {.course = {direction.NormalizedOr(desired.direction), std::clamp<int64_t>(speed, 0, topSpeed)},
                     .aim = (match.ball.PredictL(40).Flat() - place).NormalizedOr({})},
        .weight = ControlFreshness() * (1 - ForwardShare(desired)) * 0.3_fix,
    };
}

/// How strongly a player who isn't the ball's owner yet is drawn to it, from 0 to 1.
SFix PlayerController::PullOfBall(const Course& desired, IntVector3 direction) const
{
    const MatchPlayer& player = Player();
    const SFix turn = SFix::Abs(IntVector3::SignedAngleXY(direction, desired.direction)) / SFix::kPi;
    const SFix agreement = 1 - SFix::Clamp(turn, 0, 1) / 2;
    const SFix recency = player.TouchRecency(2000, false);
    SFix pull;
    if (recency > 0.01_fix && player.BallReachTime() < 1700) pull = SFix::Pow(recency, 0.4_fix) * SFix::Sqrt(agreement);

    const SFix advantage = ReachAdvantage() - 0.5_fix;
    if (!player.UserSlotControlled() || Opponent().HasBallInReach() || advantage <= 0) return pull;
    const SFix help = SFix::Max(FixMath::SineEase(agreement, 0.8_fix), SFix::Sqrt(ControlFreshness()));
    return SFix::Clamp(help * (1 - ForwardShare(desired)) * SFix::Sqrt(advantage * 2), pull, 1);
}

/// 0 for a run towards the player's own goal, 1 for a run towards the opponents' goal.
SFix PlayerController::ForwardShare(const Course& desired) const
{
    return FixMath::InverseLerpToSFix(IntVector3::Dot(desired.direction, AttackVector()), -10000, 10000);
}

bool PlayerController::GoesForBall() const
{
    if (!IsActivePlayer()) return false;
    const SFix advantage = ReachAdvantage();
    if (advantage > 0.99_fix || ControlsBall()) return true;
    return advantage > 0.5_fix && (!Opponent().HasBallInReach() || Player().TouchRecency(2000, false) > 0.01_fix);
}

} // namespace drevan
