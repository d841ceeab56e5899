/*
 * Walks a token over a map with a chain of tweens, each started when the one before completes.
 * Goto stores the points, the finish type and the callback, then WalkOn and Next take turns until
 * the index runs past the last point and Arrive plays the ending. TweenPath is a separate, shorter
 * course that keeps its state in its own tween callbacks. Both call EndWalk first, so that tweens
 * of an earlier walk don't interfere with the new one.
 */
#include "ui/map/MapView.h"

#include "engine/Engine.h"
#include "stage/motion/Tween.h"
#include "stage/screen/Image.h"
#include "stage/screen/TouchEvent.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;
using stage::Ease;
using stage::Tween;

namespace {

// The first is for walks from point to point, the second for TweenPath. A leg of 300 units takes
// 1.5 s at 200.
constexpr float kWalkSpeed = 200, kPathSpeed = 150; ///< in units per second

// Keeps the order of the children, which is the order of the walk. Without a path the list is
// empty.
std::vector<engine::Handle<SceneObject>> PointsOf(const SceneObject* way)
{
    std::vector<engine::Handle<SceneObject>> points;
    if (way)
        for (const auto& point : way->Children())
            points.emplace_back(point.get());
    return points;
}

} // namespace

stage::Tweens& MapView::GetTweens() const { return GetEngine().Get<stage::Tweens>(); }

void MapView::Init(SceneObject* ways)
{
    wayView = ways;
    if (!npcView) return;
    for (const auto& npc : npcView->Children()) {
        // Each figure rises by 4 units in 0.7 s and sinks back. EndWalk leaves these tweens alone,
        // so the figures go on bobbing during and after a walk.
        Tween& tween = GetTweens().Move(*npc, npc->transform.LocalPosition() + Vector3{0, 4, 0}, 0.7f);
        tween.ease = Ease::InOutQuad;
        tween.loops = -1;
        tween.loop = stage::Loop::BackAndForth;
    }
}

void MapView::EndWalk()
{
    // Covers each object that a walk may animate. The callbacks of these tweens hold `this`, which
    // is why OnDestroy needs this too.
    for (const SceneObject* moved : {player.Get(), Part("Direction"), Part("Image"), map.Get(), mask.Get()})
        if (moved) GetTweens().EndAll(*moved);
}

void MapView::Goto(const std::string& wayName, const std::string& newFinishType, std::function<void()> callback)
{
    SceneObject* way = wayView ? wayView->Find(wayName) : nullptr;
    if (!way || !player) return;
    // Must come before the fields change, because a move that is still running would call Next and
    // advance the new index.
    EndWalk();
    wayPoint = PointsOf(way);
    way->SetActive(true);
    finishType = newFinishType;
    onEnd = std::move(callback);
    index = 0;
    // A path without points counts as walked at once. The first leg leaves the size of the token
    // as it is.
    wayPoint.empty() ? Arrive() : WalkOn(false);
}

void MapView::GoOutside(const std::string& wayName, const std::string& newFinishType, std::function<void()> callback)
{
    if (SceneObject* arrow = Part("Direction")) arrow->SetActive(true);
    Goto(wayName, newFinishType, std::move(callback));
}

void MapView::WalkOn(bool changesSize)
{
    const SceneObject* point = wayPoint[index].Get();
    // If the next point has gone, the walk stops here, without Arrive and without the callback.
    if (!point || !player) return;
    Tween& move = GetTweens().Move(*player, point->transform.LocalPosition(), 0);
    move.speed = kWalkSpeed;
    move.ease = Ease::Linear;
    // Scale takes over the duration of the move. The move is given a speed and no duration, so
    // scaling waits until it starts.
    if (changesSize) move.onStart = [this, &move] { Scale(move); };
    move.onComplete = [this] { Next(); };
}

void MapView::Scale(const Tween& move)
{
    const SceneObject* point = index < wayPoint.size() ? wayPoint[index].Get() : nullptr;
    if (!point || !player) return;
    // Covers all rounds of the move: 3 loops of 0.5 s give 1.5 s. The lower bound makes a negative
    // loop count work as one round.
    const float seconds = move.seconds * float(std::max(move.loops, 1));
    GetTweens().Scale(*player, point->transform.LocalScale(), seconds).ease = Ease::Linear;
}

void MapView::Next()
{
    if (index >= wayPoint.size()) return;
    SceneObject* reached = wayPoint[index].Get();
    if (reached) reached->SetActive(false);
    // With three points the index goes 0, 1, 2 and reaches 3 on arrival. It stays there, so a
    // further call returns at the top.
    if (++index >= wayPoint.size()) return Arrive();

    const auto* turn = reached ? reached->GetComponent<MapWayPoint>() : nullptr;
    SceneObject* arrow = Part("Direction");
    if (!turn || turn->angle == 0 || !arrow) return WalkOn(true);
    // The token stands still for the 0.5 s in which its arrow turns, and walks on afterwards.
    GetTweens().Turn(*arrow, engine::Quaternion::FromEuler({0, 0, turn->angle}), 0.5f).onComplete = [this] {
        WalkOn(true);
    };
}

