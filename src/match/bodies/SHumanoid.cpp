/*
 * Runs a footballer's body tick by tick: it works out his movement from the clip that plays, moves
 * that clip on, decides whether to look for a better one and applies touches of the ball. Data
 * flows through the shared state. The last measured motion steers the choice of a clip, the chosen
 * plan says when the ball is met, and the corrections worked out late in a tick enter the root
 * position that the next tick measures, so the order of steps in Process matters. Commands are
 * tried in order of preference until one can start; a player left without one stands still if his
 * clip had to be replaced.
 */
#include "match/bodies/SHumanoid.h"

#include "animation/EffectAttachPoint.h"
#include "animation/HumanoidRig.h"
#include "match/bodies/ContactTouch.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

using enum PlayerAction;

namespace {

constexpr int32_t kReselectLockTicks = 12;

/// Returns the scale of the rig; width and depth grow with the player's build.
SVector3 BodyScale(const PlayerData& data)
{
    // The build is added to width and depth but not to height: a player of usual height with a
    // BodyType of 5 gets the scale 1.05, 1.05, 1.
    const SFix build = SFix::FromRatio(data.BodyType, 100);
    const SFix height = data.ShownHeight() / PlayerData::kUsualHeight;
    return {height + build, height + build, height};
}

} // namespace

SHumanoid::SHumanoid(Match& match, MatchPlayer& player) : SHumanoidBase(match, player), player(player)
{
    modelScale = BodyScale(player.GetPlayerData());
}

void SHumanoid::Process()
{
    DecayPush();
    Perceive();
    // Measures the clip time and offsets that the last tick left behind, so it has to run before
    // AdvancePlan moves the time on.
    StepMotion();
    AdvancePlan();
    // A request that is already waiting, such as a trip, goes first; the clip's end and the
    // periodic check count only when nothing is pending.
    if (state.pendingInterruption == InterruptionType::None) {
        const HumanoidAnimation& clip = CurrentAnimation();
        // Players stand at ease only until the match begins.
        const bool mustGetReady = clip.properties.idleLevel == 2 && match.ShownClock() != 0;
        // Switch demands a replacement, so SelectCommand falls back to standing if no command can
        // start. After Interruption the old clip simply plays on in that case.
        if (state.plan.frame >= clip.FrameCount() || mustGetReady)
            state.pendingInterruption = InterruptionType::Switch;
        else if (PeriodicReselectDue())
            state.pendingInterruption = InterruptionType::Interruption;
    }
    if (state.pendingInterruption != InterruptionType::None) SelectCommand();
    // Counted down after the selection, so a lock of 12 set in this tick has 11 left at its end.
    state.interruptLockTicks = std::max(state.interruptLockTicks - 1, 0);
    // Cleared even if no command could start: a request lasts for one selection and is not carried
    // over.
    state.pendingInterruption = InterruptionType::None;

    ControlledCollision();
    if (IsContactNow()) ResolveContactTouch();
    if (HoldsBall()) HoldBallInHands();
    ApplyRootCorrections();
    // The owner is asked for again because HoldBallInHands may just have let go of the ball.
    if (HoldsBall() && player.IsGoalkeeper() && match.IsOpenPlay()) KeepHeldBallInBox();
}

SFix SHumanoid::PlaySpeed() const { return player.AgilityFactor(); }

bool SHumanoid::IsBeforeBallContact() const { return HasBallContact() && match.SimTime() < state.plan.speedChangeTime; }
// Compares for equality, so the contact is resolved in a single tick. The speedChangeTime must
// therefore be a time that the match clock really takes.
bool SHumanoid::IsContactNow() const { return HasBallContact() && match.SimTime() == state.plan.speedChangeTime; }
bool SHumanoid::HoldsBall() const { return match.ForcedBallOwner() == &player; }

bool SHumanoid::IsSlowMovement() const
{
    const HumanoidAnimation& clip = CurrentAnimation();
    return CurrentAction() == Movement && clip.StartSpeedKey() < GameDefines::kIdleDribbleSwitchL &&
           clip.EndSpeedKey() < GameDefines::kIdleDribbleSwitchL;
}

/// Updates the reaction delay: only what the opponents do with the ball comes as a surprise, and never to goalkeepers.
void SHumanoid::Perceive()
{
    // A negative delay is the mark that FaceTowards leaves: the first tick after such a placement
    // has no delay, and the next one decides normally.
    const bool foresees =
        state.perceptionDelay < 0 || match.LastTouchTeamIndex() == player.TeamIndex() || player.IsGoalkeeper();
    state.perceptionDelay = foresees ? 0 : player.Controller().ReactionDelayMs();
}

