/*
 * Turns a command into a running animation plan, or refuses it. SelectAnim drives the work: it
 * checks that the command may start, fills the shared clip ranking with a query, narrows and
 * orders it, picks a clip with its ball contact, and starts the plan. The order matters, because
 * each step works on the ranking left by the one before. The plan written at the end is what later
 * calls compare new commands with when they decide whether to interrupt. Directions are turned by
 * -yaw to match the clips, which are stored facing one way.
 */
#include "match/bodies/BallTouchSolver.h"
#include "match/bodies/ContactSearch.h"
#include "match/bodies/RootPath.h"
#include "match/bodies/SHumanoid.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixSegment.h"

// How a footballer's body carries out a command: whether it can, with which clip, and how that clip starts.

namespace drevan {

using enum PlayerAction;

namespace {

/// Returns the action whose clips are used: chips share those of high passes, through balls those of short passes.
PlayerAction ClipActionOf(const ActionCandidate& command)
{
    // The flag is tested before the action, so a command marked as a charge gets charge clips
    // whatever its action is.
    if (command.specialMove & SpecialMove::Charge) return Charge;
    switch (command.action) {
    case ThroughPass: return ShortPass;
    case ChipPass:
    case ChipShot: return HighPass;
    default: return command.action;
    }
}

// The direction has length 10000 and the speed is in m/s, so the product can be compared directly
// with the body's velocity: speed 4 gives 40000.
IntVector3 VelocityOf(const ActionCandidate& command) { return command.desiredDirection * command.desiredSpeed; }

} // namespace

bool SHumanoid::SelectAnim(ActionCandidate& command, SFix yaw, bool kickSeen)
{
    const bool isInterruption = state.pendingInterruption == InterruptionType::Interruption;
    if (!CanStartCommand(command)) return false;
    // Written into the caller's command, and before the query, so that the choice of clip and the
    // stored plan both see the sprint speed.
    if (command.specialMove & SpecialMove::PowerDribble) command.desiredSpeed = GameDefines::kSprintVelocity;
    // During an interruption the preparation is skipped while the clip being cut short is still in
    // its first 12 frames.
    if (!isInterruption || state.plan.frame > 12) PrepareSelectionState();
    ranking.Query(BuildAnimationQuery(command, yaw));
    // Movement falls back on an idle clip, so that a body without a fitting run still has
    // something to play. Other actions give up, and the caller gets false.
    if (ranking.IsEmpty() && command.action == Movement)
        ranking.SetOnly(SelectIdleAnim(HoldsBall() ? "right_elbow" : ""));
    if (ranking.IsEmpty()) return false;
    if (command.hasDirection) KeepBestDirections(command, yaw);
    RankClips(command, yaw, IdleLevelFor(command));

    RootPath path;
    const std::optional<BallContact> contact = ChooseClip(command, yaw, kickSeen, path);
    // The comparison needs the old plan, so it must come before StartAnimationPlan overwrites it.
    // Outside an interruption a repeated clip is welcome, for instance to keep running.
    if (!contact || (isInterruption && RepeatsCurrentAnim(*contact, path, command.action))) return false;
    StartAnimationPlan(command, yaw, path, *contact);
    return true;
}

/// Adds what only footballers need to the query of the base class.
AnimationQuery SHumanoid::BuildAnimationQuery(const ActionCandidate& command, SFix yaw) const
{
    AnimationQuery query = SHumanoidBase::BuildAnimationQuery(command);
    const HumanoidAnimation& current = CurrentAnimation();
    // A clip that ends in a special state leaves the body in a pose that the next clip has to
    // start from. Gait and target direction are therefore not taken from the run.
    const bool standsUp = !current.properties.outgoingSpecialState.empty();
    const PlayerAction action = query.action = ClipActionOf(command);

    // The gait in which the clip starts
    if (state.plan.frame > current.FrameCount() / 2)
        query.gait = AnimationDatabase::GaitOfSpeedKey(current.EndSpeedKey());
    if (command.specialMove & SpecialMove::PowerDribble) {
        // A power dribble continues from the gait in which the current clip ends, even in the
        // first half of that clip, and must end in a sprint.
        query.gait = AnimationDatabase::GaitOfSpeedKey(current.EndSpeedKey());
        query.useEndGait = true;
        query.endGait = Gait::Sprint;
    } else if (command.specialMove & SpecialMove::CrossOver) {
        query.useGait = false;
    }
    // Tests the command's own action, not the clip action. Apart from movement, actions don't
    // start from a dribble gait: a deflection starts from idle, the others from a walk.
    if (query.gait == Gait::Dribble && command.action != Movement)
        query.gait = command.action == Deflect ? Gait::Idle : Gait::Walk;
    // Has to follow the gait rules above, since it overrides them all.
    if (standsUp) query.gait = Gait::Idle;
    // These groups decide how tightly the speeds must fit. Ball control must keep the gait; a
    // short pass only may not start in a sprint out of a dribble; a trap is in neither group, so
    // it also gets the limits on idle starts and end speeds. Through balls and chips are already
    // mapped to pass clips here.
    const bool keepsGait = action == Movement || action == BallControl || action == FakeShot;
    const bool isFree = keepsGait || action == Deflect;
    const bool isKick = action == ShortPass || action == HighPass || action == CrossPass || action == Shot;
    query.strictGait = keepsGait;
    query.noSprintStartFromDribble = !isFree;
    query.idleStartOnlyIdle = query.endSpeedBetween = !isFree && !isKick;
    query.noSprintEnd = player.IsPassTarget();
    query.checkStartFacing = action != Movement && action != Deflect && action != BallControl;

    // Where the body should face, and the directions from which the ball comes and in which it goes
    if (command.hasTargetPosition && !standsUp && !HoldsBall()) {
        query.useTargetDirection = true;
        query.targetDirection =
            (command.targetPosition - state.motion.position).Flat().NormalizedOr(state.motion.facing).RotatedXY(-yaw);
    }
    // A kick strength of 0 marks a command that doesn't send the ball anywhere, so its launch
    // direction is ignored.
    const bool sendsBall = command.target.kickStrength != 0;
    if (sendsBall) {
        query.useOutgoingBallDirection = true;
        query.outgoingBallDirection = command.target.launchDirection.RotatedXY(-yaw);
    }
    const PerceptionFrame view = Perception();
    const auto ballIn = [&](int32_t ms) { return view.PredictedBall(ms, &player); };
    // A kick takes the ball's approach into account only if the ball is more than 1 m up; on the
    // ground the outgoing direction is enough.
    if (action == Trap || action == Deflect || action == Interfere || (sendsBall && ballIn(0).z > 10000)) {
        query.useIncomingBallDirection = true;
        // The path between 120 and 180 ms ahead gives the direction near the touch rather than the
        // present one. A ball that doesn't move in that time yields the zero vector.
        query.incomingBallDirection = (ballIn(180) - ballIn(120)).RotatedXY(-yaw).NormalizedOr(IntVector3::Zero);
    }
    query.touchQuality = command.touchQuality;
    query.allowLastDitch = player.IsLateForBall(true);
    return query;
}

// Each filter sees only the clips that the former one kept, so the first has priority: a runner's
// movement comes before his facing, while on the ball the facing comes first. Actions without a
// case keep the ranking as it is.
void SHumanoid::KeepBestDirections(const ActionCandidate& command, SFix yaw)
{
    // 54 degrees: a trap or an interception may stray this far from the wanted direction, because
    // meeting the ball matters more.
    constexpr SFix kWide = 0.3_fix * SFix::kPi;
    const MoveTarget target = TargetOf(command, yaw);
    const auto byMovement = [&](SFix tolerance, bool strict, int32_t levels) {
        ranking.KeepBestDirectionAnims(target, command.action, tolerance, strict, levels);
    };
    const auto byFacing = [&](SFix tolerance, bool strict) {
        // Without a target position there is nothing to face, and the filter does nothing.
        if (command.hasTargetPosition) ranking.KeepBestDirectionByAngle(target, command.action, tolerance, strict);
    };
    switch (command.action) {
    case Movement: {
        // A goalkeeper in his own area without his team on the ball may use looser movement clips,
        // so that his facing has more to choose from.
        const bool guardsGoal =
            player.IsGoalkeeper() && match.PossessingSide() != player.TeamIndex() && player.IsInOwnPenaltyArea();
        byMovement(0, !guardsGoal, 0);
        byFacing(0, true);
        break;
    }
    case BallControl:
    case FakeShot: {
        const bool strict = !player.IsLateForBall(true);
        byFacing(0, strict);
        byMovement(0, strict, 0);
        break;
    }
    case Trap: {
        // A late player or a high ball leaves few usable clips, so the directions are relaxed
        // rather than losing the touch.
        const bool strict = !player.IsLateForBall(false) && !IsBallHigh();
        byMovement(kWide, strict, -1); // -1: if not strict, only last-ditch clips remain beside the best one
        byFacing(kWide, strict);
        break;
    }
    case Interfere: {
        const bool strict = command.exactDirection == TriState::True;
        byMovement(kWide, strict, 1);
        byFacing(kWide, strict);
        break;
    }
    default: break;
    }
}

/// Returns how alert a standing player is: 0 is ready to go, 2 is at ease.
int32_t SHumanoid::IdleLevelFor(const ActionCandidate& command) const
{
    // Before the clock starts, the players wait at ease, except the one who has the ball.
    if (match.ShownClock() == 0 && match.BallOwner() != &player) return 2;
    // Whoever gets past this test is a goalkeeper whose team doesn't have the ball, with the ball
    // less than about 20 m away in 200 ms. Only he can be fully alert in play.
    if (!player.IsGoalkeeper() || match.PossessingSide() == player.TeamIndex() ||
        IntVector3::Distance(match.ball.PredictL(200), state.motion.position) > 200000)
        return 1;
    if (command.action == Sliding && !(player.ActiveSpecialMove() & SpecialMove::PowerSliding)) return 1;
    return match.IsBallInPlay() || match.IsSetPieceRunning() ? 0 : 2;
}

std::optional<BallContact> SHumanoid::ChooseClip(const ActionCandidate& command, SFix yaw, bool kickSeen,
                                                 RootPath& path) const
{
    const PathPlanner planner(*this, yaw, command, EndFacing(command, yaw));
    // Needs a ranking that isn't empty; SelectAnim gives up earlier if the query finds nothing.
    const int32_t first = ranking.Clips().front();
    // For actions that don't depend on meeting the ball: the best-ranked clip is taken, the
    // planner fills the path, and the contact keeps its defaults apart from clip and turn.
    const auto takeFirst = [&] {
        return BallContact{.clip = first, .endTurn = planner.ComputeAnimationPath(path, ranking.First()).turn};
    };
    switch (command.action) {
    case Movement:
    case Trip:
    case Special:
    case Charge: return takeFirst();
    case BallControl:
    case FakeShot:
        // Judged by the best clip alone; if that one is pointless, the command is refused and the
        // next clip isn't tried.
        if (!AllowsBallControlStart(ranking.First(), command, yaw)) return std::nullopt;
        break;
    case Header:
    case Catch:
    case SkillActive:
    case None: return std::nullopt;
    default: break;
    }
    ContactSearch search(*this, Perception(), planner, command, yaw, kickSeen);
    auto contact = search.ChooseBallActionAnim(ranking.Clips(), path);
    if (contact || command.action != Sliding) return contact;
    // The failed search may have left points in the path, and the slide must start from an empty
    // one.
    path.clear();
    return takeFirst(); // slides even if there is no ball to win
}

/// Returns false for a pointless touch on the spot: one that doesn't turn the player, while he and the ball move alike.
bool SHumanoid::AllowsBallControlStart(const HumanoidAnimation& clip, const ActionCandidate& command, SFix yaw) const
{
    const Ball& ball = match.ball;
    // Only a slow touch can be pointless: the clip ends standing, the command asks for little
    // speed, and the ball moves at 2 m/s or less.
    if (clip.EndSpeedKey() != 0 || command.desiredSpeed > GameDefines::kIdleDribbleSwitch ||
        ball.GetMovementL().Length() > 20000)
        return true;
    if (SFix::Abs(clip.EndMoveAngle()) > SFix::kPi / 8) return true;
    const IntVector3 velocity = state.motion.velocity;
    const IntVector3 endVelocity = clip.EndVelocity().RotatedXY(yaw) * 0.3_fix + velocity * 0.7_fix;
    // Estimates the player's speed soon after the start, mostly from his present one. At 1 m/s
    // with a clip that ends at rest, the blend is 0.7 m/s and the estimate 0.8 + 0.14 = 0.94 m/s.
    // Over a ball at rest that is at least 0.7 m/s faster, so the touch is allowed.
    const SFix speed = SFix(velocity.Length()) * 0.8_fix + SFix(endVelocity.Length()) * 0.2_fix;
    const IntVector3 playerVelocity = endVelocity.NormalizedOr(state.motion.facing) * SFix::ToLong(speed) / 10000;
    // The ball's travel over 10 ms, times 100, gives its velocity per second.
    const IntVector3 ballVelocity = (ball.PredictL(250).Flat() - ball.PredictL(240).Flat()) * 100;
    const int64_t speedDifference = playerVelocity.Length() - ballVelocity.Length();
    return IntVector3::Distance(playerVelocity, ballVelocity) >= 20000 || speedDifference < -14000 ||
           speedDifference >= 7000;
}

/// Returns whether the new clip would only repeat the one that it cuts short.
bool SHumanoid::RepeatsCurrentAnim(const BallContact& contact, const RootPath& path, PlayerAction action) const
{
    if (state.plan.positions.size() < 2 || path.size() < 2 || action != CurrentAction()) return false;
    const HumanoidAnimation& current = CurrentAnimation();
    const HumanoidAnimation& next = database.GetAnimation(contact.clip);
    // Clips that end in motion are compared by their end sector alone. Standing clips have to be
    // compared by their turn, which may differ by less than about 11 degrees.
    if (current.EndSpeedKey() != 0) return current.properties.endSector == next.properties.endSector;
    const SFix turn = SnapToNearestAngle(current.EndMoveAngle()) - SnapToNearestAngle(next.EndMoveAngle());
    return next.EndSpeedKey() == 0 && SFix::Abs(turn) < 0.06_fix * SFix::kPi;
}

bool SHumanoid::CanStartCommand(const ActionCandidate& command) const
{
    const PlayerAction action = command.action;
    // Slides and charges go at the opponent or the spot, so they skip both the test of the ball
    // and that of the interruption.
    if (action == Sliding || action == Charge) return true;
    if (player.IsGoalkeeper() && player.Controller().IsRushingOut()) return true;
    if (action != Movement && action != Trip && action != Special && !IsBallWorthPlaying(action)) return false;
    return state.pendingInterruption != InterruptionType::Interruption || IsWorthInterrupting(command);
}

/// Returns whether the ball is near, isn't running away, and goes where the player expects it to go.
bool SHumanoid::IsBallWorthPlaying(PlayerAction action) const
{
    const IntVector3 position = state.motion.position;
    const PerceptionFrame view = Perception();
    // Uses the ball as this player perceives it, so he can misjudge it like a real one.
    const auto seen = [&](int32_t ms) { return view.PredictedBall(ms, &player); };
    if (IntVector3::Distance(seen(200).Flat(), position) > 100000) return false;
    if (action == Deflect) return true;

    const int32_t lookaheadMs = action == ShortPass ? 100 : 80;
    const IntVector3 futureBall = seen(lookaheadMs).Flat();
    if (IntVector3::Distance(futureBall, position) > 10000) {
        // Compares the gap now with the gap after a short run at top speed in the present
        // direction. If it would grow from 3 m to 3.2 m, the ball is getting away. A standing
        // player has no run, so he is judged by the ball's movement alone.
        const IntVector3 run =
            state.motion.velocity.NormalizedOr(IntVector3::Zero) * player.TopSpeed() * lookaheadMs / 1000;
        const IntVector3 toBall = seen(0).Flat() - position;
        if (toBall.SqrLength() < (futureBall - (position + run)).SqrLength()) return false;
    }
    // A player whose forecast for one second ahead is more than 2 m off has misread the ball and
    // can't play it yet. A held ball needs no forecast.
    return HoldsBall() || IntVector3::Distance(seen(1000), match.ball.PredictL(1000)) <= 20000;
}

/// Returns whether a standing player should face another way, and the current clip doesn't turn him.
bool SHumanoid::ShouldTurnOnTheSpot(const ActionCandidate& command) const
{
    if (!command.hasTargetPosition || state.motion.gait != Gait::Idle || CurrentAnimation().EndSpeedKey() != 0 ||
        AnimationDatabase::GaitOfSpeed(command.desiredSpeed) != Gait::Idle)
        return false;
    // Measured from the yaw at the end of the clip, so a turn already under way counts and isn't
    // started twice.
    const IntVector3 look = kClipForward.RotatedXY(state.predictedEndYaw);
    return SFix::Abs(IntVector3::SignedAngleXY(look, command.targetPosition - state.motion.position)) > SFix::kPi / 4;
}

/// Returns whether the command is worth interrupting the current clip.
bool SHumanoid::IsWorthInterrupting(const ActionCandidate& command) const
{
    // Vetoes come first, by pair of current and new action; what passes them is judged by how much
    // the velocity would change. A new veto therefore belongs above the comparison of the two
    // actions.
    const AnimationPlan& plan = state.plan;
    const MotionState& motion = state.motion;
    const HumanoidAnimation& clip = CurrentAnimation();
    const PlayerAction action = command.action;
    const IntVector3 wanted = VelocityOf(command);
    const MatchPlayer* owner = match.BallOwner();
    // With no owner this is false, so players stay responsive to a loose ball.
    const bool isFarFromBall = owner && IntVector3::Distance(owner->Position(), motion.position) > 120000;
    // With 50 frames in the clip, this holds from frame 39 on; waiting for the end is then better
    // than cutting in.
    const bool isAboutToEnd = clip.EffectiveFrameCount() < plan.frame + 12;

    if (plan.action == Movement && action == Movement) {
        if (player.HasBallInReach() || isAboutToEnd || state.interruptLockTicks > 0) return false;
        if (isFarFromBall && !player.IsGoalkeeper() && !IsSlowMovement()) return false;
        if (ShouldTurnOnTheSpot(command)) return true;
    }
    if (plan.action == Movement && action == BallControl) {
        const bool continuesRun =
            AnimationDatabase::GaitOfSpeedKey(clip.EndSpeedKey()) == Gait::Walk &&
            AnimationDatabase::GaitOfSpeed(command.desiredSpeed) == Gait::Walk &&
            SFix::Abs(IntVector3::SignedAngleXY(command.desiredDirection, motion.facing)) < 0.08_fix;
        if (continuesRun && (isFarFromBall || player.HasBallInReach() || isAboutToEnd)) return false;
        // Keeps a dribbler from touching the ball again at once when he kicked it less than 600 ms
        // ago, still has it in reach and already moves within 1 m/s of what is wanted.
        const bool hasJustPlayed = match.SimTime() - player.LastTouchTime() < 600 &&
                                   player.LastTouchIntent() == TouchIntent::IntentionalKicked;
        if (hasJustPlayed && player.HasBallInReach() && IntVector3::Distance(motion.velocity, wanted) < 10000)
            return false;
    }
    if (plan.action != Movement && action == Movement) return false;
    if (plan.action == BallControl && (action == Trap || (action == BallControl && plan.frame > 80))) return false;
    // The contact is past or less than 6 frames away, too late to start another trap.
    if (plan.action == Trap && action == Trap && plan.contactFrame < plan.frame + 6) return false;

    if (plan.command.action != action) return true;
    if (IntVector3::Distance(plan.pathEndVelocity, wanted) < 15000) return false;
    if (action != Movement && action != BallControl && action != Trap) return true;
    // Compares the change of velocity under way with the wanted one. If 2 m/s forward is planned
    // and 1 m/s backward is wanted, they oppose each other and lie 3 m/s apart, so the clip is
    // cut. If 3 is planned and 1 in the same direction is wanted, the clip goes on.
    const IntVector3 planned = plan.pathEndVelocity - motion.velocity, change = wanted - motion.velocity;
    const int64_t along = IntVector3::Dot(planned, change), apart = IntVector3::Distance(planned, change);
    return apart >= 20000 && along <= 8000 && (along < 1 || apart >= 40000);
}

void SHumanoid::StartAnimationPlan(const ActionCandidate& command, SFix yaw, const RootPath& path,
                                   const BallContact& contact)
{
    // A reference into the plan that StartPlan replaces, so the former special move has to be
    // ended before that call.
    const ActionCandidate& former = state.plan.command;
    const bool continuesMove = former.specialMove & SpecialMove::PowerDribble && former.action != BallControl;
    if (former.specialMove != SpecialMove::None && !continuesMove) player.OnAnimEnd(former.specialMove);

    StartPlan(command, contact.clip, yaw, path, contact.endTurn);
    // Read after StartPlan, when the current animation is already the new clip.
    const AnimationProperties& clip = CurrentAnimation().properties;
    AnimationPlan& plan = state.plan;
    // The clip may begin partway through, so frame and time are set together to keep them in step.
    plan.startFrame = plan.frame = contact.startFrame;
    plan.timeMs = contact.startFrame * GameDefines::kAnimIntervalMS;
    plan.timeScaled = contact.timeScaled;
    plan.speedChangeTime = contact.time;
    plan.contactFrame = contact.frame;
    plan.contactPosition = contact.ballPosition;
    plan.contactIkOffset = contact.ikOffset;
    plan.contactOffsetEnd = contact.approachOffset;
    if (clip.Has(ClipWord::header)) plan.headerHeight = std::max<int64_t>(contact.ikOffset.z, 0);
    // The dribble correction reads the predicted end position and yaw, so these are worked out
    // first. The position is then moved by the same shift, to match where the body will really
    // end.
    CalculatePredictedSituation();
    plan.driftOffsetEnd = ComputeDribbleCorrection();
    state.predictedEndPosition += plan.driftOffsetEnd;

    player.SetHandContactAllowed(contact.missesOnPurpose);
    player.SetSpecialAnimFlag(CurrentAnimation().AnimationType() == AnimationTag::trip);
    if (command.specialMove != SpecialMove::None) player.OnAnimStart(command.specialMove);
    player.GetTeam().Routines().RecordBallAction(player, command.action, match.PlayerByIndex(command.target.receiver));
}

/// Returns the shift of a dribbler's run that brings the ball to his feet by the end of the clip.
IntVector3 SHumanoid::ComputeDribbleCorrection() const
{
    const AnimationPlan& plan = state.plan;
    const HumanoidAnimation& clip = CurrentAnimation();
    const AnimationProperties& properties = clip.properties;
    // The correction is for the active player dribbling in open play. A plan with its own ball
    // contact already leads the body to the ball, and clips with special states must not slide.
    if (&player.GetTeam().ActivePlayer() != &player || match.BallOwner() != &player || plan.HasBallContact() ||
        (plan.action == Trip && properties.tripType != 1) || !properties.incomingSpecialState.empty() ||
        !properties.outgoingSpecialState.empty() || !match.IsOpenPlay() || match.ForcedBallOwner())
        return {};

    const SFix slowness = player.InverseAgilityFactor();
    const int64_t reachMs = std::max<int64_t>(player.BallReachTime(), player.EffectiveBallReachTime());
    const int64_t runMs = SFix::ToLong(slowness * (clip.FrameCount() * 10));
    const int64_t ballMs = std::max(SFix::ToLong(runMs + slowness * 80), reachMs);
    const bool endsMoving = clip.EndSpeedKey() != 0;
    // Gives up if the ball comes within reach much later than the clip ends. With slowness 1 and
    // 50 frames the run takes 500 ms and the ball is due at 580; a reach time of 700 is 120 late
    // and accepted, 720 is not if the clip ends moving.
    if (ballMs - runMs - 80 > (endsMoving ? 130 : 2000)) return {};

    const IntVector3 ball = Perception().PredictedBall(static_cast<int32_t>(ballMs), &player);
    const int64_t endSpeed = plan.pathEndVelocity.Length();
    const SVector3 offset =
        BallTouchSolver::DribbleBallOffset(FixMath::Unscaled(endSpeed), clip.EndYawOffset(), FixMath::Unscaled(ball.z));
    const IntVector3 target =
        state.predictedEndPosition + IntVector3::FromSVector3(offset).RotatedXY(state.predictedEndYaw);
    IntVector3 correction = ball.Flat() - target;
    if (!player.HasBallInReach()) { // being on the ball's path is enough
        const IntVector3 now = Perception().PredictedBall(0, &player).Flat();
        if (IntVector3::Distance(now, ball.Flat()) < 5000) return {};
        // Aims at the point of the ball's path nearest to the target, instead of the ball's place
        // at that time. A path shorter than 0.5 m gives no reliable line, hence the return above.
        correction = now + (ball.Flat() - now) * FixSegment(now, ball.Flat()).ProjectParameter(target) - target;
    }
    // Spreads the shift over the run: 1 m in 500 ms adds 2 m/s. A shift that would speed him up
    // beyond 10 m/s is dropped altogether.
    const int64_t speed = (plan.pathEndVelocity + correction * 1000 / runMs).Length();
    if (speed > endSpeed && speed > 100000) return {};

    // Keeps the slide of the feet unobtrusive. Ending at 8 m/s allows 0.8 m per second, so a clip
    // of 50 frames may shift by 0.4 m.
    const int64_t maxPerSecond = endsMoving ? std::min<int64_t>(16000, endSpeed / 10) : 16000;
    correction.ClampLength(maxPerSecond * clip.EffectiveFrameCount() / 100);
    // Takes 6 cm off the shift, so that tiny corrections vanish and larger ones begin without a
    // jump: 0.4 m becomes 0.34 m.
    return correction.NormalizedOr(IntVector3::Zero) * std::max<int64_t>(correction.Length() - 600, 0) / 10000;
}

} // namespace drevan
