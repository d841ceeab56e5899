#include "match/ai/AiController.h"

#include "data/GameplayUtil.h"
#include "match/ai/Kicks.h"
#include "match/ai/RoleBehaviour.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

/// True if an opponent nearby has been standing still with the ball, and this player is the nearest to him who isn't
/// steered by a user. The longer the opponent stands there, the further away this player may be.
bool IsNextToStandingCarrier(const MatchPlayer& player)
{
    constexpr int64_t kRangePerMs = 50; // 0.1 mm for each ms of possession
    constexpr int32_t kHeldMs = 1000;
    const MatchPlayer* carrier = player.GetMatch().BallOwner();
    if (!carrier || carrier->TeamIndex() == player.TeamIndex()) return false;
    const bool stands = carrier->PossessionTime() > kHeldMs && carrier->CurrentGait() == Gait::Idle;
    return stands &&
           IntVector3::Distance(player.Position(), carrier->Position()) < carrier->PossessionTime() * kRangePerMs &&
           AiEvaluator::NearestTeammate(player.GetTeam(), carrier->Position(), true) == &player;
}

} // namespace

SFix AiController::WishedSpeed() const { return FixMath::Unscaled(state.lastCourse.speed); }
SFix AiController::AttackFactor() const { return AiEvaluator::RoleAttackFactor(Player().OwnFormationEntry().role); }

bool AiController::ReactsInTime() const
{
    return GameplayUtil::PassesAttributeRoll(Team().IsLocalTeam(), Player().StaminaFactor());
}

void AiController::Think(ActionCandidateList& list)
{
    MatchPlayer& player = Player();
    UpdatePerceptionDelay();
    player.SetReachLock(0);
    if (IsOrderOver()) OnActiveChanged();
    if (!match.IsOpenPlay() || match.ForcedBallOwner() == &player) return AddDeadBallCandidates(list);
    state.setPieceAction = PlayerAction::None;

    // Actions with the ball, or the course without it
    Course course = {player.FacingDirection(), 0};
    std::optional<Course> keeperRun;
    const bool isHigh = player.IsHighBallAtReach();
    if (player.IsGoalkeeper()) {
        course = KeeperDecision(list, keeperRun);
    } else if (isHigh || IsOnBall()) {
        // In a user's team, the user plays the ball, except for high balls that reach other players.
        if (player.BallReachTime() <= kPlayableMs && (isHigh || !Team().HasUserControl()))
            course = ScoreOnBall(list, isHigh);
    } else {
        course = RoleBehaviour::Of(player.GetFormationEntry().role).ComputeMove(*this);
    }
    AddClearance(list);
    state.lastCourse = course;

    if (player.HasBallInReach() || ReactsInTime()) AddDribbleCandidate(list, course, false, false);
    if (!player.IsGoalkeeper() && ReactsInTime()) AddTrapCandidate(list, course, false, false);
    if (ReactsInTime() && Team().BallPartner(nullptr) != &player) AddInterfereCandidate(list, course, false);
    const bool isAskedToSlide = state.action.order == UserOrder::Slide;
    if (ReactsInTime() || isAskedToSlide) AddSlidingCandidate(list, isAskedToSlide);

    if (keeperRun)
        AddRunCandidate(list, *keeperRun);
    else
        AddMovementTail(list, course, ShouldRunToBall());
    if (state.action.mode == ButtonAction::Mode::Defending) state.action = {.order = state.action.order};
}

bool AiController::IsOnBall() const
{
    return match.BallOwner() == &Player() || (match.PossessingSide() == -1 && IsActivePlayer());
}

/// True if the team has sent this player to the ball, if an opponent nearby stands still with it, or if he has just
/// lost it.
bool AiController::ShouldRunToBall() const
{
    const MatchPlayer& player = Player();
    const TeamAi& side = Team().GetTeamAi();
    if (match.ForcedBallOwner()) return false;
    if (player.TargetRoleUntil() > match.SimTime()) return true;
    if (OwnSidePossesses()) return false;
    const bool isSent = match.SimTime() < side.TeamPressureUntil() &&
                        side.TeamPressurePlayer() == player.GetPlayerIndex() && match.BallOwner() != &player;
    if ((isSent || IsNextToStandingCarrier(player)) && !player.IsGoalkeeper()) return true;
    return player.TouchRecency(2000, false) > 0 &&
           IntVector3::Distance(player.Position(), match.ball.CurrentPos()) <= 50000 &&
           (player.StaminaFactor() >= 0.8_fix || !Opponent().HasBallInReach());
}

} // namespace drevan
