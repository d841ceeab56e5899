#pragma once

#include "engine/SceneObject.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan {

namespace stage {
class Tween;
class Tweens;
} // namespace stage

/// Where a token turns to once it has arrived.
class MapWayPoint : public engine::Component {
public:
    float angle = 0; ///< in degrees; with 0 it doesn't turn

    static void Describe(auto& fields) { fields.Field("angle", &MapWayPoint::angle); }
};

/// A flat map on a screen, on which a token walks to somewhere. A way is an object with its points as children.
class MapView : public engine::Component {
public:
    using Link = engine::Handle<engine::SceneObject>;

    Link map;
    Link player;  ///< the token, with an arrow "Direction" and its picture "Image"
    Link npcView; ///< holds all other figures
    Link wayView; ///< holds the ways
    Link mask;    ///< an Image that covers all at the end

    /// Lets the figures move up and down.
    void Init(engine::SceneObject* ways);
    /// Point by point. At the end type "1" lets the token vanish, "2" lets it appear; both draw near, cover all and
    /// call back. Any other just stops.
    void Goto(const std::string& wayName, const std::string& finishType, std::function<void()> callback);
    /// The same with the arrow.
    void GoOutside(const std::string& wayName, const std::string& finishType, std::function<void()> callback);
    /// All in one go, with nothing but the token at the end.
    void TweenPath(const std::string& wayName, const std::string& finishType, std::function<void()> callback);
    /// The token has arrived at a point.
    void Next();
    /// While it moves it takes the size of the next point.
    void Scale(const stage::Tween& move);
    void HideNpc(engine::SceneObject& npc);

    static void Describe(auto& fields)
    {
        fields.Field("map", &MapView::map)
            .Field("player", &MapView::player)
            .Field("npcView", &MapView::npcView)
            .Field("wayView", &MapView::wayView)
            .Field("mask", &MapView::mask);
    }

protected:
    void OnDestroy() override { EndWalk(); }

private:
    stage::Tweens& GetTweens() const;
    engine::SceneObject* Part(std::string_view name) const { return player ? player->Find(name) : nullptr; }
    void EndWalk();
    void WalkOn(bool changesSize);
    void Arrive();
    void CentreMap();
    /// Draws near, and then covers all.
    void Zoom(std::function<void()> onZoomed);
    void Finish();
    /// The token's picture pops up and shakes.
    void ShowToken(std::function<void()> onShown);

    std::vector<Link> wayPoint;
    size_t index = 0; ///< of the point that the token walks to, or has reached
    std::string finishType;
    std::function<void()> onEnd;
};

} // namespace drevan