PerceptionFrame SHumanoid::Perception() const { return match.PerceptionFrameAt(state.perceptionDelay); }

void SHumanoid::AdvancePlan()
{
    AnimationPlan& plan = state.plan;
    const SFix speed = PlaySpeed(), before = plan.timeMs;
    if (plan.timeScaled) { // plays faster until the contact, to be in time for the ball
        // The time gained follows a smooth curve that reaches a quarter of the duration at the
        // contact. With a duration of 400 ms and a speed of 1, the clip has advanced 250 ms after
        // 200 ms and 500 ms after 400 ms. The rate is normal at both ends and highest in the
        // middle, so there is no jerk.
        const SFix elapsed = static_cast<int64_t>(match.SimTime() - plan.startTime);
        const SFix duration = static_cast<int64_t>(plan.speedChangeTime - plan.startTime);
        const SFix progress = elapsed / duration;
        plan.timeMs =
            plan.startFrame * kFrameMs + (elapsed + progress * progress * (3 - progress * 2) * duration / 4) * speed;
        // Once the clip has reached the contact frame, or the contact is due, it goes on at the
        // player's normal speed.
        plan.timeScaled = plan.timeMs < plan.contactFrame * kFrameMs && !IsContactNow();
    } else {
        plan.timeMs += speed * kFrameMs;
    }
    // The advance actually made, which StepMotion needs to take the speed-up out of the measured
    // velocity.
    plan.playbackSpeed = (plan.timeMs - before) / kFrameMs;
    // Forced at the contact, since rounding the time could land on a neighbouring frame, and the
    // corrections compare this frame with the contact frame.
    plan.frame = IsContactNow() ? plan.contactFrame : SFix::ToInt((plan.timeMs + kFrameMs / 2) / kFrameMs);
}

/// Returns whether to look for something better to do than the current clip. This happens more often the nearer the
/// ball is, and in different ticks for the two teams.
bool SHumanoid::PeriodicReselectDue() const
{
    // Both positions are taken 100 ms ahead, so a ball that is coming closer raises the rate
    // early. Distances are in 0.1 mm: 200000 is 20 m.
    const IntVector3 nextPosition = PositionIn(100);
    const int64_t ballDistance = IntVector3::Distance(nextPosition, match.ball.PredictL(100).Flat());
    const MatchTeam& team = player.GetTeam();
    const bool keepsWatch = player.IsGoalkeeper() && (ballDistance < 200000 || player.Controller().IsRushingOut());
    // A goalkeeper on watch and a player under user control skip the intervals and may reselect in
    // every tick.
    if (!keepsWatch && !team.IsUserControlled(player.GetPlayerIndex())) {
        // With these values team 0 checks at 0, 80 and 160 ms and team 1 at 40, 120 and 200 ms.
        int32_t intervalMs = 80, teamOffsetMs = 40;
        if (match.BallOwner() == &player) {
            intervalMs = ballDistance < 30000 ? 20 : 30;
            teamOffsetMs = 10;
        } else if (&team.ActivePlayer() == &player) {
            intervalMs = 40;
            teamOffsetMs = 20;
        } else if (ballDistance < 50000 || IsSlowMovement()) {
            intervalMs = 50;
            teamOffsetMs = 20;
        } else if (ballDistance > 99999) {
            // Beyond about 10 m a running player finishes his clip first. Slow ones were caught by
            // the case before and check every 50 ms at any distance.
            return false;
        }
        if ((match.SimTime() + teamOffsetMs * team.TeamIndex()) % intervalMs != 0) return false;
    }
    const AnimationProperties& clip = CurrentAnimation().properties;
    // Clips that start or end in a special state are played to their end, as are those of actions
    // other than the three named below.
    if (!clip.incomingSpecialState.empty() || !clip.outgoingSpecialState.empty()) return false;
    if (CurrentAction() == Trap || CurrentAction() == BallControl) return true;
    if (CurrentAction() != Movement) return false;
    if (player.HasBallInReach() || player.IsHighBallAtReach() || IsSlowMovement()) return true;
    // Uses the ball as the player perceives it, which may be late, and expects it 500 ms on.
    // Runners further than 16 m from that point keep their clip.
    const IntVector3 ball = Perception().PredictedBall(500, &player).Flat();
    return IntVector3::Distance(ball, state.motion.position) < 160000;
}

