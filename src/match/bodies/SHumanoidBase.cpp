/*
 * Moves a body along its animation clip and keeps the state that goes with it. The root position
 * is the clip's path placed at a base position plus the corrections, and the difference between
 * two ticks gives the velocity, from which gait, facing and heading follow. When a clip ends or is
 * interrupted, candidates are collected from the owner or from a trip request, and the first that
 * finds a clip is started. Placements replace nearly the whole state, while shoves shift it and
 * leave an impulse for the next step. Bones and collider boxes are posed from the same state on
 * request.
 */
#include "match/bodies/SHumanoidBase.h"

#include "animation/HumanoidRig.h"
#include "match/bodies/RootPath.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

/// Returns the angle by which the direction points to the left of straight ahead.
SFix AngleOf(IntVector3 direction) { return IntVector3::SignedAngleXY(direction, kClipForward); }

/// Limits how far a body may face away from its direction of movement: the faster the gait, the less.
IntVector3 LimitedByGait(IntVector3 bodyDirection, Gait gait)
{
    // Angles at or over the limit are set just inside it: a sprinter's limit is 22.5 degrees, so a
    // body turned 40 degrees to the left is treated as turned 21.6. For a walk, 90 degrees become
    // 89.1. Other gaits are not limited.
    constexpr SFix kSprintLimit = SFix::kPi / 8, kWalkLimit = SFix::kPiOver2;
    constexpr SFix kSprintTurn = 0.12_fix * SFix::kPi, kWalkTurn = 0.495_fix * SFix::kPi;
    const SFix turn = AngleOf(bodyDirection);
    const auto turned = [turn](SFix angle) {
        return kClipForward.RotatedXYL(FixMath::Scaled(angle * FixMath::SignNonZero(turn)));
    };
    if (gait == Gait::Sprint && SFix::Abs(turn) >= kSprintLimit) return turned(kSprintTurn);
    if (gait == Gait::Walk && SFix::Abs(turn) >= kWalkLimit) return turned(kWalkTurn);
    return bodyDirection;
}

void AddTripCandidate(ActionCandidateList& actions, const BodyState& body, int32_t level)
{
    ActionCandidate trip;
    trip.action = PlayerAction::Trip;
    trip.hasTripLevel = true;
    trip.tripLevel = level;
    trip.hasBumpDirection = true;
    trip.bumpDirection = body.tripDirection.ToSVector3();
    trip.desiredSpeed = body.motion.speed;
    actions.push_back(trip);
}

} // namespace

SHumanoidBase::SHumanoidBase(Match& match, MatchPlayerBase& owner)
    : match(match), owner(owner), database(match.content.animations), ranking(database), pose(match.content.rig)
{
    // ColliderBoxes refills this list with one box per collider, so the space reserved here
    // suffices for it.
    colliderBoxes.reserve(match.content.rig.GetColliders().size());
}

void SHumanoidBase::Process()
{
    DecayPush();
    StepMotion();
    AnimationPlan& plan = state.plan;
    // One clip frame per tick; the play speed has no part in this.
    plan.timeMs = ++plan.frame * kFrameMs;
    if (plan.frame >= CurrentAnimation().EffectiveFrameCount() && state.pendingInterruption == InterruptionType::None)
        state.pendingInterruption = InterruptionType::Switch;

    // Clips of standing people are long, so look for something better to do while they play.
    constexpr int32_t kRecheckFrames = 20;
    if (state.motion.gait == Gait::Idle && plan.action == PlayerAction::Movement && plan.frame % kRecheckFrames == 0 &&
        state.pendingInterruption == InterruptionType::None)
    {
        ActionCandidateList actions;
        CollectActions(actions);
        // Only the first candidate is looked at, and the list is then dropped. If it asks for
        // another action or for movement, the candidates are collected anew below.
        if (!actions.empty() && (actions[0].action != plan.action || actions[0].desiredSpeed > 0))
            state.pendingInterruption = InterruptionType::Switch;
    }

    if (state.pendingInterruption != InterruptionType::None) {
        ActionCandidateList actions;
        CollectActions(actions);
        // If no command finds a clip, the old one goes on past its end, where RootPosition extends
        // the path, and the next tick tries again.
        for (const ActionCandidate& command : actions) {
            if (SelectAnim(command)) break;
        }
    }
    state.pendingInterruption = InterruptionType::None;

    // The added ones keep the share between 0 and 1 within the clip: with 19 frames it is 0.05 at
    // frame 0 and 0.95 at frame 18. The start correction fades out as the end correction comes in.
    const SFix progress = SFix(plan.frame + 1) / (CurrentAnimation().EffectiveFrameCount() + 1);
    plan.yawCorrectionNow = plan.yawCorrection.start * (1 - progress) + plan.yawCorrection.end * progress;
}

