/*
 * Turns a command into the plan that a body plays next. SelectAnim() drives it: a query fills
 * `ranking` with clips, filters and stable sorts bring the best one to the front, and StartPlan()
 * replaces `state.plan` with it and its path. The steps change `ranking` and `state` in place, so
 * their order matters. Directions are turned by the negative yaw before they are compared with
 * those of clips.
 */
#include "match/bodies/RootPath.h"
#include "match/bodies/SHumanoidBase.h"
#include "match/Match.h"

// How a body finds the clip that carries out a command and continues the current one.

namespace drevan {

// Returns false if no clip fits, which leaves the plan as it was, though PrepareSelectionState()
// may already have stopped the motion. Only movement falls back on a standing clip.
bool SHumanoidBase::SelectAnim(const ActionCandidate& command)
{
    const SFix yaw = state.motion.yaw;
    PrepareSelectionState();
    ranking.Query(BuildAnimationQuery(command));
    if (ranking.IsEmpty() && command.action == PlayerAction::Movement) ranking.SetOnly(SelectIdleAnim());
    if (ranking.IsEmpty()) return false;
    if (command.hasDirection && command.action == PlayerAction::Movement) {
        const MoveTarget target = TargetOf(command, yaw);
        ranking.KeepBestDirectionAnims(target, command.action, 0, true, 0);
        if (command.hasTargetPosition) ranking.KeepBestDirectionByAngle(target, command.action, 0, true);
    }
    RankClips(command, yaw, 1);

    const int32_t clip = ranking.Clips().front();
    RootPath path;
    const PathPlanner planner(*this, yaw, command, EndFacing(command, yaw));
    // StartPlan() takes `path` by reference, so it sees the points that ComputeAnimationPath()
    // writes while the arguments are evaluated.
    StartPlan(command, clip, yaw, path, planner.ComputeAnimationPath(path, ranking.First()).turn);
    return true;
}

// A clip that ends in a special state leaves the body at rest. The speed and velocity are cleared
// along with the gait, so that the next plan doesn't start with the old momentum.
void SHumanoidBase::PrepareSelectionState()
{
    state.motion.footSide = CurrentAnimation().EndFootSide();
    if (CurrentAnimation().properties.outgoingSpecialState.empty()) return;
    state.motion.speed = 0;
    state.motion.gait = Gait::Idle;
    state.motion.velocity = {};
}

// Movement insists on a matching gait and start direction. Other actions let clips that differ
// through, and RankClips() sorts them by how well they fit.
AnimationQuery SHumanoidBase::BuildAnimationQuery(const ActionCandidate& command) const
{
    const AnimationProperties& current = CurrentAnimation().properties;
    const bool isMovement = command.action == PlayerAction::Movement;
    return {.useAction = true,
            .action = command.action,
            .useGait = true,
            .strictGait = isMovement,
            .gait = current.outgoingSpecialState.empty() ? state.motion.gait : Gait::Idle,
            .useDirection = true,
            .relativeDirection = state.motion.snappedRelativeDirection,
            .strictStartDirection = isMovement,
            .useTripLevel = command.hasTripLevel,
            .tripLevel = command.tripLevel,
            .retainState = match.ForcedBallOwner() == &owner ? current.outgoingRetainState : std::string(),
            .specialState = current.outgoingSpecialState,
            .specialVar1 = command.hasSpecialVar1 ? command.specialVar1 : -1,
            .specialVar2 = command.hasSpecialVar2 ? command.specialVar2 : -1};
}

IntVector3 SHumanoidBase::EndFacing(const ActionCandidate& command, SFix yaw) const
{
    if (!command.hasTargetPosition) return kClipForward;
    const IntVector3 nextPosition = PositionIn(100);
    return (command.targetPosition - nextPosition).Flat().NormalizedOr(kClipForward).RotatedXY(-yaw);
}

// The target position means something only if the command has one, so SelectAnim() checks that
// before it filters by angle.
MoveTarget SHumanoidBase::TargetOf(const ActionCandidate& command, SFix yaw) const
{
    return {command.desiredDirection.RotatedXY(-yaw), AnimationDatabase::GaitOfSpeed(command.desiredSpeed),
            state.motion.speed, (command.targetPosition - state.motion.position).RotatedXY(-yaw)};
}

// Needs at least one clip. Because the sorts are stable, an earlier key still decides between
// clips that tie in all later ones.
void SHumanoidBase::RankClips(const ActionCandidate& command, SFix yaw, int32_t idleLevel)
{
    using namespace SelectionKeys;
    const MotionState& motion = state.motion;
    const auto sort = [this](auto key) { ranking.StableSortByKey(key); };
    // The later a sort, the more its key counts.
    sort([](const HumanoidAnimation& c) { return std::abs(c.properties.priority); });
    // For a wanted level of 1, clips with levels 0, 1 and 3 get the keys 1, 0 and 2, so they end
    // up in the order 1, 0, 3.
    sort([=](const HumanoidAnimation& c) { return std::abs(c.properties.idleLevel - idleLevel); });
    // Removes clips of level 0 for good, or the sorts below could bring one back to the front.
    if (ranking.First().properties.idleLevel > 0)
        ranking.KeepLike([](const HumanoidAnimation& c) { return c.properties.idleLevel > 0; });
    if (idleLevel == 2) { // keeps players at ease from all doing the same
        // An index equal to the size changes nothing. The sorts below still apply, so chance only
        // decides between clips that tie in them.
        const size_t index = FixMath::RandomInt(0, static_cast<int32_t>(ranking.Clips().size()));
        if (index < ranking.Clips().size()) ranking.SwapFirstWith(index);
    }
    sort([&](const HumanoidAnimation& c) { return Foot(c, motion.footSide); });
    if (command.action != PlayerAction::BallControl)
        sort([&](const HumanoidAnimation& c) { return StartDirection(c, motion.snappedRelativeDirection); });
    sort([&](const HumanoidAnimation& c) { return StartGait(c, motion.gait); });
    if (command.hasBumpDirection) {
        const IntVector3 bump = IntVector3::FromSVector3(command.bumpDirection).RotatedXY(-yaw);
        sort([=](const HumanoidAnimation& c) { return BumpDirection(c, bump); });
    }
    if (command.action != PlayerAction::Movement) sort(BaseAnim);
    // Comes last, so for a deflection it outweighs even the gait and the direction.
    if (command.action == PlayerAction::Deflect) sort(RetainState);
}

// Replaces the contents of `ranking`, so earlier candidates are lost. The idle level counts most,
// with 1 as the ideal, then the end velocity. StandingQuery() has to find at least one clip.
int32_t SHumanoidBase::SelectIdleAnim(std::string_view holdingBone)
{
    using namespace SelectionKeys;
    ranking.Query(StandingQuery(holdingBone));
    const MoveTarget ahead(kClipForward, Gait::Idle, state.motion.speed, kClipForward * 10);
    const auto sort = [this](auto key) { ranking.StableSortByKey(key); };
    sort([](const HumanoidAnimation& c) { return StartDirection(c, kClipForward); });
    sort([](const HumanoidAnimation& c) { return StartGait(c, Gait::Idle); });
    sort([&](const HumanoidAnimation& c) { return TargetAlignment(c, ahead); });
    sort([&](const HumanoidAnimation& c) { return EndVelocity(c, ahead); });
    sort([](const HumanoidAnimation& c) { return std::abs(c.properties.idleLevel - 1); });
    return ranking.Clips().front();
}

void SHumanoidBase::StartPlan(const ActionCandidate& command, int32_t clip, SFix yaw, const RootPath& path,
                              SFix endTurn)
{
    const SFix maxTurn = command.action == PlayerAction::Movement ? SFix::kPi / 4 : SFix::kPi / 8;
    // Wrapping takes the short way round: 170° against a clip's -170° gives 340°, which becomes
    // -20°. The limit then cuts a turn of 60° to 45° for movement and to 22.5° for other actions.
    const SFix startTurn = FixMath::WrapSFix(-SFix::kPi, SFix::kPi,
                                             state.motion.relativeBodyAngle - database.GetAnimation(clip).StartYaw());
    // Has to be saved before the plan is overwritten. Fields not listed below return to their
    // defaults, so the new plan has no ball contact and no offsets until they are set afterwards.
    state.previousAction = state.plan.action;
    state.plan = {.animationIndex = clip,
                  .playbackSpeed = PlaySpeed(),
                  .startTime = match.SimTime(),
                  .action = command.action,
                  .interruption = state.pendingInterruption,
                  .yawCorrection = {SFix::Clamp(startTurn, -maxTurn, maxTurn), endTurn},
                  .startVelocity = state.motion.velocity,
                  .pathEndVelocity = PathEndVelocity(path, PlaySpeed()),
                  .command = command,
                  .positions = path};
    state.basePosition = state.motion.position;
    state.baseYaw = yaw;
    CalculatePredictedSituation();
}

// Has to run again when the end offsets, the path or the base change, as the results are stored.
// The last path point is added without rotation, so the path must already follow the pitch's axes;
// an empty one adds nothing. A yaw of 170° plus a clip's turn of 30° wraps to -160°.
void SHumanoidBase::CalculatePredictedSituation()
{
    const AnimationPlan& plan = state.plan;
    state.predictedEndPosition = state.basePosition + plan.contactOffsetEnd + plan.driftOffsetEnd;
    if (!plan.positions.empty()) state.predictedEndPosition += plan.positions.back();
    state.predictedEndYaw = FixMath::WrapSFix(
        -SFix::kPi, SFix::kPi, state.baseYaw + CurrentAnimation().EndMoveAngle() + plan.yawCorrection.end);
}

} // namespace drevan
