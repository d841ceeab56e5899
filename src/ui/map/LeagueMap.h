#pragma once

#include "engine/SceneObject.h"
#include "script/Value.h"
#include "stage/Camera.h"
#include "stage/Label.h"
#include "stage/screen/Image.h"

#include <vector>

namespace drevan {

/// A map in the 3D scene that tells scripts where it is tapped.
class TouchedMap : public engine::Component {
public:
    engine::Handle<stage::Camera> mapCamera;
    script::Function onClick; ///< gets the position that was hit and the object there

    static void Describe(auto& fields) { fields.Field("mapCamera", &TouchedMap::mapCamera); }

protected:
    /// Calls `onClick` if a tap hits something within `length` of the camera. `screenPoint` is in pixels from the
    /// bottom left of the screen.
    void Click(engine::Vector2 screenPoint, float length) const;
};

/// The league's cities, on a map that can be moved.
class LeagueBattle : public TouchedMap {
public:
    engine::Handle<engine::SceneObject> map;
    std::vector<engine::Handle<engine::SceneObject>> citys; ///< set and used by scripts only

    void SetMapPosition(float x, float z);
    void MoveMap(float dx, float dz);
    void ClickMap(engine::Vector2 screenPoint) const { Click(screenPoint, 10); }

    static void Describe(auto& fields)
    {
        TouchedMap::Describe(fields);
        fields.Field("map", &LeagueBattle::map);
    }
};

/// The parts of a city on the league's map, which scripts fill.
class LeagueBattleCity : public engine::Component {
public:
    using Link = engine::Handle<engine::SceneObject>;
    Link info;
    engine::Handle<stage::Image> icon; ///< the league's icon
    engine::Handle<stage::Label> leagueName, leagueNum;
    Link enemy, rich, carnival, rally;

    static void Describe(auto& fields)
    {
        fields.Field("info", &LeagueBattleCity::info)
            .Field("icon", &LeagueBattleCity::icon)
            .Field("leagueName", &LeagueBattleCity::leagueName)
            .Field("leagueNum", &LeagueBattleCity::leagueNum)
            .Field("enemy", &LeagueBattleCity::enemy)
            .Field("rich", &LeagueBattleCity::rich)
            .Field("carnival", &LeagueBattleCity::carnival)
            .Field("rally", &LeagueBattleCity::rally);
    }
};

/// A map on which a figure goes to where the user taps.
class LeagueMap : public TouchedMap {
public:
    engine::Handle<engine::SceneObject> player;

    void MovePlayer(engine::Vector2 screenPoint) const { Click(screenPoint, 100); }

    static void Describe(auto& fields)
    {
        TouchedMap::Describe(fields);
        fields.Field("player", &LeagueMap::player);
    }
};

} // namespace drevan