void SHumanoidBase::DecayPush()
{
    // Keeps 95 percent in each tick, so a push is down to half after about 14 ticks. Small rests
    // are cut to zero.
    state.pushVector = state.pushVector * 9500 / 10000;
    if (PushStrength() < 50) state.pushVector = {};
}

void SHumanoidBase::StepMotion()
{
    const AnimationPlan& plan = state.plan;
    MotionState& motion = state.motion;
    const IntVector3 root = RootPosition();
    // The clip's end foot counts only after its first 120 ms; until then the side from the clip
    // before is kept.
    if (plan.timeMs > 120) motion.footSide = CurrentAnimation().EndFootSide();

    // The path covered in one tick, times 100 ticks a second. Corrections are taken out because
    // they are not movement of the player's own, but half of a shove remains: with 100 units
    // covered, 20 of them by Translate, the result is 10000 - 1000 = 9000.
    const IntVector3 clipVelocity = (root - state.lastRootPosition) * 100 - motion.contactCorrectionVelocity -
                                    motion.driftCorrectionVelocity - motion.impulseVelocity * 0.5_fix;
    // Takes out the speed-up before a ball contact: at a playback speed of 1.25 and a play speed
    // of 1, a measured 12500 becomes 10000.
    motion.velocity = clipVelocity / (plan.playbackSpeed / PlaySpeed());
    // Used up here, so each shove affects one measurement.
    motion.impulseVelocity = {};
    motion.speed = FixMath::Unscaled(motion.velocity.Length());
    motion.gait = AnimationDatabase::GaitOfSpeed(motion.speed);

    const IntVector3 bodyDirection = BodyDirection();
    // For a body lying on its front the line from its position to the neck gives the facing.
    // BonePosition places the skeleton at the same motion.position, so the place itself cancels
    // out.
    if (CurrentAnimation().properties.outgoingSpecialState.find("lay_front") != std::string::npos)
        motion.facing = (BonePosition("neck") - motion.position).Flat().NormalizedOr(bodyDirection);
    else
        motion.facing = motion.gait == Gait::Idle ? bodyDirection : motion.velocity.Normalized();
    // Set after the velocity was measured, since that needs the old root position.
    motion.position = state.lastRootPosition = root;
    motion.yaw = AnimationDatabase::DirectionToYaw(motion.facing.Heading());

    motion.relativeBodyDirection = motion.snappedRelativeDirection = kClipForward;
    if (motion.gait != Gait::Idle) {
        // Turning back by the heading gives the body's direction as seen from the direction of
        // movement. Idle bodies keep straight ahead, and so an angle of 0.
        motion.relativeBodyDirection = LimitedByGait(bodyDirection.RotatedXY(-motion.yaw), motion.gait);
        motion.snappedRelativeDirection = SnapToReferenceDirection(motion.relativeBodyDirection);
    }
    motion.relativeBodyAngle = AngleOf(motion.relativeBodyDirection);
    motion.snappedRelativeAngle = AngleOf(motion.snappedRelativeDirection);
    motion.snappedDirection = motion.snappedRelativeDirection.RotatedXYL(FixMath::Scaled(motion.yaw));
}

/// Returns the root's position in the current clip. Past the end of the path, its last step is continued.
IntVector3 SHumanoidBase::RootPosition() const
{
    const AnimationPlan& plan = state.plan;
    const RootPath& path = plan.positions;
    IntVector3 position = state.basePosition + plan.contactOffset + plan.driftOffset;
    if (path.empty()) return position;
    // The path begins at the plan's start frame, not at frame 0 of the clip.
    const SFix ms = plan.timeMs - plan.startFrame * kFrameMs;
    const int32_t last = static_cast<int32_t>(path.size()) - 1;
    const int32_t i = std::min(SFix::ToInt(ms / kFrameMs), last);
    // The step to the next point fills in between frames: 24 ms into the path gives point 2 plus
    // 0.4 of the step to point 3. A path of a single point has no step and stays where it is.
    const IntVector3 step = i < last   ? path[i + 1] - path[i]
                            : last > 0 ? path[last] - path[last - 1]
                                       : IntVector3::Zero;
    return position + path[i] + step * (ms - i * kFrameMs) / kFrameMs;
}

