#include "animation/AnimationFilter.h"

#include "animation/AnimationDatabase.h"
#include "animation/AnimationQuery.h"

namespace drevan {

namespace {

// Angles in 1/10000 rad.
constexpr int64_t kSameDirection = AnimationQuery::kSameDirection;
constexpr int64_t kMaxFacingTurn = 33300;
constexpr SFix kDefaultIncomingDeviation = SFix::Lerp(SFix::kPi, 25, 100);
constexpr int64_t kDefaultOutgoingDeviation = 7854;

/// Flattens a ball's direction for comparisons, in which the height counts less than the direction on the ground.
IntVector3 Lowered(IntVector3 direction)
{
    direction.z = SFix::ToLong(SFix::kDotFour * direction.z);
    direction.Normalize();
    return direction;
}

bool SameSign(int64_t a, int64_t b, int64_t c) { return (a > 0) == (b > 0) && (b > 0) == (c > 0); }

/// True if the values are the same, or one of them is -1, which stands for any.
bool VariableFits(int clip, int wanted) { return clip == -1 || wanted == -1 || clip == wanted; }

} // namespace

AnimationFilter::AnimationFilter(const AnimationQuery& query)
    : query(query), awayFromTarget(query.targetDirection.RotatedXY(SFix::kPi)),
      currentTurn(IntVector3::SignedAngleXYL(awayFromTarget, query.relativeDirection)),
      incomingBall(Lowered(query.incomingBallDirection))
{
}

bool AnimationFilter::Accepts(const HumanoidAnimation& animation) const
{
    const AnimationProperties& properties = animation.properties;
    return EndGaitFits(animation) && StatesFit(animation) && FootFits(animation) &&
           !(properties.lastDitch && !query.allowLastDitch) &&
           !(query.touchQuality == TouchQuality::HoldBall && properties.outgoingRetainState.empty()) &&
           VariableFits(properties.specialVar1, query.specialVar1) &&
           VariableFits(properties.specialVar2, query.specialVar2) &&
           !(query.useTripLevel && properties.tripType != -1 && properties.tripType != query.tripLevel) &&
           !MakesNeedlessTurn(animation) && !TurnsBackOnTarget(animation) && IncomingBallFits(animation) &&
           OutgoingBallFits(animation);
}

bool AnimationFilter::EndGaitFits(const HumanoidAnimation& animation) const
{
    const Gait end = AnimationDatabase::GaitOfSpeedKey(animation.EndSpeedKey());
    return !(query.useEndGait && end != query.endGait) && !(query.noSprintEnd && end == Gait::Sprint);
}

/// Takes the feet the wrong way round: for a preferred right foot, the strong one is the left. Nothing asks for a
/// preferred foot yet.
bool AnimationFilter::FootFits(const HumanoidAnimation& animation) const
{
    const AnimationProperties& properties = animation.properties;
    const bool strong = properties.forcedFoot == "strong";
    if (!query.useFootPreference || (!strong && properties.forcedFoot != "weak")) return true;
    const bool leftTouch = animation.Foot() == FootSide::Left && properties.touchFoot == "left";
    return strong == (leftTouch == (query.preferredFoot == FootSide::Right));
}

/// Returns whether the body would have its back to the target at some point of its turn, counted either from the start
/// of the clip or from where the body faces now.
bool AnimationFilter::TurnsBackOnTarget(const HumanoidAnimation& animation) const
{
    if (!query.useTargetDirection) return false;
    const int64_t turn = animation.BodyTurnL();
    if (std::abs(turn) <= kSameDirection) return false;
    const int64_t startTurn = IntVector3::SignedAngleXYL(awayFromTarget, animation.StartFacing());
    const int64_t endTurn = IntVector3::SignedAngleXYL(animation.EndBodyDirection(), awayFromTarget);
    const auto passes = [&](int64_t first) {
        return SameSign(turn, endTurn, first) && std::abs(first + endTurn) < FixMath::kPiL;
    };
    return passes(startTurn) || passes(currentTurn);
}

/// Returns whether the body would turn back and forth, or by more than half a turn, on its way from where it faces now
/// through the start of the clip to its end.
bool AnimationFilter::MakesNeedlessTurn(const HumanoidAnimation& animation) const
{
    if (!query.useDirection || !query.checkStartFacing || (query.useGait && query.gait == Gait::Idle)) return false;
    if (animation.StartSpeedKey() == 0) return false;
    const int64_t toEnd = animation.BackTurnL();
    if (std::abs(toEnd) <= kSameDirection) return false;
    const int64_t toCurrent = IntVector3::SignedAngleXYL(animation.StartFacing(), query.relativeDirection);
    return (toEnd > kSameDirection && toCurrent > kSameDirection) ||
           (toEnd < -kSameDirection && toCurrent < -kSameDirection) ||
           std::abs(toEnd) + std::abs(toCurrent) > kMaxFacingTurn;
}

bool AnimationFilter::IncomingBallFits(const HumanoidAnimation& animation) const
{
    const AnimationProperties& properties = animation.properties;
    if (!query.useIncomingBallDirection || properties.incomingBallDirection == IntVector3::Zero ||
        query.incomingBallDirection.Length() == 0)
        return true;
    const SFix deviation = properties.incomingBallDirectionMaxDeviation;
    const SFix limit = deviation == 0 ? kDefaultIncomingDeviation : SFix::Abs(deviation * SFix::kPi);
    const int64_t angle = IntVector3::SignedAngleXYL(incomingBall, Lowered(properties.incomingBallDirection));
    return std::abs(angle) <= limit * 10000;
}

bool AnimationFilter::OutgoingBallFits(const HumanoidAnimation& animation) const
{
    if (!query.useOutgoingBallDirection) return true;
    const AnimationProperties& properties = animation.properties;
    const int64_t deviation = FixMath::Scaled(properties.outgoingBallDirectionMaxDeviation);
    const int64_t limit = deviation == 0 ? kDefaultOutgoingDeviation : deviation * FixMath::kPiL / 10000;
    const IntVector3 ball = properties.ballDirection.Normalized();
    const IntVector3 wanted = query.outgoingBallDirection.Flat().NormalizedOr(ball);
    return std::abs(IntVector3::SignedAngleXYL(wanted, ball)) <= limit;
}

bool AnimationFilter::StatesFit(const HumanoidAnimation& animation) const
{
    const AnimationProperties& properties = animation.properties;
    const std::string& incoming = properties.incomingRetainState;
    const bool mustHoldTheSame = query.action == PlayerAction::Deflect || query.retainState.empty() != incoming.empty();
    return query.specialState == properties.incomingSpecialState && !(mustHoldTheSame && query.retainState != incoming);
}

} // namespace drevan
