#include "presentation/CameraFollow.h"

#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "match/Outbox.h"
#include "presentation/BallAverage.h"
#include "services/Util.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace drevan {

using engine::Quaternion, engine::Vector3;

namespace {

constexpr float kFrameRate = 30; ///< frames per second in which the flight and zooms are counted
constexpr float kLastEntry = 79; ///< last frame of the flight into the stadium
constexpr float kZoomed = 0.6f;

/// True for the scenes of 3v3 and 5v5.
bool IsSmallSided() { return MatchSetting::Instance().GroundType == 3 || MatchSetting::Instance().GroundType == 4; }

bool MayBePreferred(CameraViewType type)
{
    using enum CameraViewType;
    return type == classic || type == Verticalview || type == dynamic || type == follow || type == TV;
}

CameraViewType PreferredView()
{
    const auto stored = static_cast<CameraViewType>(MatchSetting::Instance().CameraMoveType);
    return MayBePreferred(stored) ? stored : CameraViewType::classic;
}

/// Returns where the flight ends: near the point where the next view begins.
Vector3 LastEntryPoint()
{
    switch (PreferredView()) {
    case CameraViewType::Verticalview: return {0, 20, -48};
    case CameraViewType::dynamic: return {0, 18, -65};
    default: return IsSmallSided() ? Vector3{0, 18, -55} : Vector3{0, 20, -51};
    }
}

CameraPose PoseInFlight(float index)
{
    const float t = index / kLastEntry;
    const auto between = [t](auto a, auto b) { return a + (b - a) * t; };
    const Vector3 points[] = {{0, 30, -84}, {0, 25, -75}, {0, 20, -70}, LastEntryPoint()};
    const Vector3 middle = between(points[1], points[2]);
    const Vector3 first = between(between(points[0], points[1]), middle),
                  second = between(middle, between(points[2], points[3]));
    const float down = PreferredView() == CameraViewType::dynamic ? 17 : 22;
    return {between(first, second), Quaternion::FromEuler({between(22.0f, down), 0, 0}),
            between(30.0f, IsSmallSided() ? 18.0f : 22.0f)};
}

/// Keeps the ball in view, however slowly the view follows: pushes the camera back from a ball that comes close,
/// and turns it after a ball that leaves at an edge.
void KeepBallInView(CameraPose& pose, const CameraSubjects& seen)
{
    constexpr float kNearest = 4, kEdge = 0.9f;
    const Vector3 ahead = pose.turn * Vector3{0, 0, 1}, forward = Vector3{ahead.x, 0, ahead.z}.Normalized();
    const float tooNear = std::max(kNearest - Dot(forward, seen.ball - pose.position), 0.0f);
    pose.position = pose.position - forward * tooNear;

    const Vector3 local = Inverse(pose.turn) * (seen.ball - pose.position);
    const float high = kEdge * std::tan(pose.fieldOfView / 2 / engine::kDegrees);
    const auto beyond = [&](float at, float most) { // the angle by which a point is outside the frame
        const float angle = std::atan2(at, local.z), edge = std::atan(most);
        return (angle - std::clamp(angle, -edge, edge)) * engine::kDegrees;
    };
    pose.turn = Quaternion::FromAngleAxis(beyond(local.x, high * seen.aspect), {0, 1, 0}) * pose.turn *
                Quaternion::FromAngleAxis(-beyond(local.y, high), {1, 0, 0});
}

} // namespace

void CameraFollow::OnCreate()
{
    instance = this;
    camera = Object().GetComponent<stage::Camera>();
    defaultView = PreferredView();
    shown = PoseInFlight(0);
    base = PoseInFlight(kLastEntry);
    Show();
    MatchSetting& setting = MatchSetting::Instance();
    engine::Log::Report("ECameraMove = {}  MatchDefineID = {}", NameOf(defaultView), setting.MatchDefineID);
    setting.links.changeCameraView = [this](int32_t view) { ChangeViewType(static_cast<CameraViewType>(view), true); };
}

void CameraFollow::OnDestroy()
{
    if (instance != this) return;
    instance = nullptr;
    MatchSetting::Instance().links.changeCameraView = [](int32_t) {};
}

void CameraFollow::EnterGame(bool flies)
{
    base = PoseInFlight(kLastEntry); // also needed by a view that is chosen during the flight
    entryIndex = flies ? 0 : kLastEntry;
    currentView = CameraViewType::entergame;
}

void CameraFollow::ChangeViewType(CameraViewType type, bool remember)
{
    MatchSetting::Instance().SetCursorModeEx(type != CameraViewType::Penaltyview);
    if (!CameraView::Find(type)) return;
    currentView = type;
    isNew = true;
    shotTime = 0;
    if (remember && MayBePreferred(type)) defaultView = type;
}

void CameraFollow::ExchangeViewByType(CameraViewType type, bool remember)
{
    if (type != currentView) ChangeViewType(type, remember);
}

void CameraFollow::ExchangeViewType(bool remember)
{
    using enum CameraViewType;
    ChangeViewType(currentView == classic ? followview : currentView == followview ? backview : classic, remember);
}

void CameraFollow::ExchangeViewType2(bool remember)
{
    using enum CameraViewType;
    ChangeViewType(currentView == closeview ? goalview : closeview, remember);
}

CameraViewType CameraFollow::GetRandomViewType()
{
    constexpr CameraViewType kViews[] = {CameraViewType::followview, CameraViewType::backview, CameraViewType::classic};
    return kViews[Util::Random(0, std::size(kViews))];
}

