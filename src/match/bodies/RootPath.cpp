#include "match/bodies/RootPath.h"

#include "animation/AnimationDatabase.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

constexpr int64_t kUnit = FixMath::kUnit;
constexpr int64_t kIdleLimit = GameDefines::kIdleDribbleSwitchL;
/// From this speed on, clips show a sprint.
constexpr int64_t kSprintLimit = GameDefines::kWalkSprintSwitchL;
constexpr int64_t kFastest = GameDefines::kSprintVelocityL;

bool IsMoving(IntVector3 velocity) { return velocity.SqrLength() >= kIdleLimit * kIdleLimit; }

/// Returns the weight of the clip's end velocity against the wanted one, in 1/10000.
int64_t EndWeight(const HumanoidAnimation& clip)
{
    const AnimationProperties& properties = clip.properties;
    if (!properties.incomingSpecialState.empty() || !properties.outgoingSpecialState.empty()) return kUnit;
    switch (clip.AnimationType()) {
    case AnimationTag::deflect:
    case AnimationTag::special: return kUnit;
    case AnimationTag::trip: return kUnit / 2;
    case AnimationTag::trap:
    case AnimationTag::interfere:
    case AnimationTag::sliding:
    case AnimationTag::ballcontrol: return 0;
    default: return properties.contactFrame > 0 ? kUnit : 0;
    }
}

/// Returns how far a path may deviate from its clip's own, from 0 to 10000.
int64_t PathSteerWeight(const HumanoidAnimation& clip)
{
    if (!clip.properties.incomingSpecialState.empty()) return 0;
    switch (clip.AnimationType()) {
    case AnimationTag::interfere: return kUnit / 2;
    case AnimationTag::trip: return clip.properties.tripType == 1 ? kUnit / 2 : 0;
    case AnimationTag::deflect:
    case AnimationTag::shortpass:
    case AnimationTag::highpass:
    case AnimationTag::shot:
    case AnimationTag::ballcontrol:
    case AnimationTag::sliding:
    case AnimationTag::special: return 0;
    default: return kUnit;
    }
}

int64_t PathControlFactor(const SHumanoidBase& body)
{
    const MatchPlayerBase& owner = body.Owner();
    const int64_t touchCost = FixMath::Scaled(0.8_fix - owner.GetStat(PlayerStat::TechDribble) * 0.3_fix);
    const int64_t touchRecency = owner.TouchRecencyInt(1000, owner.GetMatch().SimTime());
    const int64_t afterTouch = kUnit - FixMath::Clamp(touchRecency * touchCost / kUnit, 0, 4000);
    const int64_t pushCost = FixMath::Scaled(10 - owner.GetStat(PlayerStat::PhyBalance) * 5);
    return (kUnit - FixMath::Clamp(body.PushStrength() * pushCost / kUnit - 1000, 0, 3000)) * afterTouch / kUnit;
}

} // namespace

IntVector3 SamplePath(PathView path, int32_t frame, int32_t window)
{
    const int32_t count = static_cast<int32_t>(path.size());
    const auto step = [&](int32_t i) { return (path[i] - path[i - 1]).Flat() * 100; };
    if (count < 2) return {};
    if (frame == 0 || frame == count - 1 || (window == 0 && frame < count)) return step(std::max(frame, 1));
    IntVector3 sum;
    int32_t steps = 0;
    for (int32_t i = std::max(frame - window, 1); i <= std::min(frame + window, count - 1); ++i, ++steps)
        sum += step(i);
    return sum / steps;
}

IntVector3 PathEndVelocity(PathView path, SFix playSpeed)
{
    if (path.size() < 2) return {};
    return (path.back() - path[path.size() - 2]) * 100 * playSpeed;
}