void MapView::Arrive()
{
    if (!player) return;
    CentreMap();
    if (finishType == "1") {
        // Zooming and vanishing run side by side for 0.5 s. Finish hangs on the vanishing alone,
        // so it runs once.
        Zoom({});
        GetTweens().Scale(*player, {}, 0.5f).onComplete = [this] { Finish(); };
    } else if (finishType == "2") {
        // Here the steps follow each other: the picture pops up, the map zooms, then Finish runs.
        ShowToken([this] { Zoom([this] { Finish(); }); });
    }
}

/// Moves the pivot of the map to the token, so that zooming keeps the token in its place. The map itself doesn't move.
void MapView::CentreMap()
{
    const auto* own = Object().GetComponent<stage::Widget>();
    auto* sheet = map ? map->GetComponent<stage::Widget>() : nullptr;
    if (!own || !sheet) return;
    const Vector3 token = player->transform.LocalPosition();
    const Vector2 size = own->Area().Size();
    if (size.x <= 0 || size.y <= 0) return;
    // Turns the token's position, measured from the centre, into a fraction of the area. With a
    // width of 1000, x = 250 gives 0.75 and x = 0 gives 0.5.
    const Vector2 pivot{token.x / size.x + 0.5f, token.y / size.y + 0.5f};
    const Vector2 moved = sheet->Area().At(pivot); // from the old pivot
    sheet->pivot = pivot;
    const Vector3 scale = map->transform.LocalScale();
    // Makes up for the new pivot. The offset is in unscaled units, so an offset of 200 at scale
    // 1.5 moves the map by 300.
    map->transform.SetLocalPosition(map->transform.LocalPosition() + Vector3{moved.x * scale.x, moved.y * scale.y, 0});
}

void MapView::Zoom(std::function<void()> onZoomed)
{
    // The callback still runs without a map, otherwise the ending would stop here.
    if (!map) return stage::CallIfSet(onZoomed);
    GetTweens().Scale(*map, {1.5f, 1.5f, 1.5f}, 0.5f).onComplete = std::move(onZoomed);
}

void MapView::Finish()
{
    if (auto* cover = mask ? mask->GetComponent<stage::Image>() : nullptr)
        GetTweens()
            .Change([cover] { return cover->colour.alpha; }, [cover](float alpha) { cover->colour.alpha = alpha; },
                    1.0f, 0.3f)
            .SetTarget(*mask);
    // Runs as soon as the fade has started, not after its 0.3 s.
    stage::CallIfSet(onEnd);
}

void MapView::ShowToken(std::function<void()> onShown)
{
    SceneObject* picture = Part("Image");
    if (!picture) return stage::CallIfSet(onShown);
    Tween& grow = GetTweens().Scale(*picture, {1, 1, 1}, 0.15f);
    grow.ease = Ease::OutBack;
    // The picture grows for 0.15 s, rests for 0.1 s and shakes for 0.3 s, so `onShown` runs after
    // about 0.55 s.
    grow.onComplete = [this, picture, onShown = std::move(onShown)] {
        Tween& shake = GetTweens().Shake(*picture, {0, 0, 18}, 0.3f, 7);
        shake.delay = 0.1f;
        shake.onComplete = onShown;
    };
}

void MapView::TweenPath(const std::string& wayName, const std::string& newFinishType, std::function<void()> callback)
{
    const bool vanishes = newFinishType == "1";
    // Checked before EndWalk, so a call with another type leaves a running walk untouched.
    if (!wayView || !player || (!vanishes && newFinishType != "2")) return;
    EndWalk();
    std::vector<Vector3> points;
    for (const auto& point : PointsOf(wayView->Find(wayName)))
        points.push_back(point->transform.LocalPosition());
    Tween& path = GetTweens().MoveAlong(*player, std::move(points), 0);
    path.speed = kPathSpeed;
    path.ease = Ease::InOutSine;
    path.onComplete = [this, vanishes, callback = std::move(callback)] {
        if (vanishes)
            GetTweens().Scale(*player, {}, 0.5f).onComplete = callback;
        else
            ShowToken(callback);
    };
}

void MapView::HideNpc(SceneObject& npc)
{
    // The object is destroyed after it has shrunk. The callback refers to it, so it has to exist
    // until then.
    GetTweens().Scale(npc, {}, 0.2f).onComplete = [&npc] { npc.Destroy(); };
}

} // namespace drevan
