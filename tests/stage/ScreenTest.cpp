/*
 * Drives the widgets of the stage through simulated touches, keys and typed text, then checks
 * their state, their callbacks or a rendered picture. Most tests share a fixture, which builds one
 * screen from markup and fills its list with 100 rows. Input is queued on the engine and takes
 * effect when a frame runs, so the tests alternate between input and frames. Places are pixels of
 * a 1280 by 720 screen, with y counted upward, so a touch can be aimed at a widget found by its
 * path. The last test uses a small stage of its own for the debug overlay.
 */
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "Folders.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/ButtonMenu.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/DebugScreen.h"
#include "stage/screen/DragDrop.h"
#include "stage/screen/List.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Slider.h"
#include "stage/screen/SwipeArea.h"
#include "stage/screen/TextField.h"
#include "stage/screen/TouchArea.h"
#include "stage/screen/TouchShape.h"
#include "stage/screen/Tree.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "stage/StageScripts.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>
#include <limits>
#include <random>

using namespace drevan;
using namespace drevan::stage;
using engine::SceneObject;
using engine::Vector2;

namespace {

// The tests depend on this layout. Key navigation follows the positions of the buttons, the paths
// are spelled out in the tests, and starting values such as the slider's 60 are part of expected
// results. Moving or renaming an object here can therefore break a test that never mentions the
// layout, and changes the reference pictures too.
constexpr const char* kScreen = R"(
<Object name="Screen">
  <Widget anchor="0 0" anchorTo="1 1" size="0 0"/>
  <Image colour="#0f282d"/>
  <Object name="Buttons" at="32 -32">
    <Widget anchor="0 1" size="0 0"/>
    <Object name="Go" prefab="ui://Common/MainButton"><Widget pivot="0 1"/><Button title="Confirm"/></Object>
    <Object name="Chinese" prefab="ui://Common/Button" at="216 0"><Widget pivot="0 1"/><Button title="开始比赛"/></Object>
    <Object name="Korean" prefab="ui://Common/Button" at="432 0">
      <Widget pivot="0 1"/><Button title="경기 시작" isUsable="false"/>
    </Object>
    <Object name="Long" prefab="ui://Common/Button" at="0 -80">
      <Widget pivot="0 1"/><Button title="More than there is room for, really"/>
    </Object>
    <Object name="Tab" prefab="ui://Common/Tab" at="216 -80"><Widget pivot="0 1"/><Button title="Line-up" isOn="true"/></Object>
    <Object name="Tab2" prefab="ui://Common/Tab" at="352 -80"><Widget pivot="0 1"/><Button title="Tactics"/></Object>
    <Object name="Name" prefab="ui://Common/TextField" at="0 -168"><Widget pivot="0 1"/><TextField hint="Search a player"/></Object>
    <Object name="Toggle" prefab="ui://Common/Toggle" at="0 -248"><Widget pivot="0 1"/><Button isOn="true"/></Object>
    <Object name="Tick" prefab="ui://Common/Tick" at="96 -248"><Widget pivot="0 1"/></Object>
    <Object name="Slider" prefab="ui://Common/Slider" at="160 -248"><Widget pivot="0 1"/><Slider value="60"/></Object>
    <Object name="Clock" at="440 -236">
      <Widget pivot="0 1" size="64 64"/><Image sprite="ui://Common/slider-knob" fill="0.7" fillFrom="Clockwise"/>
    </Object>
    <Object name="Shape" at="560 -268">
      <Shape points="-30 -30, 30 -30, 30 30, -30 30" colours="#5bb8ff #5bb8ff #ee7ca6 #ee7ca6"/>
      <Object><Shape points="-20 0, 0 16, 20 -10" line="6" hasRoundEnds="true"/></Object>
    </Object>
    <Object name="Blurred" at="640 -240">
      <Widget pivot="0 1" size="64 64"/><Label text="Blur" font="Black" size="28"/>
      <Object><Widget anchor="0.5 0" anchorTo="1 1" size="0 0"/><Blur reach="6"/></Object>
    </Object>
    <Object name="Half" at="672 -80"><Widget pivot="0 1" size="36 40"/><Image sprite="ui://Common/toggle-on" from="0.5 0"/></Object>
    <Object name="Progress" prefab="ui://Common/Progress" at="0 -312"><Widget pivot="0 1"/><Slider value="35"/></Object>
    <Object name="Coloured" at="300 -168">
      <Widget pivot="0 1" size="300 64"/>
      <Label text="[color=#ffd23f]Yellow[/color] and [color=#ffffff,#5bb8ff]both[/color]&#10;ends" size="26"
             outline="2" outlineColour="#000000" across="Start"/>
    </Object>
  </Object>
  <Object name="Window" prefab="ui://Common/Window" at="-32 -32">
    <Widget anchor="1 1" size="496 420"/>
    <Object name="Title" at="32 -24">
      <Widget anchor="0 1" size="300 48"/><Label text="Notices" font="Black" size="30" across="Start"/>
    </Object>
    <Object name="Notices" prefab="ui://Common/ScrollView" at="32 32"><Widget anchor="0 0"/></Object>
  </Object>
  <Object name="Text" at="32 32">
    <Widget anchor="0 0" size="600 200"/>
    <Label wraps="true" across="Start" down="End" size="22" colour="#b4c8c6" rowHeight="1.4"
           text="Yellow means you, or go on. 今天晚上在港口球场进行的比赛已经准备好了。 오늘 밤 항구 경기장에서 경기가 열립니다. Всё готово."/>
  </Object>
</Object>)";

