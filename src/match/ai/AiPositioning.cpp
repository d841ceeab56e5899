// Runs of the computer's players without the ball, pressing and marking.

#include "animation/AnimationDatabase.h"
#include "data/GameplayUtil.h"
#include "match/ai/AiController.h"
#include "match/ai/PlayersNear.h"
#include "match/ai/Space.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace {

/// How strongly players of a role keep away from opponents.
SFix RoomWanted(PlayerRole role)
{
    switch (role) {
    case PlayerRole::CB:
    case PlayerRole::LB:
    case PlayerRole::RB: return 2.2_fix;
    case PlayerRole::DM: return 2;
    case PlayerRole::CM: return 1.6_fix;
    case PlayerRole::AM: return 1.2_fix;
    default: return 1;
    }
}

} // namespace

void AiController::AddMovementTail(ActionCandidateList& list, Course desired, bool runsToBall) const
{
    const MatchPlayer& player = Player();
    const MatchPlayer& carrier = Opponent().ActivePlayer();
    const int64_t ballHeight = match.ball.CurrentPos().z;
    if (runsToBall && match.BallOwner() != &player) {
        // The run leads to the ball in any case. This only turns the player's body towards his own goal on the way.
        desired = {(OwnGoal() - player.Position()).NormalizedOr(player.FacingDirection()), 0};
    } else if (match.BallOwner() != &player && carrier.IsActive() && !match.ForcedBallOwner() &&
               CanReachCarrier(carrier)) {
        if (ShouldHardPress()) runsToBall = true;
        if (ballHeight < 15000) MarkCarrier(carrier, desired);
    }
    const bool isBallFree = !Opponent().HasBallInReach() && ReachAdvantage() > 0.9_fix;
    if (isBallFree && ballHeight > 10000 && IsActivePlayer() && !player.IsGoalkeeper()) runsToBall = true;
    if (state.action.order == UserOrder::Press) runsToBall = true;
    desired.speed = AnimationDatabase::SpeedKey(desired.speed);
    AddMovementCandidate(list, desired, runsToBall, false);
}

/// True if the player is near enough to press the ball carrier, and has nobody else to mark.
bool AiController::CanReachCarrier(const MatchPlayer& carrier) const
{
    const MatchPlayer& player = Player();
    if (OwnSidePossesses() || player.MarkTargetIndex() != kNobody) return false;
    const IntVector3 there = carrier.PositionIn(120);
    const IntVector3 here = player.PositionIn(40);
    return IntVector3::Distance(there, here) < FixMath::Scaled(PressDistance());
}

/// The distance in metres from which the player presses. Greater for defenders and for players who aren't tired.
SFix AiController::PressDistance() const
{
    const MatchPlayer& player = Player();
    const SFix rested = 1 - FixMath::InverseLerpToSFix(player.RecentAverageSpeed(10), 18000, 80000);
    const SFix distance =
        (20 - AttackFactor() * 10) * (player.Stamina() / player.MaxStamina() * 0.4_fix + rested * 0.4_fix + 0.2_fix);
    return Team().IsLocalTeam() ? distance : distance * (0.2_fix + player.StaminaFactor() * 0.8_fix);
}

bool AiController::ShouldHardPress() const
{
    const MatchPlayer& player = Player();
    if (!IsActivePlayer()) return false;
    const SFix tired = 1 - player.StaminaFactor();
    const SFix least = 0.8_fix + (1 - SFix::Abs(AttackFactor() - 0.5_fix)) / 5 -
                       player.GetStat(PlayerStat::PhyAggres) * 0.2_fix + tired * tired;
    return ReachAdvantage() > least;
}

/// Sends the player between the ball carrier and the goal if no team-mate is nearer to the carrier, unless the carrier
/// is running away from the goal.
void AiController::MarkCarrier(const MatchPlayer& carrier, Course& desired) const
{
    const MatchPlayer& player = Player();
    if (AiEvaluator::NearestTeammate(Team(), carrier.PositionIn(100), false) != &player) return;
    const IntVector3 mark = MarkingPosition(carrier);
    const bool isGoalSide =
        GameplayUtil::IsOutsideForwardCone(Team().OwnGoalSide(), carrier.Position().ToSVector3(), mark.ToSVector3());
    if (!isGoalSide || !ReactsInTime()) return;
    const IntVector3 toMark = mark - player.Position();
    const int64_t speed = SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * toMark.Length());
    desired = {toMark.NormalizedOr(desired.direction), std::clamp<int64_t>(speed, 0, GameDefines::kSprintVelocityL)};
}

/// Returns a point on the goal side of an opponent, a little ahead of his run.
IntVector3 AiController::MarkingPosition(const MatchPlayer& opponent) const
{
    const PlayerImage image = Perception().Image(opponent.GetPlayerIndex());
    return image.PositionIn(140) + (OwnGoal() - image.position).NormalizedOr({}) * 8 / 10;
}