void SHumanoid::SelectCommand()
{
    ActionCandidateList actions;
    CollectActions(actions);
    bool kickSeen = false;
    for (ActionCandidate& command : actions) {
        // Updated before the attempt, so the flag covers this command as well as the ones before
        // it, and stays set for those that follow.
        kickSeen |= IsKick(command.action);
        if (!TryCommand(command, kickSeen)) continue;
        OnCommandStarted(command);
        return;
    }
    // Without a Switch the current clip is still good, so it is left to play on.
    if (state.pendingInterruption != InterruptionType::Switch) return;
    if (HoldsBall())
        StartBallHoldIdle();
    else
        PlaceAt(state.motion.position, match.ball.CurrentPos().Flat());
}

bool SHumanoid::TryCommand(ActionCandidate& command, bool kickSeen)
{
    // `motion.yaw` is the direction of movement, `bodyYaw` the one in which the body faces.
    const MotionState& motion = state.motion;
    const SFix bodyYaw = motion.yaw + motion.snappedRelativeAngle;
    // A save out of a dribble starts from where the body faces, not from where it moves.
    const bool isSave = command.action == Deflect && motion.gait == Gait::Dribble;
    if (SelectAnim(command, isSave ? bodyYaw : motion.yaw, kickSeen)) return true;
    // A kick at a high ball gets a second try from the body's heading. For an idle body both
    // headings are equal, so the try would only repeat the first.
    return IsKick(command.action) && player.IsHighBallAtReach() && motion.gait != Gait::Idle &&
           SelectAnim(command, bodyYaw, kickSeen);
}

void SHumanoid::OnCommandStarted(const ActionCandidate& command)
{
    const PlayerIndex index = player.GetPlayerIndex();
    match.events.Dispatch({.trigger = SkillTrigger::OtherBehavior, .player = index, .action = command.action});
    match.events.Dispatch({.trigger = SkillTrigger::OwnBehavior, .player = index, .action = command.action});
    if (command.action == ShortPass) player.GetTeam().SetShortPassTarget(match.PlayerByIndex(command.target.receiver));
    if (command.action == Deflect && command.touchQuality == TouchQuality::Miss) {
        // The effects of a missed save belong to the other team: index 1 for a goalkeeper of team
        // 0, and 0 for one of team 1.
        const int32_t side = 1 - player.TeamIndex();
        match.outbox.Send(EffectShown{.name = "Fx_body_shield_through", .player = index, .ms = 3000, .owner = side});
        match.outbox.Send(EffectShown{.name = "Fx_body_skill21_2scr",
                                      .player = index,
                                      .attachPoint = static_cast<int32_t>(EffectAttachPoint::screen),
                                      .ms = 2000,
                                      .owner = side});
    }
    if (command.action == Shot) match.outbox.Send(CameraZoom{.ms = 1000});
    if (!CurrentAnimation().properties.Has(ClipWord::header)) player.SetReceiveFactorBase(-1);
    PayForAction(command.action);
    // If the reselection led to the same action again, further ones are held back for a while. The
    // pending interruption can still be read here because Process clears it later.
    if (state.pendingInterruption == InterruptionType::Interruption && state.previousAction == state.plan.action)
        state.interruptLockTicks = kReselectLockTicks;
}

/// Takes the stamina that playing the ball costs. Goalkeepers pay for saves only.
void SHumanoid::PayForAction(PlayerAction action)
{
    if (player.IsGoalkeeper() && action != Deflect) return;
    // A high pass or cross costs twice as much as a short pass. Actions not listed have a factor
    // of 0, which leaves only the flat SpecialRageChange.
    int32_t kind = 0, times = 1; // index into GameDefines::FatigueFV and FatigueFP
    switch (action) {
    case ShortPass:
    case ThroughPass: kind = 1; break;
    case HighPass:
    case CrossPass: kind = 1, times = 2; break;
    case Shot: kind = 2; break;
    case Deflect: kind = 3; break;
    case Sliding: kind = 4; break;
    default: times = 0;
    }
    const PlayerData& data = player.GetPlayerData();
    // A fixed part plus a part that grows with the player's maximum stamina.
    const SFix share = GameDefines::FatigueFV[kind] + GameDefines::FatigueFP[kind] * player.MaxStamina();
    const SFix cost = share / GameDefines::FatigueTimeBias * player.StaminaDrainFactor() * times;
    player.ChangeStamina(-(cost * data.GetStat(PlayerStat::SpecialRageExpend, false) +
                           data.GetStat(PlayerStat::SpecialRageChange, false)));
}