// Holds a stage with the screen already built and its list filled. The test framework constructs a
// new fixture for each test, so a test may change or destroy objects without affecting the next.
class ScreenTest : public testing::Test {
protected:
    ScreenTest()
    {
        common = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/canvas_common.morva3d");
        if (common) engine.Get<UiPackages>().Add(*common, "common_ui.bytes");
        engine.resources.Add("Screen", kScreen);
        SceneObject& canvas = stage.Add<Canvas>("Canvas", {}).Object();
        screen = &engine.resources.Load<Prefab>("Screen")->Instantiate(&canvas);
        list = &screen->Find("Window/Notices/content")->AddComponent<List>();
        list->item = engine.Get<UiPackages>().Load<Prefab>("ui://common/ROW");
        list->count = 100;
        list->selected = 1;
        list->onShow = [](int index, SceneObject& row) {
            row.Find("text")->GetComponent<Label>()->text = "Notice " + std::to_string(index);
        };
        // The list makes its row objects while frames run. Without these, ObjectOf would have no
        // rows to return at the start of a test.
        Frames(2);
    }
    void Frames(int count)
    {
        // Counts down before comparing, so 2 runs two frames, while zero or a negative count runs
        // none.
        while (--count >= 0)
            engine.Frame(0.02);
    }
    /// Returns the centre of a widget, in pixels of the screen.
    Vector2 PlaceOf(const SceneObject& object) const
    {
        // Takes the middle of the widget's area in its own coordinates, then moves it into the
        // world. The world's origin is the middle of the screen, so half of 1280 and half of 720
        // are added: a widget centred at (0, 0) gives (640, 360). The result is right just for a
        // screen of that size.
        const Vector2 middle = object.GetComponent<Widget>()->Area().At({0.5f, 0.5f});
        const engine::Vector3 place = object.transform.WorldMatrix() * engine::Vector3{middle.x, middle.y, 0};
        return {place.x + 640, place.y + 360};
    }
    Vector2 PlaceOf(const char* path) const { return PlaceOf(*screen->Find(path)); }
    template <class T>
    T& Get(const char* path) const
    {
        // The object and its component must both exist, as neither pointer is checked before it is
        // used.
        return *screen->Find(path)->GetComponent<T>();
    }
    void Drag(Vector2 from, Vector2 movement)
    {
        // Each step gets a frame of its own, so that widgets see a press, a movement and a release
        // one after the other. The movement is a single jump, and the whole gesture takes 0.06
        // seconds. Finger 1 is used, so a test that holds another finger down needs a different
        // number.
        engine.input.BeginTouch(1, from);
        engine.Frame(0.02);
        engine.input.MoveTouch(1, from + movement);
        engine.Frame(0.02);
        engine.input.EndTouch(1);
        engine.Frame(0.02);
    }
    // A drag without movement, so it goes through the same three frames and counts as a click.
    void Tap(Vector2 place) { Drag(place, {}); }

    // The stage comes first because the engine reference below is bound to its member. Members are
    // destroyed in reverse order, so the package goes before the stage.
    TestStage stage;
    engine::Engine& engine = stage.engine;
    std::unique_ptr<engine::AssetPackage> common;
    // The screen and the list belong to the scene. These pointers own nothing and are valid as
    // long as the objects exist.
    SceneObject* screen = nullptr;
    List* list = nullptr;
};

} // namespace

TEST_F(ScreenTest, ShowsEveryWidgetAtAnyWidth)
{
    // The draw calls are read between the two renders, so the limit applies to the 1280 pixel
    // picture. It guards the batching of widgets. The wider picture then shows whether anchored
    // parts follow the edges: the buttons hang on the left one and the window on the right.
    EXPECT_TRUE(LooksLike(stage.Render(1280, 720), "widgets"));
    EXPECT_LT(engine.Get<Graphics>().DrawCalls(), 20);
    EXPECT_TRUE(LooksLike(stage.Render(1560, 720), "widgets-wide"));
}

