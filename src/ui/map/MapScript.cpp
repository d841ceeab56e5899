/*
 * Makes the map components usable from scripts. The League classes hand their described fields
 * straight to their script class, while MapView's go through MapParts, which turns object handles
 * into transforms and back. Callbacks and further methods are then added one by one.
 */
#include "script/Class.h"
#include "stage/motion/Tween.h"
#include "ui/map/LeagueMap.h"
#include "ui/map/MapView.h"

namespace drevan {

namespace {

using engine::Transform;

engine::SceneObject* ObjectOf(const Transform* place) { return place ? &place->Object() : nullptr; }

/// Adds the parts of a MapView as script properties. Scripts get and set them as transforms, not as objects.
struct MapParts {
    script::Class<MapView>& map;

    // Has the name and the chainable result that MapView::Describe needs, so it can take the place
    // of the script class there. An empty part reads as null, and setting null empties the part.
    MapParts& Field(const char* name, MapView::Link MapView::*part)
    {
        map.Property(
            name, [part](const MapView& view) { return view.*part ? &(view.*part)->transform : nullptr; },
            [part](MapView& view, const Transform* place) { view.*part = ObjectOf(place); });
        return *this;
    }
};

} // namespace

void RegisterMapView(script::State& state)
{
    script::Class<MapView> map(state, "MapView");
    map.Base<engine::Component>();
    MapParts parts{map};
    MapView::Describe(parts);
    // Init takes an object but scripts pass a transform, hence the wrapper. Null stays null, which
    // leaves the view without paths.
    map.Function("Init", [](MapView& view, const Transform* ways) { view.Init(ObjectOf(ways)); })
        .Function("TweenPath", &MapView::TweenPath)
        .Function("GoOutside", &MapView::GoOutside)
        .Function("HideNpc", &MapView::HideNpc)
        .Function("Goto", &MapView::Goto)
        .Function("Next", &MapView::Next)
        .Function("Scale", &MapView::Scale);
}

void RegisterLeagueMap(script::State& state)
{
    script::Class<LeagueBattle> battle(state, "LeagueBattle");
    battle.Base<engine::Component>();
    LeagueBattle::Describe(battle);
    battle.Field("citys", &LeagueBattle::citys)
        .Field("onClick", &LeagueBattle::onClick)
        .Function("MoveMap", &LeagueBattle::MoveMap)
        .Function("SetMapPosition", &LeagueBattle::SetMapPosition)
        .Function("ClickMap", &LeagueBattle::ClickMap);

    script::Class<LeagueBattleCity> city(state, "LeagueBattleCity");
    city.Base<engine::Component>();
    LeagueBattleCity::Describe(city);

    script::Class<LeagueMap> map(state, "LeagueMap");
    map.Base<engine::Component>();
    LeagueMap::Describe(map);
    map.Field("onClick", &LeagueMap::onClick).Function("MovePlayer", &LeagueMap::MovePlayer);
}

} // namespace drevan
