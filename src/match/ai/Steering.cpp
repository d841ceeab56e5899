// How a player's run is bent by the ball and by opponents who have it.

#include "animation/AnimationDatabase.h"
#include "match/ai/Interception.h"
#include "match/ai/PlayerController.h"
#include "match/Match.h"
#include "math/FixMath.h"

namespace drevan {

/// A run that the situation suggests, and how much of it he takes over.
struct PlayerController::Guidance {
    AiEvaluator::Steering steering;
    SFix weight;
};

void PlayerController::AddMovementCandidate(ActionCandidateList& list, const Course& wish, bool pursuesBall,
                                            bool ignoresBall) const
{
    MatchPlayer& player = Player();
    const IntVector3 place = player.Position();
    const SFix wishedSpeed = FixMath::Unscaled(wish.speed);

    const Guidance guidance = Guide(wish, pursuesBall);
    const SFix weight = ignoresBall ? 0 : guidance.weight;
    const AiEvaluator::Steering& steering = guidance.steering;
    const IntVector3 velocity =
        wish.direction * (wishedSpeed * (1 - weight)) + steering.direction * (steering.speed * weight);
    const SFix speed = FixMath::Unscaled(std::min(velocity.Length(), GameDefines::kSprintVelocityL));
    list.push_back({
        .action = PlayerAction::Movement,
        .hasDirection = true,
        .desiredDirection =
            speed < GameDefines::kIdleDribbleSwitch ? steering.aim : velocity.NormalizedOr(wish.direction),
        .desiredSpeed = speed,
        .hasTargetPosition = true,
        .targetPosition = place + steering.aim * 10,
        .specialMove = Common(player.ActiveSpecialMove(), SpecialMove::Pressure | SpecialMove::PowerDribble),
    });
}

PlayerController::Guidance PlayerController::Guide(const Course& wish, bool pursuesBall) const
{
    MatchPlayer& player = Player();
    const IntVector3 place = player.Position();
    const MatchPlayer* owner = match.BallOwner();
    const bool isPartner = Team().BallPartner(nullptr) == &player;
    player.SetReachLock(0);

    // By himself he only turns toward the ball, the more the slower he is.
    const SFix speed = SFix::Min(FixMath::Unscaled(wish.speed), player.GaitSpeed());
    const SFix pace = FixMath::InverseLerpToSFix(FixMath::Scaled(speed), GameDefines::kIdleDribbleSwitchL,
                                                 GameDefines::kSprintVelocityL);
    const IntVector3 pastBall = BallSeen(40).Flat() + player.FacingDirection() / 2;
    const SFix toBall = IntVector3::SignedAngleXY((pastBall - place).NormalizedOr(wish.direction), wish.direction);
    const Guidance alone = {{.aim = wish.direction.RotatedXY(toBall * (1 - pace * SFix::kDotThree))}, 0};
    if (match.ForcedBallOwner() == &player) return alone;

    if (!pursuesBall && owner != &player && !isPartner && !GoesForBall()) {
        const bool isLed = owner && &owner->GetTeam() != &Team() && IsActivePlayer() && ControlFreshness() > 0;
        const Guidance shadow = isLed ? ShadowOpponent(wish) : alone;
        return shadow.weight > 0 ? shadow : alone;
    }

    const IntVector3 ball = BallSeen(0);
    const bool atFeet =
        ControlsBall() && IntVector3::Distance(ball.Flat(), place) < 30000 && player.BallReachTime() < 400;
    Guidance result = {.steering = {}, .weight = 1};
    if (atFeet) {
        result.steering = AiEvaluator::DribbleTouchSteer(Perception(), player, FixMath::Unscaled(wish.speed));
    } else {
        const bool chases = pursuesBall || ReachAdvantage() < SFix::FromRatio(11, 10);
        result.steering =
            AiEvaluator::InterceptSteer(Perception(), player, wish.direction, FixMath::Unscaled(wish.speed), chases);
        if (ball.z < 10000 && owner != &player && !pursuesBall && !isPartner)
            result.weight = PullOfBall(wish, result.steering.direction);
    }
    player.SetReachLock(result.steering.reachMs);
    return result;
}

/// A share of the run by which a user's player stays between the opponent who goes for the ball and the own goal.
PlayerController::Guidance PlayerController::ShadowOpponent(const Course& wish) const
{
    const MatchPlayer& player = Player();
    const MatchPlayer* opponent = OpponentChaser();
    if (!opponent) return {};
    const IntVector3 place = player.Position();
    const IntVector3 goal = OwnGoal();
    const IntVector3 ahead =
        opponent->Position() + opponent->Velocity() * 14 / 100 + opponent->FacingDirection() * 6 / 10;
    const int64_t distance = IntVector3::Distance(ahead, place);

    // The nearer he is, the more he runs along with him.
    const SFix far = FixMath::SineEase(FixMath::InverseLerpToSFix(distance, 0, 70000), SFix::kDotSeven);
    const SFix along = SFix::Pow(1 - far, SFix::FromRatio(12, 10));
    const IntVector3 toShadow = ahead + (goal - ahead).NormalizedOr({}) * distance / 10000 * 3 / 10 - place;
    const int64_t topSpeed = player.TopSpeedInt();
    const int64_t speedToShadow =
        std::min(SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * toShadow.Length()), topSpeed);
    const int64_t speed = SFix::ToLong(opponent->GaitSpeed() * 10000 * along + (1 - along) * speedToShadow);