// Builds the same prefab on two canvases that differ in the direction of y alone, and compares the
// pictures with each other instead of with a stored one. The prefab mixes a scrolled list, aligned
// text, a partly filled image and a blur, where a wrong sign would show.
TEST_F(ScreenTest, LooksTheSameWithYDownward)
{
    engine.resources.Add("Same", R"(
        <Object name="Same">
          <Widget size="900 400" anchor="0.5 0.5"/><Image sprite="ui://Common/window"/>
          <Object name="Names" prefab="ui://Common/ScrollView" at="-200 0"><Widget anchor="0.5 0.5"/></Object>
          <Object prefab="ui://Common/MainButton" at="160 0"><Widget anchor="0.5 0.5"/><Button title="Confirm"/></Object>
          <Object at="340 0">
            <Widget size="120 200" anchor="0.5 0.5"/>
            <Label text="Two&#10;rows" down="Start" across="End" outline="2" colour="#ffffff" colourBelow="#5bb8ff"/>
            <Object><Widget size="64 64" anchor="0.5 0.5"/><Image sprite="ui://Common/icon-shirt" fill="0.7" fillFrom="Top"/></Object>
            <Object><Widget size="90 20" anchor="0.5 0.5"/><Blur reach="4"/></Object>
          </Object>
        </Object>)");
    const auto look = [&](bool isDownward) {
        SceneObject& canvas = engine.scene.Create("Other");
        canvas.AddComponent<Canvas>().isDownward = isDownward;
        // Puts this canvas above the fixture's screen, which stays in the scene and is the same in
        // both pictures.
        canvas.GetComponent<Canvas>()->order = 1;
        SceneObject& same = engine.resources.Load<Prefab>("Same")->Instantiate(&canvas);
        auto& names = same.Find("Names/content")->AddComponent<List>();
        names.item = list->item;
        names.count = 20;
        Frames(2);
        // Scrolls after the rows have been laid out, so that the offset of a scrolled list is
        // compared too, and not just its starting position.
        names.ScrollTo(3);
        Frames(2);
        engine::Picture picture = stage.Render(1280, 720);
        // The canvas has to be gone before the next call, or both versions would be in the second
        // picture. The frame completes the removal.
        canvas.Destroy();
        engine.Frame(0.02);
        return picture;
    };
    // The declarations are evaluated from left to right, so the upward canvas is built, rendered
    // and removed before the downward one.
    const engine::Picture up = look(false), down = look(true);
    int differences = 0;
    for (int y = 0; y < 720; ++y)
        for (int x = 0; x < 1280; ++x)
            differences += !AreClose(up.Pixel(x, y), down.Pixel(x, y));
    // Each pixel may differ by the tolerance of AreClose, but none of the 921600 may exceed it.
    EXPECT_EQ(differences, 0);
}

TEST_F(ScreenTest, ReportsTouchesToWidgets)
{
    int clicks = 0;
    // Both buttons add to one counter, so the single click expected below also proves that the
    // disabled button and the drag added nothing.
    Get<Button>("Buttons/Go").onClick = Get<Button>("Buttons/Korean").onClick = [&] { ++clicks; };
    Tap(PlaceOf("Buttons/Go"));
    EXPECT_EQ(engine.Get<Pointer>().Selected(), screen->Find("Buttons/Go"));
    Tap(PlaceOf("Buttons/Korean")); // is disabled
    // The finger is lifted 200 pixels above the place where it pressed, away from the button, so
    // this must not count as a click.
    Drag(PlaceOf("Buttons/Go"), {0, 200});
    EXPECT_EQ(clicks, 1);

    Tap(PlaceOf("Buttons/Tick"));
    EXPECT_TRUE(Get<Button>("Buttons/Tick").isOn);

    auto& slider = Get<Slider>("Buttons/Slider");
    // The value starts at 60. With a step of 10 the drag has to end on a multiple of ten, which
    // makes the exact comparison with 70 possible without knowing how many pixels one unit takes.
    slider.step = 10;
    Drag(PlaceOf("Buttons/Slider"), {50, 0});
    EXPECT_EQ(slider.value, 70);
    engine.input.BeginTouch(2, PlaceOf("Buttons/Slider/knob"));
    engine.Frame(0.02);
    EXPECT_TRUE(slider.IsHeld());
    engine.input.EndTouch(2);
    engine.Frame(0.02);
    EXPECT_FALSE(slider.IsHeld());

    // A widget is released when it can't be touched any more.
    auto& area = screen->Find("Buttons/Tab")->AddComponent<TouchArea>();
    std::string events;
    area.onPress = [&](TouchEvent&) { events += "press "; };
    area.onRelease = [&](TouchEvent&) { events += "release "; };
    area.onClick = [&](TouchEvent&) { events += "click "; };
    area.onEnter = [&] { events += "enter "; };
    area.onLeave = [&] { events += "leave "; };
    engine.input.BeginTouch(2, PlaceOf("Buttons/Tab"));
    engine.Frame(0.02);
    // Switches off touches for the parent while the finger still rests on the tab. The tab must
    // notice this through its ancestor and let go in the next frame.
    screen->Find("Buttons")->GetComponent<Widget>()->touchable = false;
    engine.Frame(0.02);
    engine.input.EndTouch(2);
    engine.Frame(0.02);
    // There is no click, because the press was broken off, and lifting the finger afterwards adds
    // no second release.
    EXPECT_EQ(events, "press enter release leave ");
}