IntVector3 SHumanoidBase::BodyDirection() const
{
    const HumanoidAnimation& clip = CurrentAnimation();
    SFix yaw = clip.EndMoveAngle();
    // Other clips take the heading from their second track at the current time, so the body can
    // turn while the path goes elsewhere.
    if (!clip.FacesAlongPath()) yaw = clip.SampleTrackAtTime(clip.Tracks()[1], state.plan.timeMs).rotation.ToEuler().z;
    return kClipForward.RotatedXYL(FixMath::Scaled(yaw + state.baseYaw + state.plan.yawCorrectionNow));
}

void SHumanoidBase::CollectActions(ActionCandidateList& actions)
{
    const int32_t level = state.pendingTripLevel;
    // Without a trip request the owner decides. The directions are made horizontal here, so the
    // choice of clips need not deal with height.
    if (state.pendingInterruption != InterruptionType::Trip || level == 0) {
        owner.Think(actions);
        for (ActionCandidate& command : actions)
            command.desiredDirection = command.desiredDirection.Flat();
        return;
    }
    // Cleared at once, so a request yields trip candidates in one collection only.
    state.pendingTripLevel = 0;
    // The wanted level comes first, then the neighbouring one, then the mildest: level 3 gives 3,
    // 2, 1 and level 2 gives 2, 3, 1.
    if (level != 1) {
        AddTripCandidate(actions, state, level);
        AddTripCandidate(actions, state, level == 3 ? 2 : 3);
    }
    AddTripCandidate(actions, state, 1);

    // The last resort if no trip clip fits: go on in the present direction at the present speed.
    ActionCandidate keepMoving;
    keepMoving.hasDirection = keepMoving.hasTargetPosition = true;
    keepMoving.desiredDirection = state.motion.facing;
    keepMoving.desiredSpeed = state.motion.speed;
    keepMoving.targetPosition = state.motion.position + state.motion.facing * 10;
    actions.push_back(keepMoving);
}

void SHumanoidBase::PlaceAt(IntVector3 position, IntVector3 target)
{
    const int32_t clip = SelectIdleAnim();
    // A random start frame keeps the players from breathing in step.
    const int32_t frame = FixMath::RandomInt(0, database.GetAnimation(clip).EffectiveFrameCount() - 1);
    StandAt(position, target, clip, frame);
}

void SHumanoidBase::StandAt(IntVector3 position, IntVector3 target, int32_t clip, int32_t frame)
{
    // If the target lies exactly above or at the position, there is no direction to take, and the
    // clip's forward direction is used.
    const SFix yaw = AnimationDatabase::DirectionToYaw((target - position).Flat().NormalizedOr(kClipForward).Heading());
    const IntVector3 facing = kClipForward.RotatedXY(yaw);
    // Replaces the whole state, so pushes, corrections and pending requests are gone. Only the
    // reaction delay and the last touch are carried over; they are read before the assignment
    // takes place. The last root position is set too, so the next step does not take the placement
    // for a huge velocity.
    state = {.plan = {.animationIndex = clip,
                      .frame = frame,
                      .timeMs = frame * kFrameMs,
                      .playbackSpeed = PlaySpeed(),
                      .startTime = match.SimTime()},
             .basePosition = position,
             .baseYaw = yaw,
             .predictedEndPosition = position,
             .predictedEndYaw = yaw,
             .motion = {.position = position, .yaw = yaw, .facing = facing, .snappedDirection = facing},
             .lastRootPosition = position,
             .perceptionDelay = state.perceptionDelay,
             .lastTouchTime = state.lastTouchTime,
             .lastTouchFoot = state.lastTouchFoot};
    for (const IntVector3 point : database.GetAnimation(clip).RootPath())
        state.plan.positions.push_back(point);
}

void SHumanoidBase::FaceTowards(IntVector3 target)
{
    PlaceAt(state.motion.position, target);
    // Has to come after PlaceAt, which carries the old values over. The negative delay makes a
    // footballer's next perception immediate.
    state.perceptionDelay = -1;
    state.lastTouchTime = 0;
}

void SHumanoidBase::Translate(IntVector3 offset)
{
    // The last root position is left alone on purpose: the next StepMotion then sees the shift in
    // its measurement and subtracts half of the impulse noted below.
    state.predictedEndPosition += offset;
    state.basePosition += offset;
    state.motion.position += offset;
    state.plan.shiftSinceStart += offset;
    state.motion.impulseVelocity += offset * 100;
    state.pushVector += offset;
    // Limits the accumulated push, so many shoves in a row do not add up without end.
    if (PushStrength() > 1000) state.pushVector = state.pushVector.Normalized() * 0.1_fix;
}

