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

/// A point of a path at which the arrow of a MapView's token turns.
class MapWayPoint : public engine::Component {
public:
    float angle = 0; ///< the arrow's new direction in degrees; 0 to keep the old one

    static void Describe(auto& fields) { fields.Field("angle", &MapWayPoint::angle); }
};

/// A flat map on a screen, on which a token walks along paths. A path is an object whose children are its points.
class MapView : public engine::Component {
public:
    using Link = engine::Handle<engine::SceneObject>;

    Link map;
    Link player;  ///< the token, with an arrow "Direction" and its picture "Image"
    Link npcView; ///< holds all other figures
    Link wayView; ///< holds the paths
    Link mask;    ///< an Image that covers the map at the end

    /// Sets the object that holds the paths, and lets the other figures bob up and down.
    void Init(engine::SceneObject* ways);
    /// Moves the token along a path, from point to point. At the end, type "1" lets the token vanish and "2" lets its
    /// picture pop up; both zoom in on the map, cover it and run `callback`. With any other type, the token just stops.
    void Goto(const std::string& wayName, const std::string& finishType, std::function<void()> callback);
    /// Does the same as Goto, and shows the token's arrow.
    void GoOutside(const std::string& wayName, const std::string& finishType, std::function<void()> callback);
    /// Moves the token along a path without stopping at its points. At the end the token vanishes (type "1") or its
    /// picture pops up ("2"), and `callback` runs; the map stays as it is. Does nothing for any other type.
    void TweenPath(const std::string& wayName, const std::string& finishType, std::function<void()> callback);
    /// Called when the token has reached a point.
    void Next();
    /// Lets the token take on the size of the next point while it moves there.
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
    /// Zooms in on the map.
    void Zoom(std::function<void()> onZoomed);
    void Finish();
    /// Lets the token's picture pop up and shake.
    void ShowToken(std::function<void()> onShown);

    std::vector<Link> wayPoint;
    size_t index = 0; ///< the point that the token walks to, or has just reached
    std::string finishType;
    std::function<void()> onEnd;
};

} // namespace drevan