TEST_F(ScreenTest, KeysSelectAndClickButtons)
{
    SceneObject& buttons = *screen->Find("Buttons");
    std::string clicked;
    // Each handler copies the name, because the loop variable has changed by the time a key is
    // pressed. The names are appended, so the final string shows the order of the clicks as well
    // as their number.
    for (const char* name : {"Go", "Chinese", "Long"})
        buttons.Find(name)->GetComponent<Button>()->onClick = [&clicked, name] { clicked += name; };
    buttons.AddComponent<ButtonMenu>();
    const auto press = [&](const char* key) {
        engine.input.Press(key);
        engine.Frame(0.02);
        engine.input.Release(key);
        engine.Frame(0.02);
    };
    // The menu needs a frame to place its Focus object, which isn't part of the markup. It starts
    // at the first button.
    engine.Frame(0.02);
    EXPECT_EQ(PlaceOf("Buttons/Focus"), PlaceOf("Buttons/Go"));
    press("Return");
    press("Down"); // to "Long": the buttons before it in the tree are beside "Go"
    press("Return");
    press("Down");
    press("Return"); // a text field
    // Return has started editing, so Space arrives together with typed text and must neither click
    // nor leave the field.
    engine.input.typed = "A b";
    press("Space");
    EXPECT_EQ(Get<TextField>("Buttons/Name").text, "A b");
    // The caret goes from the end of "A b" to the place behind "A". Typing gives "Aé b", Left and
    // Right step over the é and back, and the backspace removes it before "!" is inserted. As é
    // takes two bytes in UTF-8, caret and backspace have to work in whole characters.
    press("Left");
    press("Left");
    engine.input.typed = "é";
    engine.Frame(0.02);
    press("Left");
    press("Right");
    engine.input.typed = "\b!";
    engine.Frame(0.02);
    EXPECT_EQ(Get<TextField>("Buttons/Name").text, "A! b");
    press("Up");
    // Adds the first "Chinese" to the string. A touch hides the focus but still moves it, so the
    // Space below clicks the same button a second time.
    Tap(PlaceOf("Buttons/Chinese"));
    EXPECT_FALSE(buttons.Find("Focus")->IsActive());
    press("Down"); // shows the focus without moving it
    EXPECT_EQ(PlaceOf("Buttons/Focus"), PlaceOf("Buttons/Chinese"));
    press("Space");
    Tap(PlaceOf("Buttons/Name")); // a text field, which keeps the keys for itself
    press("Return");
    EXPECT_EQ(clicked, "GoLongChineseChinese");
}

TEST_F(ScreenTest, KeysChangeValues)
{
    engine.resources.Add("Settings", R"(
        <Object name="Settings">
          <ButtonMenu/>
          <Object name="Row"><Widget/><FocusArea/><Object name="Volume" prefab="ui://Common/Slider"><Slider value="50"/></Object></Object>
          <Object name="Level" prefab="ui://Common/Selector" at="0 -100"><Selector options="Easy Usual Hard"/></Object>
          <Object name="Music" prefab="ui://Common/Toggle" at="300 -300"/>
        </Object>)");
    // No frame runs before the first key, so the menu has to handle a key in the very frame in
    // which it starts.
    const SceneObject& settings = engine.resources.Load<Prefab>("Settings")->Instantiate(screen);
    const auto press = [&](std::initializer_list<const char*> keys) {
        for (const char* key : keys) {
            // There is no frame after the release. For two equal keys in a row, the release and
            // the next press therefore fall into the same frame, and must still count as two
            // presses.
            engine.input.Press(key);
            engine.Frame(0.02);
            engine.input.Release(key);
        }
    };
    // The slider goes from 50 to 55, 60 and back to 55. Down then moves to the selector, where
    // Left wraps from the first option, "Easy", to the last, "Hard". Return steps forward and
    // wraps the other way.
    press({"Right", "Right", "Left", "Down", "Left"});
    EXPECT_EQ(settings.Find("Row/Volume")->GetComponent<Slider>()->value, 55);
    const SceneObject& level = *settings.Find("Level");
    EXPECT_EQ(level.Find("text")->GetComponent<Label>()->text, "Hard");
    press({"Return"});
    EXPECT_EQ(level.Find("text")->GetComponent<Label>()->text, "Easy");
    std::string switched;
    settings.Find("Music")->GetComponent<Button>()->onSwitch = [&](bool on) { switched += on ? "on " : "off "; };
    // Left and Right set the toggle instead of flipping it. It is off at first, so Left does
    // nothing, the first Right switches it on, the second changes nothing and the last Left
    // switches it off: two events from four keys.
    press({"Down", "Left", "Right", "Right", "Left"}); // no item lies straight below
    EXPECT_EQ(switched, "on off ");
    press({"Up", "Up"});
    EXPECT_EQ(PlaceOf(*settings.Find("Focus")), PlaceOf(*settings.Find("Row")));

    SceneObject& window = stage.Add<Canvas>("Window", {}).Object(); // covers the settings
    window.GetComponent<Canvas>()->order = 1;
    window.AddComponent<ButtonMenu>();
    // This key belongs to the menu on the upper canvas. The slider must stay at 55, so that the
    // one Right after the window is gone makes it 60; had both keys arrived, it would be 65.
    press({"Right"});
    window.Destroy();
    engine.Frame(0.02);
    press({"Right"});
    EXPECT_EQ(settings.Find("Row/Volume")->GetComponent<Slider>()->value, 60);
}

TEST_F(ScreenTest, TypesIntoTheFocusedField)
{
    auto& field = Get<TextField>("Buttons/Name");
    // The limit counts characters, not bytes: "Vär" fits although it takes four bytes in UTF-8,
    // and "ga" is then refused.
    field.most = 3;
    // Nothing has the focus yet, so this text must be dropped, not kept for the field that is
    // tapped next.
    engine.input.typed = "nobody";
    engine.Frame(0.02);
    Tap(PlaceOf("Buttons/Name"));
    engine.input.typed = "Vär";
    engine.Frame(0.02);
    engine.input.typed = "ga";
    engine.Frame(0.02);
    EXPECT_EQ(field.text, "Vär");
    engine.input.typed = "\b\b";
    engine.Frame(0.02);
    EXPECT_EQ(field.text, "V");
    bool isDone = false;
    field.onDone = [&] { isDone = true; };
    // A line break ends the input: it calls onDone and takes the selection away from the field.
    engine.input.typed = "\n";
    engine.Frame(0.02);
    EXPECT_TRUE(isDone);
    EXPECT_EQ(engine.Get<Pointer>().Selected(), nullptr);
}

