#include "presentation/CameraViews.h"

#include "data/GameDefines.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Quaternion, engine::Vector3;

namespace {

constexpr float kAtOnce = 1e9f;

/// Returns where the value lies between the two bounds, from 0 to 1.
float Share(float value, float from, float to) { return std::clamp((value - from) / (to - from), 0.0f, 1.0f); }

Quaternion Turned(float pitch, float yaw) { return Quaternion::FromEuler({pitch, yaw, 0}); }

/// Looks towards the point, tilted down by the given pitch.
Quaternion Toward(Vector3 eye, Vector3 point, float pitch)
{
    const Vector3 offset = point - eye;
    return Turned(pitch, std::atan2(offset.x, offset.z) * engine::kDegrees);
}

/// Returns the sign of x at the goal in which the last goal was scored.
float ScoredEnd(const CameraSubjects& seen)
{
    return static_cast<float>(seen.facts.attackedEnds[std::max(seen.facts.scoringSide, 0)]);
}

Vector3 PlaceOfScorer(const CameraSubjects& seen)
{
    const PlayerIndex scorer = seen.facts.scorer;
    return seen.PlaceOf(scorer != kNobody ? scorer : seen.settings.TargetPlayerID);
}

// Views that users can choose

/// Returns the field of view for where play is. It narrows if the settings zoom in near the goals, or on a player whom
/// the user has steered for some time.
float ClassicFieldOfView(const CameraSubjects& seen)
{
    constexpr float kMiddle = 5;
    const float full = SFix::ToFloat(GameDefines::pitchHalfH_Eleven) - 12;
    const CameraSettings& settings = seen.settings;
    const float near = seen.isSmallSided ? 2 : 6, far = seen.isSmallSided ? 3 : -5;
    const float share = Share(std::abs(seen.play.z), kMiddle, kMiddle + full);
    const float wide = seen.base.fieldOfView + share * (seen.play.z < 0 ? near : far);

    float nearEnd = 0; // how far play is beyond FOVChangePos, from 0 to 1
    if (seen.play.x < settings.FOVChangePos[0] || seen.play.x > settings.FOVChangePos[1])
        nearEnd = Share(std::abs(seen.play.x), settings.FOVChangePos[1], SFix::ToFloat(GameDefines::pitchHalfW));
    const bool isHeld = seen.holdTime >= settings.PossessionTimeMax;
    const float zoom =
        std::max(nearEnd * settings.FOVChangePercent_Pos, isHeld ? settings.FOVChangePercent_Player : 0.0f);
    return settings.FOVOffset + wide * (1 - zoom);
}

/// Returns the field of view that shows the ball, the user's player and, at his set piece, where he aims.
float FieldOfViewForAll(const CameraSubjects& seen, const CameraPose& pose)
{
    constexpr float kEdge = 0.85f;
    float needed = 0; // tangent of half the angle
    const auto need = [&](Vector3 point) {
        const Vector3 local = Inverse(pose.turn) * (point - pose.position);
        needed = std::max({needed, std::abs(local.x) / local.z / seen.aspect, std::abs(local.y) / local.z});
    };
    need(seen.ball);
    if (seen.facts.userPlayer != kNobody) {
        constexpr float kAhead = 24;            // metres to where the receivers may stand
        constexpr Vector3 kChargeBar{0, 0, -2}; // leaves some room in front of the taker
        const Vector3 player = seen.PlaceOf(seen.facts.userPlayer);
        need(seen.facts.aim ? player + kChargeBar : player);
        if (seen.facts.aim) need(seen.ball + *seen.facts.aim * kAhead);
    }
    return 2 * std::atan(needed / kEdge) * engine::kDegrees;
}

/// Looks from the stand at one touch line and moves along with play. Widens the field of view instead of moving back,
/// where the roof of the stand would be in the way.
void ClassicPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    constexpr float kDepth = 25, kWidest = 36;
    const auto& [left, right] = seen.settings.PosXFollow;
    const Vector3 play = seen.play;
    if (seen.isSmallSided)
        pose.position = {std::clamp(play.x, -17.0f, 17.0f) + seen.base.position.x, 18, -48};
    else
        pose.position = seen.base.position + Vector3{std::clamp(play.x, left - 1, right + 1),
                                                     std::clamp(play.z, -kDepth, kDepth) * 0.16f,
                                                     std::clamp(play.z, -kDepth - 4, kDepth) * 0.24f};
    pose.turn = seen.base.turn;
    const float usual = ClassicFieldOfView(seen);
    pose.fieldOfView = std::clamp(FieldOfViewForAll(seen, pose), usual, std::max(usual, kWidest));
}

/// Returns the angle, turned only as far as needed to bring the point within `most` degrees of the frame's centre.
float TurnedTo(float toPoint, float angle, float most)
{
    const float off = std::remainder(toPoint - angle, 360.0f);
    return angle + off - std::clamp(off, -most, most);
}