void AiController::PullTowardMark(IntVector3& target, SFix weight) const
{
    const MatchPlayer& player = Player();
    const MatchPlayer* opponent = match.PlayerByIndex(player.MarkTargetIndex());
    if (!opponent || !opponent->IsActive() || !match.IsOpenPlay() || player.IsGoalkeeper()) return;
    const IntVector3 goal = OwnGoal();
    const PlayerImage image = Perception().Image(opponent->GetPlayerIndex());
    const IntVector3 place = image.PositionIn(500);

    // The player defends a point on the opponent's way to the goal, no deeper than the defensive line, and should be
    // nearer to that point than the opponent is.
    const int64_t room = match.BallOwner() == opponent ? 240000 : 80000;
    int64_t gap = std::clamp<int64_t>(IntVector3::Distance(goal, place) - room, 4000, GameDefines::pitchHalfWL);
    const IntVector3 toGoal = (goal - place).NormalizedOr({});
    IntVector3 mark = place + toGoal * gap / 10000;
    const int64_t line = Team().GetTeamAi().DefensiveLine(), ownEnd = Team().OwnGoalSide();
    const bool crossesLine = std::abs(goal.x - place.x) > 10000; // not for an opponent on the goal line
    if (line * ownEnd < mark.x * ownEnd && crossesLine) {
        const FixSegment lineAcross({line, -GameDefines::pitchHalfHL, 0}, {line, GameDefines::pitchHalfHL, 0});
        mark = FixSegment(place, goal).IntersectLines(lineAcross);
        gap = IntVector3::Distance(mark, place);
    }

    IntVector3 pulled = target;
    const int64_t away = IntVector3::Distance(mark, target);
    if (away - gap + 40000 > 0) pulled += (mark - target).NormalizedOr({}) * std::min(away - gap + 40000, away) / 10000;
    const int64_t behind = IntVector3::Distance(mark, player.PositionIn(140)) - gap;
    if (behind > 0) pulled += (goal - pulled).NormalizedOr({}) * (behind * 7 / 10) / 10000;

    if (!Team().IsLocalTeam()) weight *= GameplayUtil::AttributeChance(player.StaminaFactor());
    target = target * (1 - weight) + pulled * weight;
}

IntVector3 AiController::PositionTarget(IntVector3 target, Run run) const
{
    const MatchPlayer& player = Player();
    const MatchPlayer& active = Team().ActivePlayer();
    const PerceptionFrame frame = Perception();
    const int64_t ahead = Team().AttackSide();
    const IntVector3 here = player.PositionIn(100), activePlace = active.PositionIn(100);
    const SFix attackFactor = AttackFactor();
    const SFix momentum = Team().Momentum();
    AiEvaluator::Influences influences;
    const auto add = [&](IntVector3 point, InfluenceKind kind, SFix weight, SFix radius, SFix exponent = 1) {
        influences.push_back(AiEvaluator::Around(point, kind, weight, radius, exponent));
    };

    // The place in the formation, moved forward for the nearest team-mate of the player on the ball, and for attackers
    // on the flank away from the ball
    if (Team().GetTeamAi().CoverPlayer() == player.GetPlayerIndex()) {
        target.x += SFix::ToLong((0.3_fix + attackFactor * 0.7_fix) * (120000 * ahead));
    } else {
        const int64_t otherFlank = -80000 * FixMath::SignNonZeroL(activePlace.y);
        const SFix near = 1 - FixMath::InverseLerpToSFix(std::abs(otherFlank - here.y), 0, 300000);
        target.x += SFix::ToLong(SFix::Pow(attackFactor, 1.5_fix) * FixMath::SineEase(near, 1) * (220000 * ahead));
    }
    const SFix away = FixMath::InverseLerpToSFix(IntVector3::Distance(target, here), 0, 200000);
    influences.push_back(AiEvaluator::PullFrom(target, (0.3_fix + away * 0.7_fix) * 0.7_fix));
    if (run == Run::Cross) influences.push_back(AiEvaluator::PullFrom(player.TeamAiTarget(), 2));
    if (run == Run::Forward)
        influences.push_back(AiEvaluator::PullFrom({ahead * GameDefines::pitchHalfWL, here.y / 2, 0}, 2));

    // Room: away from opponents, from the path of the ball, and from team-mates while the team is on top
    SFix wanted = RoomWanted(player.GetFormationEntry().role) * 0.7_fix;
    if (run != Run::None) wanted /= 2;
    const IntVector3 between = activePlace * 0.3_fix + here * 0.7_fix;
    for (const MatchPlayer* opponent : AiEvaluator::NearestTeamPlayers(Opponent(), between, 3)) {
        const IntVector3 place = frame.Image(opponent->GetPlayerIndex()).PositionIn(100);
        add(place + (place - activePlace).NormalizedOr({}) * 2, InfluenceKind::Repel, wanted, run == Run::None ? 5 : 2,
            0.7_fix);
    }
    if (momentum >= 1.02_fix) {
        for (const MatchPlayer* mate : AiEvaluator::NearestTeamPlayers(Team(), here, 6)) {
            if (mate != &player)
                add(frame.Image(mate->GetPlayerIndex()).PositionIn(100), InfluenceKind::Repel, 3, 6.3_fix);
        }
    }
    if (&active != &player) {
        for (const int32_t ms : {200, 350, 500, 650}) {
            if (momentum >= 1.06_fix) add(BallSeen(ms).Flat(), InfluenceKind::Repel, 0.8_fix, 2, 0.5_fix);
        }
        // Near the player with the ball, but not too close
        add(activePlace, InfluenceKind::Attract, 1, 12.6_fix);
        add(activePlace, InfluenceKind::Repel, 1, 7.2_fix);
    }

    // Onside, and on the pitch
    IntVector3 point = here + AiEvaluator::SumInfluences(influences, here, 70000);
    const int64_t line = AiEvaluator::OffsideLine(match, frame, Opponent().TeamIndex(), 240) * ahead - 10000;
    point.x = std::min(point.x * ahead, line) * ahead;
    point.x = std::clamp(point.x, -GameDefines::pitchHalfWL, GameDefines::pitchHalfWL);
    point.y = std::clamp(point.y, -GameDefines::pitchHalfHL, GameDefines::pitchHalfHL);
    return point;
}