TEST_F(ScreenTest, ScrollsAListWithObjectsForVisibleItemsOnly)
{
    int clicked = -1, ends = 0;
    list->onClickItem = [&](int index) { clicked = index; };
    auto& view = *screen->Find("Window/Notices")->GetComponent<ScrollView>();
    view.onEnd = [&] { ++ends; };
    // The list follows the finger for 128 pixels and may already glide further, hence the
    // inequality.
    Drag(PlaceOf(*list->ObjectOf(2)), {0, 128}); // a drag, not a click
    EXPECT_EQ(clicked, -1);
    EXPECT_GE(view.position, 128);
    // Ten seconds are enough for the glide to stop. The position is then at rest and can serve as
    // the base for the exact comparison below.
    for (int i = 0; i < 100; ++i)
        engine.Frame(0.1);
    const float flown = view.position;
    EXPECT_GT(flown, 200);
    engine.input.BeginTouch(1, PlaceOf("Window/Notices"));
    engine.Frame(0.02);
    engine.input.MoveTouch(1, PlaceOf("Window/Notices") + Vector2{0, 64});
    // Resting the finger lets its speed fall to zero, so the list doesn't glide after the release
    // and moves by exactly 64.
    Frames(10); // the finger stays there
    engine.input.EndTouch(1);
    Frames(10);
    EXPECT_EQ(view.position, flown + 64);
    list->ScrollTo(40);
    Frames(2);
    // Row 2 is far above the visible part after the jump to row 40, so it has no object. Fewer
    // than 15 objects serve all 100 rows, and ObjectOf returns null for the rest; check it before
    // use.
    EXPECT_EQ(list->ObjectOf(2), nullptr);
    EXPECT_LT(list->Object().Children().size(), 15u);
    Tap(PlaceOf(*list->ObjectOf(42)));
    EXPECT_EQ(clicked, 42);
    EXPECT_TRUE(list->ObjectOf(42)->GetComponent<Button>()->isOn);
    EXPECT_EQ(ends, 0);
    // Reaching the last row reports the end once. The earlier drags and the jump to row 40 didn't
    // come that far.
    list->ScrollTo(99);
    engine.Frame(0.02);
    EXPECT_EQ(ends, 1);

    // Even rows are 30 high and odd rows 100. Rows 0 to 10 hold six even and five odd ones, 180 +
    // 500 = 680. Row 12 starts below row 11, at 680 + 100 = 780, which is negative because y
    // points upward.
    list->onMeasure = [](int index) { return index % 2 ? 100.0f : 30.0f; };
    list->Refresh();
    list->ScrollTo(11);
    Frames(2);
    EXPECT_EQ(view.position, 680); // the height of the rows 0 to 10
    EXPECT_EQ(list->ObjectOf(10), nullptr);
    EXPECT_EQ(list->ObjectOf(12)->transform.LocalPosition().y, -780);
    EXPECT_EQ(list->ObjectOf(12)->GetComponent<Widget>()->Area().Size().y, 30);

    for (const auto& row : list->Object().Children())
        row->Destroy(); // as scripts may do, even with hidden rows
    // The list has to notice that its rows are gone and make new ones, without losing its scroll
    // position or the measured heights.
    Frames(2);
    ASSERT_TRUE(list->ObjectOf(12));
    EXPECT_EQ(list->ObjectOf(12)->transform.LocalPosition().y, -780);
}

TEST_F(ScreenTest, LetsKeysReachTheEndOfAListAndOfAText)
{
    SceneObject& window = *screen->Find("Window");
    window.AddComponent<ButtonMenu>();
    auto& view = *window.Find("Notices")->GetComponent<ScrollView>();
    const auto press = [&](const char* key, int times) {
        while (--times >= 0) {
            engine.input.Press(key);
            engine.Frame(0.02);
            engine.input.Release(key);
            engine.Frame(0.02);
        }
    };
    // From row 0 it takes 99 steps to the last of 100 rows. Most of them have no object at first,
    // so the list has to scroll along and create them as the selection moves.
    press("Down", 99);
    EXPECT_EQ(list->IndexOf(*engine.Get<Pointer>().Selected()), 99);
    press("Up", 99);
    EXPECT_EQ(view.position, 0);

    engine.input.wheel = -1;
    view.position = 30;
    engine.Frame(0.02);
    EXPECT_FALSE(window.Find("Focus")->IsActive()); // it isn't clipped, and would stick out of the list
    // As after a tap, the first key brings the hidden focus back without moving it. Its row is the
    // first, so the view returns from 30 to 0.
    press("Down", 1);
    EXPECT_EQ(view.position, 0);

    // With no usable button left in the list there is nothing to select, and the keys have to
    // scroll the view itself, as they would for a long text.
    list->onShow = [](int, SceneObject& row) { row.GetComponent<Button>()->isUsable = false; };
    list->Refresh();
    Frames(2);
    press("Down", 2);
    const float page = view.position;
    EXPECT_GT(page, 200);
    press("Up", 1);
    EXPECT_LT(view.position, page);
    press("Down", 99);
    EXPECT_TRUE(view.IsAtEnd());
}