/// Makes the player touch the ball without a clip for it: before it gets away from him, when he falls over it, or when
/// it has hit him.
void SHumanoid::ControlledCollision()
{
    const IntVector3 ballNow = match.ball.PredictL(0).Flat(), futureBall = match.ball.PredictL(200).Flat();
    const int64_t distance = IntVector3::Distance(ballNow, state.motion.position);
    const int64_t futureDistance = IntVector3::Distance(futureBall, PositionIn(200));
    const SFix ownRecency = player.TouchRecency(1500, false);
    const SFix opponentRecency = player.GetTeam().Opponent().LastTouchRecency(240, false);
    // The ball is within 0.6 m now but will be more than 0.65 m away in 200 ms, such as 5000 now
    // and 7000 then. Recent touches by either side rule this out.
    const bool isEscaping = ownRecency <= 0.01_fix && opponentRecency <= 0.01_fix && CurrentAction() == Movement &&
                            distance < 6000 && futureDistance > 6500 && futureDistance > distance;
    const bool isFallenOver =
        ownRecency <= 0.7_fix && player.HasBallInReach() && CurrentAction() == Trip && distance < 4000;
    if (match.BallOwner() == &player && match.ball.CurrentPos().z < 16000 && (isEscaping || isFallenOver))
        player.SetBallContactFlag(true);

    // The flag may also have been set before this step. It is cleared whether or not the touch is
    // allowed, so a hit does not linger into later ticks.
    const bool hasContact = player.BallContactFlag();
    player.SetBallContactFlag(false);
    // If the clip has a contact of its own, that one takes precedence unless the hands may be
    // used.
    if (hasContact && (!HasBallContact() || player.HandContactAllowed())) ContactTouch(*this, state.plan).Control();
}

void SHumanoid::ResolveContactTouch()
{
    if (CurrentAnimation().properties.steps == 1) {
        state.lastTouchTime = match.SimTime();
        state.lastTouchFoot = CurrentAnimation().Foot();
    }
    ContactTouch(*this, state.plan).Resolve();
}

void SHumanoid::HoldBallInHands()
{
    const AnimationProperties& clip = CurrentAnimation().properties;
    // Before the contact the clip's incoming hold counts, from then on the outgoing one. If that
    // one is empty, the ball is released.
    const bool isAfterContact = match.SimTime() >= state.plan.speedChangeTime;
    if ((isAfterContact ? clip.outgoingRetainState : clip.incomingRetainState).empty()) {
        match.SetForcedBallOwner(nullptr);
        return;
    }
    if (!match.ball.CanTouchBall(player, true)) return;
    // The outgoing name is preferred, but it may not be a bone of the rig; then the incoming one
    // gives the place.
    const bool hasBone = match.content.rig.FindNode(clip.outgoingRetainState) >= 0;
    const std::string& bone = hasBone ? clip.outgoingRetainState : clip.incomingRetainState;
    match.ball.Hold(HeldBallPosition(bone), CurrentAction(), player);
    player.GetTeam().RegisterBallTouch(player, &state.plan, TouchIntent::IntentionalNonkicked);
}

IntVector3 SHumanoid::HeldBallPosition(std::string_view bone) const
{
    const SVector3 hand{0, 0, SFix::FromRatio(-30, 85)}; // relative to the bone, in metres
    return IntVector3::FromSVector3(hand * GetBonePosition(bone));
}

void SHumanoid::StartBallHoldIdle()
{
    // The target is the centre of the pitch, so the player turns towards it. The owner is set
    // afterwards, once the new clip is in place.
    StandAt(state.motion.position, IntVector3::Zero, SelectIdleAnim("right_elbow"), 0);
    match.SetForcedBallOwner(&player);
}

