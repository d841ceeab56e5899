/*
 * Builds the model of a player or an official and poses it for moments between two hand-overs of
 * the match. At a hand-over, BeginVisualTick moves `latest` to `previous`, copies the new state,
 * and advances kit, head and arms by the match ticks that have passed. For a drawn frame,
 * ApplyPose works from those two copies alone: it blends the root position between them but takes
 * the clip from one of them. Until the first hand-over `shownUntil` is 0, so the person stays
 * hidden and no clip is needed.
 */
#include "presentation/BodyView.h"

#include "engine/Engine.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "match/Match.h"
#include "presentation/CombineShirtAndLogo.h"
#include "presentation/SHumanoidInfo.h"
#include "services/Util.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <utility>

namespace drevan {

using engine::Vector3;

namespace {

constexpr float kTickMs = GameDefines::kAnimIntervalMS;

PersonLook LookOf(const MatchPlayerBase& person, const engine::Scene& scene)
{
    const auto* player = dynamic_cast<const MatchPlayer*>(&person);
    if (!player) return {.kit = {.shirt = "official"}};
    const PlayerData& data = person.GetPlayerData();
    const TeamData& team = player->GetTeam().GetTeamData();
    const bool isKeeper = player->IsGoalkeeper();
    PersonLook look =
        PersonLook::Of(data, TeamKit::Of(team, isKeeper), isKeeper, data.DatabaseID == team.LeaderDatabaseID);
    look.scale = player->Body().ModelScale().RevertToVec3();
    look.baked = CombineShirtAndLogo::Find(scene, Util::GetCombineShirtName(team, data.Number, isKeeper));
    return look;
}

bool IsKeeper(const MatchPlayerBase& person)
{
    const auto* player = dynamic_cast<const MatchPlayer*>(&person);
    return player && player->IsGoalkeeper();
}

/// True if a person is so far from the ball that users hardly look at him. Players whom a user steers never count as
/// far.
bool IsFarFromPlay(const MatchPlayerBase& person)
{
    constexpr int64_t kFar = 140000; // 14 m
    const Match& match = person.GetMatch();
    if (person.UserSlotControlled() || match.IsPaused()) return false;
    IntVector3 play = match.ball.PredictL(100).Flat();
    // The middle between ball and owner counts as play: a ball at x = 200000 and an owner at
    // 100000 give 150000.
    if (const MatchPlayer* owner = match.BallOwner()) play = play / 2 + owner->Position() / 2;
    return IntVector3::Distance(play, person.Position()) > kFar;
}

/// Returns the name under which scripts and replays know a person: number and role. The numbers of the team whose own
/// goal is at +x are negative.
std::string NameOf(const MatchPlayerBase& person)
{
    const auto* player = dynamic_cast<const MatchPlayer*>(&person);
    if (!player) return "Official_" + std::to_string(person.GetPlayerIndex() - kMaxPlayers);
    // Adding 1 keeps index 0 from giving 0, which could carry no sign. Index 4 becomes -5 when the
    // own goal is at +x, otherwise 5.
    const int32_t number = -(player->GetPlayerIndex() + 1) * player->GetTeam().OwnGoalSide();
    return fmt::format("{}_{}", number, GameDefines::GetRoleNameFromRole(player->GetFormationEntry().role));
}

SHumanoidInfo& CreateModel(engine::SceneObject& parent, const MatchPlayerBase& person)
{
    SHumanoidInfo& info = CreatePersonModel(parent, NameOf(person), LookOf(person, parent.GetScene()));
    if (const auto* player = dynamic_cast<const MatchPlayer*>(&person)) {
        info.DataBaseID = player->GetPlayerData().DatabaseID;
        info.TeamID = player->TeamIndex();
    }
    return info;
}

} // namespace

BodyView::BodyView(engine::SceneObject& parent, const MatchPlayerBase& person)
    : parent(parent), info(&CreateModel(parent, person)), isKeeper(IsKeeper(person)),
      isPoseDue(person.GetPlayerIndex() % 2 == 0)
{
}

// Follows `info`, so the result is another object once BeginVisualTick has returned true.
engine::SceneObject& BodyView::Object() const { return info->Object(); }

bool BodyView::BeginVisualTick(const MatchPlayerBase& person, uint64_t time)
{
    // For this long, in ms, players who leave or change kits stay as they are. Then the wipe before a set piece covers
    // them.
    constexpr uint64_t kUntilCovered = 900;
    // The deadline moves along while the role is unchanged or the person is inactive, and stands
    // still once an active person's role differs. If that last held at 5000, the model changes at
    // the first hand-over from 5900 on. So `hasNewRole` can't be true while the role is the same,
    // and flipping `isKeeper` below is enough.
    if (isKeeper == IsKeeper(person) || !person.IsActive()) keepsKitUntil = time + kUntilCovered;
    const bool hasNewRole = time >= keepsKitUntil;
    if (hasNewRole) { // he became the goalkeeper, or no longer is
        isKeeper = !isKeeper;
        Object().Destroy();
        Object().SetActive(false);
        info = &CreateModel(parent, person);
        memory.Clear();
    }
    isFar = IsFarFromPlay(person);
    previous = latest;
    const SHumanoidBase& body = person.Body();
    const AnimationPlan& plan = body.CurrentPlan();
    latest = {.time = time,
              .play = body.PlayState(),
              .isOnPitch = person.IsActive(),
              .speed = SFix::ToFloat(body.Motion().speed),
              .contactFrame = plan.contactFrame,
              .touchOffset = (plan.contactIkOffset - plan.contactOffsetEnd).ToEngineVector()};
    if (latest.isOnPitch) shownUntil = time + kUntilCovered;
    // The minimum gives 0 ticks when match time has gone back, where the unsigned difference would
    // wrap to a huge number.
    const auto ticks = static_cast<int32_t>(time - std::min(previous.time, time)) / GameDefines::kAnimIntervalMS;
    UpdateLookWeight(person, ticks);
    UpdateArms(person, ticks);

    // Nobody runs that fast, so the player was put elsewhere.
    constexpr float kFastest = 12, kLeap = 0.3f;
    const Vector3 movement = latest.play.rootPosition.ToEngineVector() - previous.play.rootPosition.ToEngineVector();
    const float seconds = static_cast<float>(latest.time - std::min(previous.time, time)) / 1000;
    // With hand-overs 100 ms apart, more than 0.3 + 12 * 0.1 = 1.5 m counts as a leap. Making both
    // moments equal stops the body from gliding there, and clearing `shownClip` keeps SkipsPose
    // from delaying the first pose at the new place.
    if (!previous.play.animation || movement.Length() > kLeap + kFastest * seconds || latest.time < previous.time) {
        previous = latest;
        memory.Clear();
        info->ResetIK();
        shownClip = nullptr;
    }
    return hasNewRole;
}

void BodyView::UpdateLookWeight(const MatchPlayerBase& person, int32_t ticks)
{
    const auto change = [&](float perTick, float least, float most) {
        lookWeight = std::clamp(lookWeight + perTick * static_cast<float>(ticks), least, most);
    };
    const auto* player = dynamic_cast<const MatchPlayer*>(&person);
    // The team's active player keeps his weight between 0.1 and 0.6. The clamp also works when the
    // change is 0, so a weight of 0.9 drops to 0.6 at the first hand-over after he becomes active.
    if (player && &player->GetTeam().ActivePlayer() == player) {
        const bool isPartner = player->GetTeam().BallPartner(nullptr) == player;
        return change(player->IsAnimTouchPending() ? 0.01f : isPartner ? 0.0f : -0.04f, 0.1f, 0.6f);
    }
    const IntVector3 ball = person.GetMatch().ball.CurrentPos() - person.Position();
    const bool isBehind = SFix::Abs(IntVector3::SignedAngleXY(person.FacingDirection(), ball)) > SFix::kPiOver2;
    change(isBehind ? -0.06f : 0.04f, 0, 1);
}

void BodyView::UpdateArms(const MatchPlayerBase& person, int32_t ticks)
{
    constexpr float kPerTick = 0.02f, kUp = 150;
    const MatchState& match = person.GetMatch().State();
    const auto* player = dynamic_cast<const MatchPlayer*>(&person);
    const bool hasScored =
        player && match.goalScorer == player->GetPlayerIndex() && match.scoringTeamIndex == player->TeamIndex();
    const float raised = hasScored ? std::min(armsRaised + kPerTick * static_cast<float>(ticks), 1.0f) : 0;
    // Stores the new value and compares it with the old one. While the arms stay up or down, the
    // overrides aren't written again.
    if (raised == std::exchange(armsRaised, raised)) return;
    const float weight = FixMath::SineEaseFloat(raised, 1);
    SetBoneOverride("left_shoulder", weight, engine::Quaternion::FromEuler({0, 0, kUp}), false);
    SetBoneOverride("right_shoulder", weight, engine::Quaternion::FromEuler({0, 0, -kUp}), false);
    SetBoneOverride("left_elbow", weight, {}, false);
    SetBoneOverride("right_elbow", weight, {}, false);
}

void BodyView::ApplyPose(double time, Vector3 ball)
{
    const bool isShown = latest.time < shownUntil && !isHidden;
    if (Object().IsActiveSelf() != isShown) Object().SetActive(isShown);
    // Flips even in frames where the person is hidden or skipped, so that the even and odd player
    // indices keep taking turns.
    isPoseDue = !isPoseDue;
    if (!isShown || SkipsPose()) return;

    // A clip is shown from the end of the tick in which it began.
    const bool hasBegun = time >= static_cast<double>(latest.play.startTime) + kTickMs;
    const Moment& shown = hasBegun ? latest : previous;
    const AnimationPlayState& play = shown.play;
    constexpr double kLate = 100; // ms; an older pose is too old to blend the next movement from
    // Measures from the last pose drawn, not the last frame, because hidden and skipped frames
    // return before this.
    if (time - std::exchange(shownTime, time) > kLate) memory.Clear();
    // The start time is compared too, because the same clip may begin again.
    if (play.animation != shownClip || play.startTime != shownStart) memory.ChangeClip();
    shownClip = play.animation;
    shownStart = play.startTime;

    const float sinceHandOver = static_cast<float>(time - static_cast<double>(shown.time));
    // The clip runs on from its hand-over, or back if that moment is still ahead: 400 ms at 5100
    // and speed 1 give 360 ms at 5060. It never goes back beyond its start frame.
    const float clipMs = std::max(SFix::ToFloat(play.timeMs) + SFix::ToFloat(play.playbackSpeed) * sinceHandOver,
                                  static_cast<float>(play.startFrame) * kTickMs);
    // At least 1, because both moments have the same time after a leap.
    const double interval = std::max(static_cast<double>(latest.time - previous.time), 1.0);
    const float share =
        std::clamp(static_cast<float>((time - static_cast<double>(previous.time)) / interval), 0.0f, 1.0f);
    const Vector3 from = previous.play.rootPosition.ToEngineVector(), to = latest.play.rootPosition.ToEngineVector();
    SFix yaw = play.yaw;
    // Only a yaw within the same clip is blended. When a new clip has begun, the shown clip's own
    // yaw applies.
    if (previous.play.startTime == latest.play.startTime)
        yaw = previous.play.yaw + (latest.play.yaw - previous.play.yaw) * SFix::FromFloat(share);

    const float frame = clipMs / kTickMs;
    drevan::ApplyPose(*play.animation,
                      {.frame = static_cast<int>(frame),
                       .subFrameMs = clipMs - std::floor(frame) * kTickMs,
                       .yaw = yaw,
                       .offset = from + (to - from) * share,
                       .rootOnPath = true,
                       .overrides = &boneOverrides},
                      info->Bones(), &memory);
    UpdateFeet(shown, frame);
    info->SetLookTarget(ball, lookWeight);
}

bool BodyView::SkipsPose() const
{
    const bool isSlowMachine = parent.GetScene().GetEngine().quality.level <= 1;
    return isSlowMachine && isFar && !isPoseDue && shownClip;
}

void BodyView::UpdateFeet(const Moment& shown, float frame)
{
    const HumanoidAnimation& clip = *shown.play.animation;
    const auto standing = std::ranges::find_if(clip.ikClips, [&](const IKClipRange& range) {
        return frame >= static_cast<float>(range.firstFrame) && frame <= static_cast<float>(range.lastFrame);
    });
    if (standing != clip.ikClips.end()) {
        // A range of frames 10 to 20 gives 0.5 at frame 15, so a weight of 0.9 falls to 0.765. The
        // divisor is at least 1 for ranges of a single frame.
        const float passed = (frame - static_cast<float>(standing->firstFrame)) /
                             static_cast<float>(std::max(standing->lastFrame - standing->firstFrame, 1));
        const float maxWeight = shown.speed > SFix::ToFloat(GameDefines::kWalkSprintSwitch) ? 0.6f : 0.9f;
        info->SetGroundIK(standing->side, maxWeight * (1 - 0.3f * passed), false);
    } else {
        info->SetGroundIK(IKSide::None, 0, false);
    }

    const std::string& bone = clip.properties.contactBone;
    float near = 0;
    if (shown.contactFrame > 0 && bone.ends_with("ankle")) {
        const float contact = static_cast<float>(shown.contactFrame);
        // Rises evenly up to the contact and is gone 8 frames after it: with contact at frame 20,
        // frames 10 and 24 both give 0.5.
        near = std::max(frame < contact ? frame / contact : 1 - 0.125f * (frame - contact), 0.0f);
    }
    const IKSide foot = near == 0 ? IKSide::None : bone.starts_with("left") ? IKSide::Left : IKSide::Right;
    info->SetTouchIK(foot, shown.touchOffset * FixMath::SineEaseFloat(near, 0.5f));
}

void BodyView::SetBoneOverride(const std::string& bone, float weight, engine::Quaternion rotation, bool isAdditive)
{
    const auto known = boneOverrides.find(bone);
    // An override that ends stays in the map with weight 0, and a bone without one gets no entry.
    if (weight != 0)
        boneOverrides[bone] = {weight, rotation, isAdditive};
    else if (known != boneOverrides.end())
        known->second.weight = 0;
}

void BodyView::ResetIK()
{
    // The head has to turn to the ball anew from the next hand-over on. The feet get their targets
    // again with the next pose.
    lookWeight = 0;
    info->ResetIK();
}

} // namespace drevan