TEST_F(ScreenTest, ShowsTheObjectsOfAPage)
{
    // Part has a Pages of its own, which its child Own follows. Outer names "whole" instead, and
    // so looks past the nearer Pages to the one at the root.
    engine.resources.Add("Looks", R"(
        <Object name="Looks">
          <Pages name="whole" selected="1"/>
          <Object name="First"><OnPages pages="0"/></Object>
          <Object name="Last"><OnPages pages="1 2"/></Object>
          <Object name="Part">
            <Pages/>
            <Object name="Own"><OnPages pages="1"/></Object>
            <Object name="Outer"><OnPages of="whole" pages="2"/></Object>
          </Object>
        </Object>)");
    SceneObject& looks = engine.resources.Load<Prefab>("Looks")->Instantiate(screen);
    const auto shown = [&] {
        std::string names;
        for (const char* path : {"First", "Last", "Part/Own", "Part/Outer"})
            if (looks.Find(path)->IsActive()) names += std::string(path) + " ";
        return names;
    };
    // No frames run in this test: instantiating the prefab and calling Select have to switch the
    // objects at once.
    EXPECT_EQ(shown(), "Last ");
    looks.GetComponent<Pages>()->Select(2);
    EXPECT_EQ(shown(), "Last Part/Outer ");
    // Page 1 of the inner Pages shows Own but not Last, which follows the outer one. The two
    // selections are independent.
    looks.Find("Part")->GetComponent<Pages>()->Select(1);
    looks.GetComponent<Pages>()->Select(0);
    EXPECT_EQ(shown(), "First Part/Own ");
}

TEST_F(ScreenTest, OpensAndClosesTheNodesOfATree)
{
    auto& tree = list->Object().AddComponent<Tree>();
    // The last value of each node says whether it is open. Both top nodes start closed, so the
    // tree lowers the list's count from 100 to 2.
    tree.nodes = {{"Packages", {{"Common", {}, false}, {"Match", {}, false}}, false}, {"Panels", {}, false}};
    tree.onShow = [](const Tree::Node& node, SceneObject& row) {
        row.Find("text")->GetComponent<Label>()->text = node.text;
    };
    std::string clicked;
    tree.onClickNode = [&](const Tree::Node& node) { clicked = node.text; };
    Frames(2);
    EXPECT_EQ(list->count, 2);
    // Opening the first node puts its two children between the top nodes: Packages, Common, Match,
    // Panels. That makes four rows, with "Match" in row 2, moved to the right by one indent.
    Tap(PlaceOf(*list->ObjectOf(0)));
    EXPECT_EQ(list->count, 4);
    Tap(PlaceOf(*list->ObjectOf(2)));
    EXPECT_EQ(clicked, "Match");
    EXPECT_EQ(list->ObjectOf(2)->transform.LocalPosition().x, tree.indent);
    Tap(PlaceOf(*list->ObjectOf(0)));
    EXPECT_EQ(list->count, 2);
}

TEST_F(ScreenTest, TouchesRespectStateAndShape)
{
    // Asks directly what lies under a point, given as an offset from the middle of the button. No
    // frame runs in between, so changes of shape and alpha must count at once.
    const auto at = [&](Vector2 off) { return engine.Get<Pointer>().At(PlaceOf("Buttons/Go") + off); };
    SceneObject& go = *screen->Find("Buttons/Go");
    EXPECT_EQ(at({90, 25}), &go);
    // For a button as large as the triangle's bounds, the middle is (100, -32). The offset (90,
    // 25) is then (190, -7), beside the slanted edge, and falls through to the screen behind. The
    // offset (0, 25) is (100, -7), just below the tip, and still hits.
    go.AddComponent<TouchShape>().points = {{0, -64}, {200, -64}, {100, 0}}; // from the button's top left corner
    EXPECT_EQ(at({90, 25}), screen);
    EXPECT_EQ(at({0, 25}), &go);

    auto& group = *screen->Find("Buttons")->GetComponent<Widget>();
    // A group that is fully transparent takes no touches, and neither do its children unless they
    // are free of it.
    group.alpha = 0;
    EXPECT_EQ(at({}), screen);
    go.GetComponent<Widget>()->isFree = true; // ignores the group's alpha
    EXPECT_EQ(at({}), &go);
}