/// Looks along the pitch from high above, towards the goal that the user attacks.
void VerticalPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    constexpr float kBehind = 25, kHigh = 15, kMax = 66, kMin = 10;
    const float end = seen.attackedEnd;
    // `play` would follow a shot at the user's goal too late.
    const float ahead = std::min(seen.play.x * end, seen.ball.x * end);
    const float along = std::clamp(ahead - kBehind, -kMax, kMin); // the camera's place towards the attacked goal
    const float back = std::abs(along - kMin) / (kMax + kMin) * 10;
    const float pitch = 25 + back;
    const float aside = std::clamp(seen.play.z / 18, -1.0f, 1.0f);
    const float yaw = (90 - pitch * aside) * end;
    const Vector3 eye{along * end, kHigh, 0}, toPlay = Vector3{ahead * end, 0, seen.play.z} - eye;
    const float down = std::atan2(-toPlay.y, std::hypot(toPlay.x, toPlay.z)), across = std::atan2(toPlay.x, toPlay.z);
    // Play has to stay away from the frame's edges, where the match screen has its panels.
    pose = {eye, Turned(TurnedTo(down * engine::kDegrees, pitch, 10), TurnedTo(across * engine::kDegrees, yaw, 12)),
            30 + back};
}

/// Looks from the stand and moves ahead of the side in possession. Begins somewhat lower and nearer.
void DynamicPose(const CameraSubjects& seen, CameraPose& pose, bool isFirst)
{
    constexpr float kWidest = 24;
    const float along = Share(seen.play.x, -40, 40), across = Share(seen.play.z, -30, 30);
    const float x = (2 * along - 1) * 40;
    const float down = 21 - 8 * across;
    if (isFirst) {
        const float place = x * (1 - across / 2);
        pose = {{place, 18, -65}, Turned(down, (2 * Share(place, -30, 30) - 1) * 10), 17 - 7 * across};
        return;
    }
    const float deep = Share(seen.play.z, -20, 15);
    pose.position = {x * (1 - across / 3) + 4 * along * seen.possession, 20, -71};
    pose.turn = Turned(21 - 8 * deep, (2 * along - 1) * 10);
    pose.fieldOfView = std::clamp(FieldOfViewForAll(seen, pose), 17 - 7 * deep, kWidest);
}

/// Looks towards the ball from behind the user's player, and at first from behind the player with the ball.
void FollowPose(const CameraSubjects& seen, CameraPose& pose, bool isFirst)
{
    constexpr float kAside = 1.5f; // metres; straight behind the player, he would hide the ball
    const CameraSettings& settings = seen.settings;
    const float end = seen.attackedEnd;
    const Vector3 ball{seen.ball.x, 0, seen.ball.z}; // `seen.play` falls behind a player who runs with the ball
    pose.fieldOfView = 40;
    if (isFirst) {
        const Vector3 owner = seen.PlaceOf(seen.facts.ballOwner);
        const Vector3 eye = owner + (owner - ball).Normalized() * 3;
        pose.position = {eye.x, 2.5f, eye.z};
        pose.turn = Toward(eye, ball, settings.FollowViewOffset4);
        return;
    }
    const Vector3 ahead = ball + Vector3{end, 0, 0}, goal{60 * end, 0, 0};
    const Vector3 player = seen.facts.userPlayer != kNobody ? seen.PlaceOf(seen.facts.userPlayer) : ball;
    const Vector3 back = (player - ahead).Normalized();
    const Vector3 eye = player + back * settings.FollowViewOffset1;
    const bool isFreeKick = seen.facts.setPiece == SetPieceType::FreeKick;
    pose.position = Vector3{eye.x, settings.FollowViewOffset2, eye.z} + Vector3{-back.z, 0, back.x} * kAside;
    pose.turn = Toward(eye, isFreeKick ? goal : ahead, settings.FollowViewOffset4);
}

/// Follows the ball closely, always looking in the same direction.
void TvPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    const std::array<float, 4>& moved = seen.settings.PosZFollow;
    const Vector3 above{moved[0], 6 + moved[2], -10 + moved[1] + moved[3]};
    const Vector3 ball{std::clamp(seen.ball.x, -52.0f, 52.0f), 0, std::clamp(seen.ball.z, -35.0f, 35.0f)};
    pose = {ball + above, Turned(30, 0), 40};
}

// Views for replays

/// Looks up the pitch from behind the goal.
void BackPose(const CameraSubjects& seen, CameraPose& pose, bool isFirst)
{
    const float end = ScoredEnd(seen);
    const float ahead = seen.ball.x * end;
    pose.position = {67 * end, 8, 0};
    if (ahead >= 65 && !isFirst) return; // the ball is below the camera
    const float near = std::clamp((ahead - 5) / 50, 0.0f, 1.0f);
    const float yaw = std::atan2(seen.ball.z, pose.position.x - std::clamp(seen.ball.x, -35.0f, 35.0f));
    pose.turn = Turned(5 + 18 * near, yaw * engine::kDegrees - 90);
    pose.fieldOfView = 12 + 22 * near;
}

