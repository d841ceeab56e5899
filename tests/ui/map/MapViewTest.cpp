/*
 * Sends a token along the paths of a small map and checks at set times where it is, how it looks
 * and whether the callback has run. The fixture builds the map below a canvas, renders once for
 * the layout and then gives the paths to MapView. A test starts a walk with a path's name and a
 * type, and lets time pass with Wait. Arrive makes callbacks that store a number, which tells the
 * walks apart. The last test does without this map and checks taps that go through a camera to a
 * script.
 */
#include "ui/map/MapView.h"
#include "stage/effects/Box.h"
#include "stage/Prefab.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"
#include "stage/StageScripts.h"
#include "ui/map/LeagueMap.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::SceneObject;

namespace {

struct MapViewTest : testing::Test, PanelStage {
    MapViewTest()
    {
        // Home leads 300 to the right and then 200 up to a point of half the scale, with a turn of
        // 90 degrees at the second point. Point has a single point and None has none, for the
        // short and the empty path.
        engine.resources.Add("Map", R"(
            <Object name="Map">
              <Widget size="1280 720"/><MapView map="Sheet" player="Token" npcView="People" mask="Mask"/>
              <Object name="Sheet"><Widget size="1280 720"/></Object>
              <Object name="People"><Object name="Ann"/></Object>
              <Object name="Ways">
                <Object name="Home" active="false">
                  <Object name="1" at="0 0"/>
                  <Object name="2" at="300 0"><MapWayPoint angle="90"/></Object>
                  <Object name="3" at="300 200" scale="0.5 0.5 0.5"/>
                </Object>
                <Object name="Point"><Object name="1" at="100 50"/></Object>
                <Object name="None"/>
              </Object>
              <Object name="Token" scale="1 1 1"><Object name="Direction" active="false"/><Object name="Image" scale="0 0 0"/></Object>
              <Object name="Mask"><Widget size="1280 720"/><Image colour="#00000000"/></Object>
            </Object>)");
        map = &engine.resources.Load<stage::Prefab>("Map")->Instantiate(&engine.scene.Create("Screen"));
        map->Parent()->AddComponent<stage::Canvas>();
        Render(); // lays out the map
        view = map->GetComponent<MapView>();
        view->Init(map->Find("Ways"));
    }
    engine::Vector3 TokenPosition() const { return map->Find("Token")->transform.LocalPosition(); }
    std::function<void()> Arrive(int number)
    {
        return [this, number] { arrived = number; };
    }