/// A clip and the movement that it should produce.
struct PathPlanner::PathRequest {
    const HumanoidAnimation& clip;
    AnimationTag type;
    bool hasContact;
    IntVector3 clipEnd; ///< the clip's end velocity; 0 if it doesn't count
    IntVector3 end;     ///< the velocity to end with
    int64_t endSpeed;
    int64_t turnRate;      ///< a step can turn by turnRate / pace without losing speed
    int64_t steerWeight;   ///< 0 if the path has to follow the clip
    int64_t turnAngle = 0; ///< how far the path has turned away from the clip's by its end
};

PathPlanner::PathPlanner(const SHumanoidBase& body, SFix yaw, const ActionCandidate& command, IntVector3 endFacing)
    : yaw(yaw), cosYaw(FixMath::CosL(FixMath::Scaled(yaw))), sinYaw(FixMath::SinL(FixMath::Scaled(yaw))),
      velocity(body.Velocity()), facing(body.FacingDirection()), playSpeed(body.PlaySpeed()),
      hasDirection(command.hasDirection), wantedVelocity(command.desiredDirection * command.desiredSpeed),
      endFacing(endFacing), agility(body.Owner().GetStat(PlayerStat::PhyAgility)),
      ballControl(body.Owner().GetStat(PlayerStat::TechBallControl)), topSpeed(body.Owner().TopSpeedInt()),
      control(PathControlFactor(body))
{
}

IntVector3 PathPlanner::ToWorld(IntVector3 clipVector) const
{
    const auto [x, y, z] = clipVector;
    return {(x * cosYaw - y * sinYaw) / kUnit, (y * cosYaw + x * sinYaw) / kUnit, z};
}

PathPlanner::End PathPlanner::ComputeAnimationPath(RootPath& path, const HumanoidAnimation& clip, int32_t endMs) const
{
    const int64_t endWeight = EndWeight(clip);
    const IntVector3 clipEnd = endWeight == 0 ? IntVector3::Zero : ToWorld(clip.EndVelocity());
    const IntVector3 wanted = hasDirection ? wantedVelocity : clipEnd;
    const IntVector3 end = (clipEnd * endWeight + wanted * (kUnit - endWeight)) / kUnit;
    PathRequest request{.clip = clip,
                        .type = clip.AnimationType(),
                        .hasContact = clip.properties.contactFrame > 0,
                        .clipEnd = clipEnd,
                        .end = end,
                        .endSpeed = end.Length(),
                        .turnRate = TurnRate(clip),
                        .steerWeight = PathSteerWeight(clip)};
    if (request.steerWeight > 0) request.turnAngle = PathTurnAngle(request);

    IntVector3 v = path.empty() ? velocity : PathEndVelocity(path, playSpeed);
    IntVector3 position = path.empty() ? IntVector3::Zero : path.back();
    const SFix stepScale = 1 / playSpeed;
    const int32_t length = clip.FrameCount() * kFrameMs;
    if (endMs < 0 || endMs > length) endMs = length;
    for (int32_t ms = static_cast<int32_t>(path.size()) * kFrameMs; ms < endMs; ms += kFrameMs) {
        const int64_t progress = (ms / kFrameMs + 1) * kUnit / clip.FrameCount();
        const int64_t speed = v.Length(), pace = FixMath::InverseLerpL(speed, 0, kFastest);
        IntVector3 change = PathStepTarget(request, progress, speed) - v;
        if (speed > kIdleLimit) LimitPathTurnRate(request, v, pace, change);
        LimitPathAcceleration(request, pace, ms, change);
        v += change;
        if (ms >= length - 2 * kFrameMs) v = SnapEndGait(clip, v);
        const IntVector3 step = v * kFrameMs / 1000;
        // Whatever speed the clip plays at, its first tick moves the body by a whole step.
        position += ms == 0 ? step : step * stepScale;
        path.push_back(position);
    }

    if (clip.EndSpeedKey() != 0 && IsMoving(v))
        return {v, IntVector3::SignedAngleXY(v.RotatedXYL(-FixMath::Scaled(yaw)), clip.EndVelocity())};
    return {v, FixMath::Unscaled(request.turnAngle * request.steerWeight / kUnit)};
}