/// Looks from behind the scorer at a point between ball and goal.
void FollowScorerPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    const CameraSettings& settings = seen.settings;
    const Vector3 scorer = PlaceOfScorer(seen), goal{62 * ScoredEnd(seen), 0, 0};
    const auto behind = [&](Vector3 point) { return scorer + (scorer - point).Normalized() * settings.FollowViewOff1; };
    const Vector3 eye = behind(seen.play);
    const float apart =
        Toward(eye, seen.play, settings.FollowViewRotX1).y - Toward(eye, goal, settings.FollowViewRotX1).y;
    const float weight = std::clamp(std::abs(apart) * 0.9f, 0.1f, 0.8f);
    const Vector3 between = seen.play * weight + goal * (1 - weight);
    const Vector3 place = behind(between);
    pose = {{place.x, settings.FollowViewPosY1, place.z + settings.FollowViewOffset3},
            Toward(place, between, settings.FollowViewRotX1),
            60};
}

/// Looks towards the goal from almost above the ball.
void ClosePose(const CameraSubjects& seen, CameraPose& pose, bool isFirst)
{
    const Vector3 followed = isFirst ? PlaceOfScorer(seen) : seen.play;
    if (isFirst || std::abs(followed.x) < 55) pose.position.x = followed.x * 0.8f;
    const bool isInMiddle = followed.z != 0 && std::abs(followed.z) < 3;
    pose.position.y = 3;
    pose.position.z = followed.z - (isInMiddle ? std::copysign(2.0f, followed.z) : 0);
    const float yaw = std::atan2(pose.position.z, pose.position.x - 62 * ScoredEnd(seen));
    pose.turn = Turned(12, -yaw * engine::kDegrees - 90);
    pose.fieldOfView = 40;
}

/// Looks at the ball from beside the goal.
void GoalPose(const CameraSubjects& seen, CameraPose& pose, bool isFirst)
{
    const float end = ScoredEnd(seen);
    if (isFirst) pose.position = {57 * end, 1.8f, PlaceOfScorer(seen).z > 0 ? -2.6f : 2.6f};
    if (isFirst || seen.play.x * end < 55) pose.turn = Toward(pose.position, seen.play, 2.5f);
    pose.fieldOfView = 15;
}

// Views for set pieces

void CornerPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    const float x = seen.ball.x < 0 ? -1 : 1, z = seen.ball.z < 0 ? -1 : 1;
    pose = {seen.ball + Vector3{5 * x, 6.5f, 15 * z}, Turned(15, 20 * x * z + 90 * (z + 1)), 30};
}

/// Looks at the goal from behind the ball.
void FreeKickPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    const Vector3 goal{SFix::ToFloat(GameDefines::pitchHalfW) * seen.attackedEnd, 0, 0};
    const Vector3 eye = seen.ball + (seen.ball - goal).Normalized() * 12;
    pose = {{eye.x, 3, eye.z}, Toward(eye, goal, 8), 20};
}

/// Looks straight at the goal from behind the taker, far enough back to keep the ball in view.
void PenaltyPose(const CameraSubjects& seen, CameraPose& pose, bool /*isFirst*/)
{
    const float end = seen.ball.x < 0 ? -1 : 1;
    const auto mark = static_cast<float>(GameDefines::pitchHalfWL - GameDefines::penaltyMark) / 10000;
    pose = {{std::min(18.0f, mark - 21) * end, 6, 0}, Turned(10, 90 * end), 15};
}

constexpr CameraView kViews[] = {
    {CameraViewType::classic, ClassicPose, {2, kAtOnce, 0.8f}},
    {CameraViewType::Verticalview, VerticalPose, {3, 2, 2}},
    {CameraViewType::dynamic, DynamicPose, {1.5f, 1.5f, 1.5f}},
    {CameraViewType::follow, FollowPose, {3, 3, 3}},
    {CameraViewType::TV, TvPose, {5, kAtOnce, 10}},
    {CameraViewType::backview, BackPose, {0, 8, 8}},
    {CameraViewType::followview, FollowScorerPose, {1, 1, 0}},
    {CameraViewType::closeview, ClosePose, {1.5f, 1.5f, kAtOnce}},
    {CameraViewType::goalview, GoalPose, {0, 2, 0}},
    {CameraViewType::Cornerview, CornerPose, {0, 0, 0}},
    {CameraViewType::FreeKickview, FreeKickPose, {0, 0, 0}},
    {CameraViewType::Penaltyview, PenaltyPose, {kAtOnce, 0, 0}},
};

} // namespace

Vector3 CameraSubjects::PlaceOf(PlayerIndex player) const
{
    const engine::SceneObject* body = bodyOf(player);
    const Vector3 place = body ? body->transform.Position() : play;
    return {place.x, 0, place.z};
}

const CameraView* CameraView::Find(CameraViewType type)
{
    const auto view = std::ranges::find(kViews, type, &CameraView::type);
    return view == std::end(kViews) ? nullptr : view;
}

} // namespace drevan
