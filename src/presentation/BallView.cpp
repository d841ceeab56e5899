/*
 * Shows the ball smoothly between the simulation's samples. PreparePutBuffers stores positions and
 * rotations with their time. Put draws the ball for the requested time, holds it at the boards if
 * need be and then aligns the effects with the movement that was really drawn.
 */
#include "presentation/BallView.h"

#include "data/GameDefines.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "match/ball/Ball.h"
#include "math/SQuaternion.h"
#include "presentation/TransformSync.h"
#include "stage/Prefab.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Vector3;

namespace {

engine::SceneObject& CreateBall(engine::SceneObject& parent)
{
    engine::SceneObject& ball = stage::AddPrefab(parent, "Stadium/Ball");
    ball.name = "Ball";
    ball.transform.SetLocalScale(GameDefines::kBallNormalScale);
    return ball;
}

} // namespace

BallView::BallView(engine::SceneObject& parent)
    : object(CreateBall(parent)), effectRoot(parent.GetScene().Create("EffectRoot", &object))
{
}

void BallView::PreparePutBuffers(const Ball& ball, uint64_t time)
{
    constexpr int64_t kLeap = 50000; // 5 m; no kick moves the ball further between two hand-overs
    // Without this, Put would show the ball sliding from the old place to the new one.
    if (IntVector3::Distance(ball.CurrentPos(), last) > kLeap) Forget();
    last = ball.CurrentPos();
    positions.Add(last, time);
    rotations.Add(ball.State().rotation, time);
}

void BallView::Forget()
{
    positions.Clear();
    rotations.Clear();
}

void BallView::Put(uint64_t time)
{
    TransformSync(object.transform, object.name)
        .Apply(positions.GetValue(time, 0).ToSVector3(), rotations.GetValue(time, 0).ToSQuaternion());
    object.transform.SetPosition(StoppedByBoards(object.transform.Position()));
    UpdateEffectRoot();
}

void BallView::UpdateEffectRoot()
{
    const Vector3 place = object.transform.Position(), back = lastPlace - place;
    // After a tiny movement the old direction is kept, since a vector near zero has no reliable
    // one.
    if (back.Length() > 0.01f) backward = engine::Quaternion::LookRotation(back);
    effectRoot.transform.SetRotation(backward); // so that effects don't roll with the ball
    constexpr float kFast = 25;                 // m/s
    const float seconds = object.GetScene().GetEngine().clock.UnscaledFrameTime();
    const float speed = seconds > 0 ? back.Length() / seconds : 0;
    // A movement of 0.25 m in 0.02 s is 12.5 m/s, which gives half the length.
    effectRoot.transform.SetLocalScale({1, 1, std::min(speed / kFast, 1.0f)});
    lastPlace = place;
}

Vector3 BallView::StoppedByBoards(Vector3 place)
{
    constexpr float kX = 58.8f, kZ = 38.8f, kHeight = 0.9f; // where the ball touches the boards, and their height
    const bool isInside = std::abs(place.x) <= kX && std::abs(place.z) <= kZ;
    // Once the ball has been outside above 0.9 m, it counts as over the boards until it is inside
    // again, so it may drop behind them. Otherwise a ball at x = 60 and a height of 0.5 is shown
    // at 58.8.
    isOverBoards = !isInside && (isOverBoards || place.y > kHeight);
    if (isInside || isOverBoards) return place;
    return {std::clamp(place.x, -kX, kX), place.y, std::clamp(place.z, -kZ, kZ)};
}

} // namespace drevan