/// Returns how far the path should turn away from the clip's by its end, in 1/10000 rad. The limits depend on the
/// body's ability to turn.
int64_t PathPlanner::PathTurnAngle(const PathRequest& request) const
{
    int64_t limits[] = {3927, 3927, 3927}; // against the clip's turn, along with it, and for a clip without a turn
    if (request.hasContact) {
        const int64_t mean = (velocity + request.clipEnd).SqrLength() / 4;
        const int64_t pace = FixMath::InverseLerpL(mean, 0, topSpeed * topSpeed);
        const int64_t skill = FixMath::Scaled(0.5_fix * ballControl + 0.5_fix * agility);
        const int64_t turn = skill * (kUnit - pace * 8 / 10) / kUnit;
        limits[0] = turn * 6283 / kUnit, limits[1] = turn * 9424 / kUnit, limits[2] = turn * 3141 / kUnit;
    }
    const IntVector3 from = IsMoving(request.clipEnd) ? request.clipEnd.NormalizedOr(IntVector3::Zero)
                                                      : ToWorld(request.clip.EndMoveDirection());
    const IntVector3 to = IsMoving(request.end) ? request.end.NormalizedOr(IntVector3::Zero) : ToWorld(endFacing);
    const int64_t turn = IntVector3::SignedAngleXYL(to, from);
    if (std::abs(turn) > FixMath::kPiOver2L) return 0;
    const int64_t facingTurn = IntVector3::SignedAngleXYL(from, facing);
    const int64_t limit = std::abs(facingTurn) < 1885                                        ? limits[2]
                          : FixMath::SignNonZeroL(turn) == FixMath::SignNonZeroL(facingTurn) ? limits[1]
                                                                                             : limits[0];
    return FixMath::Clamp(turn, -limit, limit);
}

/// Returns the velocity that the path should have at the given progress through the clip.
IntVector3 PathPlanner::PathStepTarget(const PathRequest& request, int64_t progress, int64_t speed) const
{
    const HumanoidAnimation& clip = request.clip;
    const auto frame = static_cast<int32_t>(clip.EffectiveFrameCount() * progress / kUnit);
    const IntVector3 own = ToWorld(SamplePath(clip.RootPath(), frame, 0));
    if (request.steerWeight == 0) return own;

    IntVector3 steered = own;
    int64_t ownSpeed = own.Length(), length = ownSpeed;
    const bool sprints = request.type == AnimationTag::movement || request.type == AnimationTag::trap ||
                         request.type == AnimationTag::dash;
    if (sprints && ownSpeed > kSprintLimit) {
        ownSpeed = RemapSprintSpeed(ownSpeed);
        steered = own * kUnit / length * ownSpeed / kUnit;
        length = steered.Length();
    }
    // A body that already moves in the wanted direction may stay faster than the clip, but less so towards its end.
    int64_t extra = std::min(kUnit - progress, std::max<int64_t>(0, speed - ownSpeed));
    if (extra > 0) {
        const int64_t along = IntVector3::Dot(steered.ClampedLength(kUnit), request.end.NormalizedOr(IntVector3::Zero));
        extra = extra * std::max<int64_t>(0, along) / kUnit;
    }
    const int64_t desiredSpeed = clip.properties.idleLevel == 2 ? ownSpeed : request.endSpeed;
    const int64_t target = FixMath::Clamp(desiredSpeed, ownSpeed - (request.hasContact ? 2000 : 6000),
                                          ownSpeed + std::max<int64_t>(extra, 0));
    steered = steered * kUnit / length * target / kUnit; // stays 0 if the clip doesn't move
    return steered.RotatedXYL(progress * request.turnAngle / kUnit) * request.steerWeight / kUnit +
           own * (kUnit - request.steerWeight) / kUnit;
}