int64_t AiController::RunSpeed(int64_t desired) const
{
    const MatchPlayer& player = Player();
    const SFix stamina = player.Stamina();
    const auto metres = [](SFix n) { return FixMath::Scaled(n); };
    const SFix away =
        FixMath::InverseLerpToSFix(IntVector3::Distance(Opponent().ActivePlayer().Position(), player.Position()),
                                   metres((stamina * 0.8_fix + 0.2_fix) * 20), metres((stamina / 2 + 0.5_fix) * 65));
    // How little the team needs him: defenders while it attacks, forwards while it defends, and tired players
    const SFix attackFactor = AttackFactor();
    const SFix idle = attackFactor + SFix::Clamp(Momentum() - 0.5_fix, 0, 1) * (1 - attackFactor * 2) + 1 -
                      GameplayUtil::AttributeChance(player.StaminaFactor());
    const SFix ease = away * (0.5_fix + SFix::Clamp(idle, 0, 1) / 2); // how much he may slow down

    constexpr int64_t kSprint = GameDefines::kSprintVelocityL, kJog = GameDefines::kDribbleVelocityL;
    const int64_t asked = desired <= kSprint ? desired : (desired - kSprint) / 10 + kSprint;
    int64_t speed = SFix::ToLong((1 - ease) * asked);
    if (desired >= kJog) speed = std::max(speed, kJog);

    // Players who have run a lot lately slow down.
    const SFix rested = 1 - FixMath::InverseLerpToSFix(player.RecentAverageSpeed(10), 0, kSprint);
    const SFix exponent = 0.8_fix - player.GetStat(PlayerStat::MentalWorkrate) * 0.2_fix;
    const SFix able = SFix::Clamp(SFix::Pow(rested, exponent) * 12 / 10, 0, 1) * ease + (1 - ease);
    return std::min(speed, SFix::ToLong(able * kSprint));
}

bool AiController::IsWorthARun(IntVector3 toTarget, int64_t minDistance) const
{
    return toTarget.Length() >= minDistance || IntVector3::Dot(toTarget, Player().Velocity()) > 0;
}

void AiController::AddSlidingCandidate(ActionCandidateList& list, bool isForced) const
{
    const MatchPlayer& player = Player();
    const MatchPlayer* opponent = OpponentChaser();
    if (match.ForcedBallOwner() || !opponent) return;
    const bool shouldChallenge = !OwnSidePossesses() && ReachAdvantage() < 0.6_fix && match.BallOwner() != &player &&
                                 Opponent().HasBallInReach();
    if (!isForced && (!shouldChallenge || InterfereUrgency() < 0.7_fix)) return;

    const IntVector3 ball = match.PerceptionFrameAt(20).PredictedBall(200, &player);
    const IntVector3 start = player.PositionIn(200);
    const int64_t distance = IntVector3::Distance(start, ball);
    const SFix chance = SFix::Random(0, 1);
    const bool dares = distance > 7000 && distance < 16000 && chance >= AttackFactor() * 0.9_fix;
    const PlayerAction action = opponent->CurrentAction();
    const bool isShooting =
        (action == PlayerAction::Shot || action == PlayerAction::FakeShot) && opponent->IsAnimTouchPending();
    const bool mustStop = distance > 6000 && distance < 18000 && (isForced || isShooting);
    if (!dares && !mustStop) return;

    const IntVector3 direction = (ball.Flat() + opponent->Velocity() / 5 - start).NormalizedOr(AttackVector());
    list.push_back({
        .action = PlayerAction::Sliding,
        .hasDirection = true,
        .desiredDirection = direction,
        .desiredSpeed = GameDefines::kSprintVelocity,
        .hasTargetPosition = true,
        .targetPosition = player.PositionIn(100) + direction * 10,
    });
}

} // namespace drevan