/// A clip hardly ever leads exactly to the ball, or ends exactly in the wanted direction. The corrections are spread
/// over its frames.
void SHumanoid::ApplyRootCorrections()
{
    AnimationPlan& plan = state.plan;
    MotionState& motion = state.motion;
    const int32_t frames = CurrentAnimation().FrameCount(), last = CurrentAnimation().EffectiveFrameCount();
    const SFix played = plan.timeMs - plan.startFrame * kFrameMs;

    motion.contactCorrectionVelocity = motion.driftCorrectionVelocity = {};
    if (plan.HasBallContact() && plan.frame <= plan.contactFrame) {
        const int32_t approachMs = (plan.contactFrame - plan.startFrame + 1) * kFrameMs;
        // Grows evenly with the clip time. From frame 0 to a contact at frame 19 the approach
        // takes 200 ms, so half of the offset is reached after 100 ms.
        const IntVector3 offset = plan.contactOffsetEnd * (played / approachMs);
        // The change of one tick, times 100 ticks a second. StepMotion subtracts it again, so that
        // sliding towards the ball does not count as running.
        motion.contactCorrectionVelocity = (offset - plan.contactOffset) * 100;
        plan.contactOffset = offset;
    }
    if (!plan.HasBallContact() && plan.frame <= last) {
        const SFix progress = plan.timeMs / (frames * kFrameMs);
        // The weight runs from 0.9 at the ends of the clip to 1.1 in its middle and averages 1, so
        // the steps add up to the whole drift.
        const SFix weight = (SFix::Cos((progress - 0.5_fix) * SFix::kPiTimes2) + 1) * 0.1_fix + 0.9_fix;
        const IntVector3 step = plan.driftOffsetEnd * (weight * plan.playbackSpeed) / frames;
        motion.driftCorrectionVelocity = step * 100;
        plan.driftOffset += step;
    }

    // The share of the first 16 frames that has been played, or of a shorter span: 80 ms into a
    // long clip gives 0.5. It stays at 1 afterwards.
    const auto shareOf = [&](int32_t ofFrames) {
        return SFix::Min(1, plan.timeMs / (std::min(16, ofFrames) * kFrameMs));
    };
    SFix startGone = shareOf(frames), endDone = startGone;
    // With a contact, the start correction fades out before it and the end correction begins after
    // it, so the body meets the ball at nearly the clip's own heading. For a contact at frame 10
    // and a last frame of 30, half of the end correction is in at frame 20.
    if (plan.HasBallContact()) {
        startGone = shareOf(plan.contactFrame + 1);
        endDone = plan.frame <= plan.contactFrame
                      ? SFix::kZero
                      : (plan.timeMs - plan.contactFrame * kFrameMs) / ((last - plan.contactFrame) * kFrameMs);
    }
    plan.yawCorrectionNow = plan.yawCorrection.start * (1 - startGone) + plan.yawCorrection.end * endDone;
}

/// Keeps a goalkeeper who holds the ball inside his penalty area and out of his goal.
void SHumanoid::KeepHeldBallInBox()
{
    constexpr int64_t kMax = 5000;
    const IntVector3 ball = match.ball.CurrentPos();
    const int64_t end = player.GetTeam().AttackSide();
    const int64_t x = ball.x * end; // negative towards his own goal
    const int64_t front = GameDefines::boxWidthL - GameDefines::pitchHalfWL, back = kMax - GameDefines::pitchHalfWL;
    // Limits the excess to 0.5 m, so a body far outside is drawn back over several ticks instead
    // of jumping.
    const auto pull = [](int64_t excess) { return FixMath::Clamp(excess, -kMax, kMax); };
    const int64_t y = FixMath::Clamp(ball.y, -GameDefines::boxHalfHL, GameDefines::boxHalfHL);
    // A ball 1 m over the side line of the box gives 5000 * 3 / 10, a shift of 0.15 m in this
    // tick.
    if (y != ball.y) Translate({0, pull(y - ball.y) * 3 / 10, 0});
    // Multiplying by the side once more turns the mirrored distance back into pitch coordinates.
    if (x > front) Translate({pull(front - x) * end * 3 / 10, 0, 0});
    if (x < back) Translate({pull(back - x) * end * 4 / 10, 0, 0});
}

AnimationPlayState SHumanoid::PlayState() const
{
    AnimationPlayState shown = SHumanoidBase::PlayState();
    const AnimationPlan& plan = state.plan;
    // The height rises evenly to the contact and falls evenly to the end of the path. With contact
    // at 20, end at 50 and a height of 3100, frame 10 gives 1550, frame 21 gives 2900 and frame 50
    // gives 0. Just the shown position is raised; the motion state stays as it is.
    if (plan.contactFrame > 0) { // jumps for a header
        const int32_t end = static_cast<int32_t>(plan.positions.size()) + plan.startFrame;
        shown.rootPosition.z = plan.timeMs <= plan.contactFrame * kFrameMs
                                   ? plan.headerHeight * plan.frame / plan.contactFrame
                                   : plan.headerHeight * (end - plan.frame) / (end - plan.contactFrame + 1);
    }
    return shown;
}

} // namespace drevan