/// Maps the clips' sprint speeds to the player's own top speed.
int64_t PathPlanner::RemapSprintSpeed(int64_t speed) const
{
    return kSprintLimit + (topSpeed - kSprintLimit) * (speed - kSprintLimit) / kUnit;
}

int64_t PathPlanner::TurnRate(const HumanoidAnimation& clip) const
{
    const int64_t skill = FixMath::Scaled(0.7_fix + 0.3_fix * agility) * 100 / kUnit;
    // The division comes before the last multiplication to truncate the rate.
    return (clip.properties.contactFrame > 0 ? skill : skill * 15 / 10) * FixMath::kPiL / kUnit * kUnit;
}

/// Makes turns that are too sharp cost speed.
void PathPlanner::LimitPathTurnRate(const PathRequest& request, IntVector3 v, int64_t pace, IntVector3& change)
{
    const IntVector3 next = v + change;
    if (next.SqrLength() <= kIdleLimit * kIdleLimit) return;
    const int64_t limit = request.turnRate / (pace + 100);
    // Most turns are small, and an angle is never larger than its tangent, which is quicker to compare.
    const int64_t along = v.x * next.x + v.y * next.y, aside = std::abs(v.x * next.y - v.y * next.x);
    if (aside * kUnit <= along * limit) return;
    const int64_t turn = std::abs(IntVector3::SignedAngleXYL(v, next));
    if (turn <= limit) return;
    const int64_t brake = FixMath::Clamp((turn - limit) * kUnit / FixMath::kPiL * 3, 0, kUnit);
    change += -v * brake / kUnit;
}

void PathPlanner::LimitPathAcceleration(const PathRequest& request, int64_t pace, int32_t ms, IntVector3& change) const
{
    const int64_t startPace = request.type == AnimationTag::movement ? pace * 4 / 10 : pace;
    const int64_t ramp = FixMath::InverseLerpL(ms * kUnit, 0, 80 * kUnit);
    const int64_t strength = request.type == AnimationTag::trip      ? 210
                             : request.type == AnimationTag::sliding ? 1000
                                                                     : 300;
    const int64_t maxChange = (kUnit - startPace + ramp * startPace / kUnit) * strength / kUnit *
                              (12000 - pace * 4 / 10) / kUnit * control / kUnit * 150;
    change.ClampLength(maxChange);
}

/// Gives the last two steps of a path the gait that the next clip will expect.
IntVector3 PathPlanner::SnapEndGait(const HumanoidAnimation& clip, IntVector3 v) const
{
    const bool endsMoving = clip.EndSpeedKey() != 0;
    if (endsMoving == IsMoving(v)) return v;
    return endsMoving ? ToWorld(clip.EndVelocity()).WithLength(GameDefines::kDribbleVelocityL) : IntVector3::Zero;
}

void PathPlanner::BuildWorldPath(RootPath& path, const HumanoidAnimation& clip, int32_t startFrame) const
{
    const PathView own = clip.RootPath();
    const int64_t speedDifference = velocity.Length() - SamplePath(own, startFrame, 0).Length();
    const int32_t fade = std::min(9, clip.properties.contactFrame - startFrame);
    IntVector3 position;
    path.clear();
    for (int32_t i = 0; i < clip.FrameCount() - startFrame; ++i) {
        const IntVector3 v = SamplePath(own, startFrame + i, 0).RotatedXY(yaw);
        const int32_t faded = std::min(fade, i);
        const int64_t speed =
            SFix::ToLong(v.Length() + speedDifference + SFix(-speedDifference) / (fade * fade) * (faded * faded));
        const IntVector3 step = v.NormalizedOr(IntVector3::Zero) * speed / (kUnit * 100);
        position += i == 0 ? step : step * (1 / playSpeed);
        path.push_back(position);
    }
}

} // namespace drevan