    return {
        .steering =
            {
                .direction = (opponent->Velocity().NormalizedOr(wish.direction) * along +
                              toShadow.NormalizedOr(wish.direction) * (1 - along))
                                 .NormalizedOr(wish.direction),
                .speed = FixMath::Unscaled(std::clamp<int64_t>(speed, 0, topSpeed)),
                .aim = (match.ball.PredictL(40).Flat() - place).NormalizedOr({}),
            },
        .weight = ControlFreshness() * (1 - ForwardShare(wish)) * SFix::kDotThree,
    };
}

/// How much somebody whose ball it isn't yet lets himself be led to it.
SFix PlayerController::PullOfBall(const Course& wish, IntVector3 direction) const
{
    const MatchPlayer& player = Player();
    const SFix turn = SFix::Abs(IntVector3::SignedAngleXY(direction, wish.direction)) / SFix::kPi;
    const SFix agreement = 1 - SFix::Clamp(turn, 0, 1) / 2;
    const SFix recency = player.TouchRecency(2000, false);
    SFix pull;
    if (recency > SFix::kDot01 && player.BallReachTime() < 1700)
        pull = SFix::Pow(recency, SFix::kDotFour) * SFix::Sqrt(agreement);

    const SFix advantage = ReachAdvantage() - SFix::kHalf;
    if (!player.UserSlotControlled() || Opponent().HasBallInReach() || advantage <= 0) return pull;
    const SFix help = SFix::Max(FixMath::SineEase(agreement, SFix::kDotEight), SFix::Sqrt(ControlFreshness()));
    return SFix::Clamp(help * (1 - ForwardShare(wish)) * SFix::Sqrt(advantage * 2), pull, 1);
}

/// 0 for a run toward the own goal, 1 for one toward the other.
SFix PlayerController::ForwardShare(const Course& wish) const
{
    return FixMath::InverseLerpToSFix(IntVector3::Dot(wish.direction, AttackVector()), -10000, 10000);
}

bool PlayerController::GoesForBall() const
{
    if (!IsActivePlayer()) return false;
    const SFix advantage = ReachAdvantage();
    if (advantage > SFix::FromRatio(99, 100) || ControlsBall()) return true;
    return advantage > SFix::kHalf &&
           (!Opponent().HasBallInReach() || Player().TouchRecency(2000, false) > SFix::kDot01);
}

} // namespace drevan