void SHumanoidBase::RequestTrip(IntVector3 direction, int32_t level)
{
    const AnimationProperties& clip = CurrentAnimation().properties;
    // Refused while the body holds the ball, slides, plays a clip with a special state or has
    // another request waiting. During a trip only a level of 2 or more gets through, and only if
    // the current clip is of type 1.
    if (match.ForcedBallOwner() == &owner || !clip.incomingSpecialState.empty() || !clip.outgoingSpecialState.empty() ||
        state.pendingInterruption != InterruptionType::None || CurrentAction() == PlayerAction::Sliding ||
        (CurrentAction() == PlayerAction::Trip && (level < 2 || clip.tripType != 1)))
        return;
    state.pendingInterruption = InterruptionType::Trip;
    state.pendingTripLevel = level;
    state.tripDirection = direction;
}

bool SHumanoidBase::IsBallHigh() const
{
    const Ball& ball = match.ball;
    // Looks 10 ms and 80 ms ahead for a height over 0.3 m. A fast rise or fall counts too, even if
    // the ball is low at both times.
    return ball.PredictL(10).z > 3000 || ball.PredictL(80).z > 3000 || std::abs(ball.GetMovementL().z) > 10000;
}

AnimationPlayState SHumanoidBase::PlayState() const
{
    const AnimationPlan& plan = state.plan;
    return {.animation = &CurrentAnimation(),
            .startFrame = plan.startFrame,
            .startTime = plan.startTime,
            .timeMs = plan.timeMs,
            .playbackSpeed = plan.playbackSpeed,
            .rootPosition = RootPosition(),
            .yaw = state.baseYaw + plan.yawCorrectionNow};
}

PlacedFrame SHumanoidBase::CurrentFrame() const
{
    // Uses the position from the last StepMotion, while PlayState works out the root afresh for
    // the current clip time. The two can differ by the movement of one tick.
    return {.animation = &CurrentAnimation(),
            .frame = state.plan.frame,
            .yaw = state.baseYaw + state.plan.yawCorrectionNow,
            .position = state.motion.position,
            .scale = IntVector3::FromSVector3(modelScale)};
}

const SMatrix4x4& SHumanoidBase::GetBonePosition(std::string_view bone) const
{
    return pose.BoneMatrix(bone, CurrentFrame());
}

IntVector3 SHumanoidBase::BonePosition(std::string_view bone) const
{
    // Transforming the origin leaves just the matrix's translation, which is where the bone sits.
    return IntVector3::FromSVector3(SVector3::zero * GetBonePosition(bone));
}

IntVector3 SHumanoidBase::CurrentAnklePosition(bool left) const
{
    // Gets the clip and frame but no placement, unlike the bone functions, which also pass
    // heading, position and scale.
    return pose.AnklePosition(left, CurrentAnimation(), state.plan.frame);
}

IntVector3 SHumanoidBase::CurrentAnkleVelocity(bool left) const
{
    return pose.AnkleVelocity(left, CurrentAnimation(), state.plan.frame);
}

const std::vector<SHumanoidBase::ColliderBox>& SHumanoidBase::ColliderBoxes() const
{
    const PlacedFrame frame = CurrentFrame();
    // The list is a member that the next call refills, so callers must not keep the returned
    // reference for later use.
    colliderBoxes.clear();
    for (const BodyPartCollider& part : match.content.rig.GetColliders()) {
        const SMatrix4x4& bone = pose.BoneMatrix(part.parent, frame);
        const IntVector3 centre = part.localRotation * part.boxCenter + part.localPosition;
        const IntVector3 half = part.boxSize / 2;
        // Starts inside out, so that the first corner sets both limits.
        IntVector3 min = IntVector3::CreateUniform(INT64_MAX), max = -min;
        for (int corner = 0; corner < 8; ++corner) {
            // Each bit of the number picks a side on one axis: corner 5, binary 101, is +x, -y,
            // +z. All eight are needed because a turned bone can make any of them the outermost.
            const IntVector3 side{corner & 1 ? half.x : -half.x, corner & 2 ? half.y : -half.y,
                                  corner & 4 ? half.z : -half.z};
            const IntVector3 point = IntVector3::FromSVector3((centre + side).ToSVector3() * bone);
            min = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
            max = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
        }
        ColliderBox& box = colliderBoxes.emplace_back();
        box.name = part.name;
        box.box.SetMin(min);
        box.box.SetMax(max);
    }
    return colliderBoxes;
}

} // namespace drevan