TEST_F(ScreenTest, SupportsDragAndDropAndSwipes)
{
    auto& shelf = screen->Find("Window")->AddComponent<TouchArea>();
    std::string dropped;
    shelf.onDrop = [&](const script::Value& value) { dropped = value.As<std::string>(); };
    auto& drag = engine.Get<DragDrop>();
    // The finger must be down before the drag starts, as the drag is bound to it by its number.
    // The agent, the object which shows the picture, has to stay centred on the finger and
    // disappear once it is lifted.
    const auto dragShirt = [&](Vector2 to) {
        engine.input.BeginTouch(3, PlaceOf("Buttons/Go"));
        drag.DragPicture(engine.Get<UiPackages>().Load<Sprite>("ui://Common/icon-shirt"), "shirt", 3);
        engine.Frame(0.02);
        engine.input.MoveTouch(3, to);
        engine.Frame(0.02);
        EXPECT_EQ(PlaceOf(*drag.Agent()), to);
        engine.input.EndTouch(3);
        engine.Frame(0.02);
        EXPECT_EQ(drag.Agent(), nullptr);
    };
    dragShirt({300, 60}); // nothing accepts a drop there
    EXPECT_EQ(dropped, "");
    // The row itself has no drop handler, so the value has to travel up to the one on the window.
    dragShirt(PlaceOf(*list->ObjectOf(1))); // in the window
    EXPECT_EQ(dropped, "shirt");

    // Several objects can be dragged at once. Each returns to its parent, at the place where the finger left it.
    SceneObject& tick = *screen->Find("Buttons/Tick");
    SceneObject& tab = *screen->Find("Buttons/Tab");
    dropped.clear();
    engine.input.BeginTouch(3, {500, 500});
    engine.input.BeginTouch(4, {600, 500});
    drag.StartDrag(tick, "tick", 3);
    drag.StartDrag(tab, "tab", 4);
    engine.Frame(0.02);
    EXPECT_EQ(PlaceOf(tick), (Vector2{500, 500}));
    engine.input.MoveTouch(3, {300, 60});
    // Movement and release come without a frame between them, so the drag has to end at the last
    // place of the finger and not at the one seen in the previous frame.
    engine.input.EndTouch(3);
    engine.input.EndTouch(4);
    // Stops the drag by hand before a frame has handled the lifted finger. The tab must still end
    // up where the finger was.
    drag.StopDrag(tab);
    engine.Frame(0.02);
    EXPECT_FALSE(drag.IsDragged(tick));
    EXPECT_EQ(dropped, "");
    drag.StartDrag(tab, "tab", 4); // has no effect, as this finger has left the screen
    stage.Render(1280, 720);
    EXPECT_EQ(tick.Parent(), screen->Find("Buttons"));
    EXPECT_EQ(PlaceOf(tick), (Vector2{300, 60}));
    EXPECT_EQ(PlaceOf(tab), (Vector2{600, 500}));

    auto& area = screen->Find("Buttons/Go")->AddComponent<SwipeArea>();
    std::vector<Swipe> swipes;
    area.onSwipe = [&](Swipe swipe) { swipes.push_back(swipe); };
    // Five movements give four swipes, as 10 pixels are too few. Small deviations such as 5 to the
    // side of 50 don't matter, while 30 and 33 are close enough to count as a diagonal. With y
    // counted upward, -60 is a swipe down.
    for (const Vector2 movement : {Vector2{10, 0}, {50, 5}, {-50, 5}, {30, 33}, {2, -60}})
        Drag(PlaceOf("Buttons/Go"), movement);
    EXPECT_EQ(swipes, (std::vector{Swipe::Right, Swipe::Left, Swipe::UpRight, Swipe::Down}));
}

TEST_F(ScreenTest, ScriptsCanBuildAScreen)
{
    engine.resources.Add("Small", R"(
        <Object name="Small" prefab="ui://Common/Window">
          <Object name="Names" prefab="ui://Common/ScrollView"/>
          <Object name="Close" prefab="ui://Common/Button" at="0 16"><Widget anchor="0.5 0"/></Object>
        </Object>)");
    // The handlers of the screen are functions in this state, so it must live through the frames
    // and taps that call them.
    StageScripts state;
    // The list counts rows from 0 and Lua counts from 1, hence the index + 1 in the script.
    // Clicked exposes the script's result to the test.
    ASSERT_TRUE(state.Run(R"(
        local names = {"Ann", "Bea"}
        local small = Prefab.Load("Small"):Instantiate(SceneObject.FindInScene("Canvas"))
        small.name = "Small"
        local list = List.AddTo(small:Find("Names/content"))
        list.item, list.count = Prefab.Load("ui://Common/Row"), #names
        list:OnShow(function(index, row) row:Find("text"):GetComponent("Label").text = names[index + 1] end)
        list:OnClickItem(function(index) clicked = names[index + 1] end)
        local close = small:Find("Close"):GetComponent("Button")
        close.title = "Close"
        close:OnClick(function() small:Destroy() end)
        function Clicked() return clicked end
    )",
                          "test"));
    Frames(2);
    const SceneObject& small = *engine.scene.Find("Canvas/Small");
    // The second child is row 1, which the script turns into names[2], "Bea".
    Tap(PlaceOf(*small.Find("Names/content")->Children()[1]));
    EXPECT_EQ(state.Call<std::string>("Clicked"), "Bea");
    Tap(PlaceOf(*small.Find("Close")));
    // The handler has destroyed the object, so it is looked up again by its path and the old
    // reference isn't used any more.
    EXPECT_EQ(engine.scene.Find("Canvas/Small"), nullptr);
}

TEST_F(ScreenTest, ShrinksATextOfAnySizeUntilItFits)
{
    auto& title = Get<Label>("Window/Title");
    // Scaling infinity or subtracting from it gives infinity again, so shrinking it step by step
    // would never end. The result has to fit the 300 pixels of the title's widget.
    title.size = std::numeric_limits<float>::infinity(); // scripts may set this
    title.smallest = 10;
    EXPECT_LE(title.TextSize().x, 300);
}