    SceneObject* map;
    MapView* view;
    int arrived = 0;
};

TEST_F(MapViewTest, ATokenWalksTurnsAndArrives)
{
    const SceneObject& token = *map->Find("Token");
    view->GoOutside("Home", "1", Arrive(1)); // with type 1 the token vanishes at the end
    Wait(0.2);                               // the token is at the first point from the start
    EXPECT_FALSE(map->Find("Ways/Home/1")->IsActive());
    Wait(1.4);
    // The waits add up: 1.6 seconds after the start the token is near the second point. Its scale
    // is still 1, as it shrinks only on the way to the third.
    EXPECT_NEAR(TokenPosition().x, 300, 15);
    EXPECT_EQ(token.transform.LocalScale().x, 1);
    Wait(0.6); // the arrow has turned
    EXPECT_NEAR(token.Find("Direction")->transform.LocalRotation().ToEuler().z, 90, 0.1);
    Wait(0.5); // the token is more than half-way up, and smaller
    EXPECT_NEAR(TokenPosition().y, 120, 20);
    // The scale falls from 1 to 0.5 along this stretch: at 120 of 200 it is 1 - 0.6 * 0.5 = 0.7.
    EXPECT_NEAR(token.transform.LocalScale().x, 0.7, 0.05);
    EXPECT_EQ(arrived, 0);
    Wait(1.2);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(token.transform.LocalScale().x, 0);
    Wait(0.4);
    // The mask is transparent in the prefab. After the arrival it turns opaque, while the map
    // grows to one and a half times its size.
    EXPECT_EQ(map->Find("Mask")->GetComponent<stage::Image>()->colour.alpha, 1);
    EXPECT_EQ(map->Find("Sheet")->transform.LocalScale().x, 1.5f);
}

TEST_F(MapViewTest, CentresTheMapOnTheTokenWithoutMovingIt)
{
    const SceneObject& sheet = *map->Find("Sheet");
    // The sheet's lower left corner in world space, while its pivot is still in the middle.
    const engine::Vector3 corner = sheet.transform.ToWorld({-640, -360, 0});
    view->Goto("Point", "3", Arrive(1));
    Wait(1);
    // The pivot has changed, so the layout must be made again before Area is read.
    Render();
    const auto& widget = *sheet.GetComponent<stage::Widget>();
    // The token's place, as a share of the map's size
    EXPECT_NEAR(widget.pivot->x, 0.578, 0.001);
    // The token is at (100, 50), counted from the sheet's middle: (640 + 100) / 1280 = 0.578 and
    // (360 + 50) / 720 = 0.569.
    EXPECT_NEAR(widget.pivot->y, 0.569, 0.001);
    // The corner's local coordinates depend on the pivot and have to be read anew. If the pivot
    // moved without a matching change of position, the sheet would shift by 100 and 50 units.
    const engine::Vector2 from = widget.Area().from;
    EXPECT_LT((sheet.transform.ToWorld({from.x, from.y, 0}) - corner).Length(), 0.01); // the map hasn't moved
    EXPECT_EQ(arrived, 0);                                                             // type 3 doesn't call back
}

TEST_F(MapViewTest, ANewWalkReplacesTheLastOne)
{
    view->Goto("Home", "1", Arrive(1));
    Wait(0.5);
    // An unknown path must not keep the next walk from starting.
    view->Goto("Unknown", "1", Arrive(2));
    view->TweenPath("Home", "2", Arrive(3)); // with type 2 the token's picture pops up at the end
    // Longer than the whole way takes, since the first test sees the callback within 3.9 seconds.
    Wait(5);
    EXPECT_EQ(arrived, 3);
    EXPECT_EQ(TokenPosition(), (engine::Vector3{300, 200, 0}));
    // The prefab gives this picture a scale of 0, so the 1 comes from the end of the walk.
    EXPECT_EQ(map->Find("Token/Image")->transform.LocalScale().x, 1);
    view->Goto("None", "2", Arrive(4)); // a path without points ends at once
    Wait(1.5);
    EXPECT_EQ(arrived, 4);
    view->HideNpc(*map->Find("People/Ann"));
    Wait(0.3);
    // Find also returns inactive objects, such as Home above, so an empty result means that Ann
    // has left the scene.
    EXPECT_FALSE(map->Find("People/Ann"));
}

TEST_F(MapViewTest, TapsHitOnlyNearObjects)
{
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    SceneObject& city = engine.scene.Create("City");
    city.AddComponent<stage::Box>();
    auto& league = engine.scene.Create("League").AddComponent<LeagueBattle>();
    auto& figures = engine.scene.Create("Figures").AddComponent<LeagueMap>();
    league.mapCamera = figures.mapCamera = &camera;
    // The script reads z from the place and name from the object, which needs both types
    // registered before the first hit.
    RegisterVector3(*scripts);
    RegisterSceneObject(*scripts);
    ASSERT_TRUE(scripts->Run("function Note(place, object) hits = (hits or '') .. object.name .. place.z .. ' ' end "
                             "function Hits() return hits end",
                             "test"));
    league.onClick = figures.onClick = scripts->FindFunction("Note");
    // The front of the box is half a unit nearer than its middle, so hits report 7.5 and 19.5. At
    // 8 both classes hit it, at 20 only one of them does, and the tap in the screen's corner
    // passes it by.
    for (const float far : {8.0f, 20.0f}) {
        city.transform.SetLocalPosition({0, 0, far});
        league.ClickMap({640, 360});
        figures.MovePlayer({640, 360});
        figures.MovePlayer({0, 0});
    }
    EXPECT_EQ(scripts->Call<std::string>("Hits"), "City7.5 City7.5 City19.5 ");
}

} // namespace