void CameraFollow::ShowRestart(const CameraRestart& restart, bool isShot)
{
    using enum CameraViewType;
    constexpr int64_t kNear = 100000; // 10 m into the opponents' half: from there on a free kick may be a shot
    const int64_t ahead = restart.side < 0 ? 0 : restart.position.x * facts.attackedEnds[restart.side];
    switch (restart.kind) {
    case SetPieceType::FreeKick:
        if (ahead > kNear) ChangeViewType(FreeKickview, false);
        return;
    case SetPieceType::Corner: return ChangeViewType(Cornerview, false);
    case SetPieceType::Penalty: return ChangeViewType(Penaltyview, false);
    case SetPieceType::None:
        if (currentView != FreeKickview && currentView != Cornerview && currentView != Penaltyview) return;
        if (!isShot || currentView == Cornerview) return ChangeViewType(defaultView, true);
        shotTime = 1.2f; // seconds, until the ball is in the goal or saved
        return;
    default: return;
    }
}

PitchView CameraFollow::SeenFrom() const
{
    constexpr PitchView::Kind kTurned[] = {PitchView::Vertical, PitchView::Follow, PitchView::Corner,
                                           PitchView::FreeKick, PitchView::Penalty};
    const auto kind = static_cast<PitchView::Kind>(currentView);
    return {std::ranges::count(kTurned, kind) ? kind : PitchView::Plain};
}

void CameraFollow::ZoomSet(int32_t frames)
{
    if (facts.isOpenPlay) zoomFrames = static_cast<float>(frames);
}

void CameraFollow::OnLateFrame()
{
    // Even a stopped camera shows a new view once.
    if (((isStopped || facts.isGameOver) && !isNew) || !target || !targetball) return;
    const float seconds = GetEngine().clock.UnscaledFrameTime();
    if (shotTime > 0 && (shotTime -= seconds) <= 0) ChangeViewType(defaultView, true);
    if (currentView == CameraViewType::entergame)
        Fly(seconds);
    else if (const CameraView* view = CameraView::Find(currentView))
        Follow(*view, seconds);
    Show();
}

void CameraFollow::Fly(float seconds)
{
    shown = PoseInFlight(entryIndex);
    if (entryIndex >= kLastEntry) currentView = defaultView;
    entryIndex = std::min(entryIndex + kFrameRate * seconds, kLastEntry);
}

CameraSubjects CameraFollow::UpdateSubjects(float seconds)
{
    const float direction = facts.possessingSide < 0 ? 0 : static_cast<float>(facts.attackedEnds[facts.possessingSide]);
    possession += (direction - possession) * std::min(1.5f * seconds, 1.0f);
    holdTime = facts.userPlayer != kNobody && facts.userPlayer == steered ? holdTime + seconds : 0;
    steered = facts.userPlayer;
    // The match swaps the teams' ends as soon as a half is over, but nobody walks over before the next one.
    if (isNew || facts.isBallInPlay) attackedEnd = facts.attackedEnds[facts.userSide];
    const auto& screen = GetEngine().Get<stage::Graphics>();
    return {.settings = *this,
            .facts = facts,
            .ball = target->transform.Position(),
            .play = targetball->transform.Position(),
            .attackedEnd = static_cast<float>(attackedEnd),
            .possession = possession,
            .isSmallSided = IsSmallSided(),
            .aspect = std::min(16.0f / 9, float(screen.ScreenWidth()) / float(screen.ScreenHeight())),
            .base = base,
            .holdTime = holdTime,
            .bodyOf = findBody};
}

void CameraFollow::Follow(const CameraView& view, float seconds)
{
    const Vector3 play = targetball->transform.Position();
    isNew |= BallAverage::IsLeap(play - std::exchange(lastPlay, play), seconds);
    const CameraSubjects seen = UpdateSubjects(seconds);
    view.aim(seen, targetPose, isNew);
    if (std::exchange(isNew, false)) {
        shown = targetPose;
        return KeepBallInView(shown, seen);
    }
    const bool isClassic = view.type == CameraViewType::classic;
    float fieldOfView = targetPose.fieldOfView, widening = view.speed.fieldOfView;
    if (isClassic || view.type == CameraViewType::Verticalview) {
        if (zoomFrames > 0) fieldOfView *= kZoomed;
        zoomFrames = std::max(zoomFrames - kFrameRate * seconds, 0.0f);
    }
    constexpr float kOpening = 3; // fast, so that a ball or player that leaves the frame is soon back in it
    if (isClassic) widening = fieldOfView > shown.fieldOfView ? kOpening : FOVChangeSpeed;
    const auto share = [seconds](float speed) { return std::min(speed * seconds, 1.0f); };
    shown.position = shown.position + (targetPose.position - shown.position) * share(view.speed.position);
    shown.turn = Slerp(shown.turn, targetPose.turn, share(view.speed.turn));
    shown.fieldOfView += (fieldOfView - shown.fieldOfView) * share(widening);
    KeepBallInView(shown, seen);
}

void CameraFollow::Show() const
{
    Object().transform.SetLocalPosition(shown.position);
    Object().transform.SetLocalRotation(shown.turn);
    camera->fieldOfView = shown.fieldOfView;
    // During the flight and in the classic and dynamic views, the roof of the stand would be in the way. So the near
    // plane lies just in front of the pitch.
    using enum CameraViewType;
    constexpr Vector3 kTouchLine{0, 0, -35};
    const float toPitch = Dot(shown.turn * Vector3{0, 0, 1}, kTouchLine - shown.position);
    const bool isInStand = currentView == classic || currentView == dynamic;
    camera->near = currentView == entergame ? 0.8f * toPitch : isInStand ? 22.0f : 1.0f;
    camera->far = 260; // beyond the trees behind the far end
}

} // namespace drevan