TEST_F(ScreenTest, UsesAddedTypefaces)
{
    auto& lettering = engine.Get<Lettering>();
    const auto widthIn = [&](const char* font) { return lettering.Typeset("Goal 중", {font, 40}).width; };
    const float usual = widthIn("UiRegular");
    auto title = engine.resources.Load<Font>("Fonts/Lato-Black");
    // Replaces the typeface behind an existing name. The width equals that of "Black" afterwards,
    // which shows that nothing measured with the old typeface is reused.
    lettering.Use("UiRegular", title);
    EXPECT_EQ(widthIn("UiRegular"), widthIn("Black"));
    EXPECT_GT(widthIn("UiRegular"), usual);
    // Unloading the font that was put in must bring back the usual typeface after a frame, though
    // Use was never called again.
    title.Unload();
    engine.Frame(0.02);
    EXPECT_EQ(widthIn("UiRegular"), usual);
    const engine::LogCapture log;
    EXPECT_FALSE(Font::Read({"Letters", "none"}));
    EXPECT_TRUE(log.Contains("Letters isn't a font file"));
}

TEST_F(ScreenTest, SurvivesDamagedFiles)
{
    const engine::LogCapture log;
    // With a fixed seed the generator gives the same numbers in each run, so a failure can be
    // repeated.
    std::mt19937 random(1);
    const auto damage = [&](std::string bytes, int round) {
        // Odd rounds cut the bytes off at a random place, possibly leaving none, and even rounds
        // overwrite one byte. The input must not be empty, as the remainder is taken by its size.
        const size_t at = random() % bytes.size();
        if (round % 2) return bytes.substr(0, at);
        bytes[at] = char(random());
        return bytes;
    };
    const std::string font = *engine.resources.Find("Fonts/Lato-Regular");
    for (int round = 0; round < 60; ++round) {
        // A new engine for each round makes sure that the damaged font is read, instead of letters
        // kept from an earlier round. The size changes too, from 20 to 79.
        engine::Engine other;
        other.resources.Add("Fonts/Lato-Regular", damage(font, round));
        other.Get<Lettering>().Typeset("Åse 2 : 1", {"Regular", 20 + round});
    }
    const std::string atlas = *common->Find("Common_atlas.png"), description = *common->Find("Common_ui.bytes");
    for (int round = 0; round < 60; ++round) {
        engine::PackageWriter writer;
        // The first ten rounds damage the picture and the other fifty the description. One of the
        // two always stays intact, so that loading gets far enough to use the damaged one.
        writer.Add("Common_atlas.png", round < 10 ? damage(atlas, round) : atlas);
        writer.Add("Common_ui.bytes", round < 10 ? description : damage(description, round));
        const auto package = engine::AssetPackage::Open(*writer.Bytes(), "test");
        engine.Get<UiPackages>().Add(*package, "Common_ui.bytes");
        engine.resources.Add("Damaged", damage(kScreen, round));
        // Lets go of what the previous round loaded under the same name, so that the new text is
        // read. The prefab may be refused, hence the check below.
        engine.resources.ClearUnused();
        if (const auto prefab = engine.resources.Load<Prefab>("Damaged")) prefab->Instantiate(screen).Destroy();
        engine.Frame(0.02);
    }
    stage.Render(320, 180);
    // Damage has to be reported as well as survived.
    EXPECT_GT(log.Lines().size(), 100u);
}

TEST(DebugScreen, ShowsThingsForOneFrame)
{
    struct Overlay : engine::Component {
        // Draws everything again in each frame, since nothing stays for the next one. Button
        // returns whether it was clicked, which is added up here.
        void OnFrame() override
        {
            auto& debug = GetEngine().Get<DebugScreen>();
            debug.Line({10, 170}, {310, 100}, {1, 0.8f, 0.2f}, 3);
            clicks += debug.Button({{10, 10}, {130, 50}}, "Debug-Tree");
            GetEngine().debugDrawing.labels.push_back({"True", 200, 10, 100, 40});
            GetEngine().debugDrawing.lines.push_back({{-2, -1, 10}, {2, 1, 12}, {1, 0, 0}});
        }
        int clicks = 0;
    };
    TestStage stage;
    stage.Render(320, 180);
    auto& overlay = stage.Add<Overlay>("Overlay", {});
    stage.engine.Frame(0.02);
    EXPECT_TRUE(LooksLike(stage.Render(320, 180), "debug"));
    // Touches count y upward and the debug screen counts it downward: 160 on a screen 180 high is
    // 20 from the top, inside the button that starts at 10.
    stage.engine.input.BeginTouch(0, {20, 160});
    stage.engine.Frame(0.02);
    stage.engine.input.EndTouch(0);
    stage.engine.Frame(0.02);
    EXPECT_EQ(overlay.clicks, 1);
    // OnFrame isn't called any more, so nothing asks for the overlay. Two distant pixels must then
    // have exactly the same four bytes.
    overlay.SetEnabled(false);
    stage.engine.Frame(0.02);
    const engine::Picture empty = stage.Render(320, 180);
    EXPECT_EQ(std::memcmp(empty.Pixel(20, 20), empty.Pixel(100, 150), 4), 0);
}
