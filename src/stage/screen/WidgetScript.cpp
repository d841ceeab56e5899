/*
 * Makes the screen widgets and the types they need available to scripts. RegisterWidgets enters
 * each class in the script state under the name that scripts use. Many components bring their
 * fields along through their own Describe function, and only methods, callbacks and computed
 * properties are added by hand. Callbacks are offered as functions such as OnClick, which store
 * the script's function in the widget, so a later call replaces the earlier callback. Touch
 * callbacks take a detour through SetTouchCallback, because their result decides whether the touch
 * counts as handled.
 */
#include "engine/Engine.h"
#include "script/Class.h"
#include "script/State.h"
#include "stage/Label.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/DragDrop.h"
#include "stage/screen/Image.h"
#include "stage/screen/List.h"
#include "stage/screen/Pages.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Selector.h"
#include "stage/screen/Shape.h"
#include "stage/screen/Slider.h"
#include "stage/screen/TextField.h"
#include "stage/screen/TouchArea.h"
#include "stage/screen/Widget.h"
#include "stage/XmlFile.h"

namespace drevan {

using namespace stage;

namespace {

// Gives the asset loader a signature with nothing but a name, so that its address can be
// registered as a script function.
template <class T>
engine::Asset<T> LoadBy(const std::string& name)
{
    return LoadAsset<T>(nullptr, name);
}

/// Registers a component class with the fields that it describes.
template <class T>
script::Class<T> Describe(script::State& state, const char* name)
{
    script::Class<T> scriptClass(state, name);
    scriptClass.template Base<engine::Component>();
    // The script class takes the place of the `fields` argument, so a field added to T's Describe
    // function reaches scripts without a change here. T needs a Describe function that accepts any
    // object with a chainable Field function.
    T::Describe(scriptClass);
    return scriptClass;
}

/// Passes touches to a script. If the script's function returns true, the touch counts as handled.
template <std::function<void(TouchEvent&)> TouchArea::*hook>
void SetTouchCallback(TouchArea& area, const script::Function& callback)
{
    // The lambda holds its own copy of the script function, since the reference is only good
    // during this call.
    area.*hook = [callback](TouchEvent& event) {
        // Handlers further inside come first. Once one of them has claimed the touch, the script
        // isn't called at all.
        if (event.handler) return;
        // A call without a result is treated like one that returned an empty value.
        const script::Value isHandled =
            callback.Call<script::Value>(event.touch, event.position, event.target).value_or(script::Value());
        if (isHandled.As<bool>()) event.handler = event.target;
    };
}

} // namespace

void RegisterWidgets(script::State& state)
{
    using engine::SceneObject;
    // Coordinates that a script omits become 0, so New(3) gives (3, 0).
    script::Class<engine::Vector2>(state, "Vector2")
        .Static("New",
                [](std::optional<float> x, std::optional<float> y) {
                    return engine::Vector2{x.value_or(0), y.value_or(0)};
                })
        .Field("x", &engine::Vector2::x)
        .Field("y", &engine::Vector2::y);
    // For scripts, a Sprite, Sound or Prefab is the asset handle, not the content. The constructor
    // without arguments makes an empty handle.
    script::Class<engine::Asset<Sprite>>(state, "Sprite").Constructor<>().Static("Load", &LoadBy<Sprite>);
    script::Class<engine::Asset<Sound>>(state, "Sound").Constructor<>().Static("Load", &LoadBy<Sound>);
    script::Class<engine::Asset<Prefab>>(state, "Prefab")
        .Constructor<>()
        .Static("Load", &LoadBy<Prefab>)
        .Function("Instantiate", [](const engine::Asset<Prefab>& prefab, std::optional<SceneObject*> parent) {
            // An empty prefab gives null instead of an object, so scripts should check the result.
            // Without a parent, Instantiate receives a null pointer.
            return prefab ? &prefab->Instantiate(parent.value_or(nullptr)) : nullptr;
        });

    // Canvas is registered field by field, because its camera is held in a handle: the property
    // hands out the plain pointer and takes one back.
    script::Class<Canvas>(state, "Canvas")
        .Base<engine::Component>()
        .Static("AddTo", [](SceneObject& object) { return &object.AddComponent<Canvas>(); })
        .Field("order", &Canvas::order)
        .Property(
            "camera", [](const Canvas& canvas) { return canvas.camera.Get(); },
            [](Canvas& canvas, Camera* camera) { canvas.camera = camera; })
        .Field("isDownward", &Canvas::isDownward)
        .Property("size", &Canvas::Size);
    // Width and height come from the rectangle of the last frame, not from the field `size`. They
    // differ for a widget with a second anchor, which grows with its parent. A change of `size`
    // shows in them only after the canvas has updated the rectangle.
    Describe<Widget>(state, "Widget")
        .Property("middle",
                  [](const Widget& widget) {
                      return widget.Area().At({0.5f, 0.5f});
                  })
        .Property("width", [](const Widget& widget) { return widget.Area().Size().x; })
        .Property("height", [](const Widget& widget) { return widget.Area().Size().y; });

    script::Enum(state, "Align").Value("Start", Align::Start).Value("Middle", Align::Middle).Value("End", Align::End);
    Describe<Label>(state, "Label").Property("textSize", &Label::TextSize);
    script::Enum fills(state, "FillFrom");
    // The argument of NamesOf only selects the enumeration. Names and values are paired by
    // counting from 0, so the names must be in the order of the enumerators, without gaps in their
    // values.
    for (int i = 0; const std::string_view name : NamesOf(FillFrom()))
        fills.Value(name, FillFrom(i++));
    Describe<Image>(state, "Image");
    Describe<Shape>(state, "Shape");

    Describe<Button>(state, "Button")
        .Function("Click", &Button::Click)
        .Function("Switch", &Button::Switch)
        .Function("OnClick",
                  [](Button& button, std::function<void()> callback) { button.onClick = std::move(callback); })
        .Function("OnSwitch",
                  [](Button& button, std::function<void(bool)> callback) { button.onSwitch = std::move(callback); });
    Describe<Slider>(state, "Slider")
        .Function("Set", &Slider::Set)
        .Function("OnChange",
                  [](Slider& slider, std::function<void(float)> callback) { slider.onChange = std::move(callback); });
    Describe<Selector>(state, "Selector")
        .Function("OnChange", [](Selector& selector, std::function<void(int)> callback) {
            selector.onChange = std::move(callback);
        });
    // Neither callback receives the text; a script reads it from the field `text`.
    Describe<TextField>(state, "TextField")
        .Function("OnChange",
                  [](TextField& field, std::function<void()> callback) { field.onChange = std::move(callback); })
        .Function("OnDone",
                  [](TextField& field, std::function<void()> callback) { field.onDone = std::move(callback); });
    Describe<ScrollView>(state, "ScrollView")
        .Field("position", &ScrollView::position)
        .Property("range", &ScrollView::Range)
        .Function("OnEnd", [](ScrollView& view, std::function<void()> callback) { view.onEnd = std::move(callback); });
    Describe<List>(state, "List")
        .Static("AddTo", [](SceneObject& object) { return &object.AddComponent<List>(); })
        .Field("selected", &List::selected)
        .Function("Refresh", &List::Refresh)
        .Function("ObjectOf", &List::ObjectOf)
        .Function("ScrollTo", &List::ScrollTo)
        .Function("OnShow",
                  [](List& list, const script::Function& show) {
                      // The list passes a reference, but the script gets a pointer to the object.
                      // The script function is captured by value, because the list calls it long
                      // after this registration.
                      list.onShow = [show](int index, SceneObject& object) { show.Call(index, &object); };
                  })
        .Function("OnMeasure",
                  [](List& list, std::function<float(int)> measure) { list.onMeasure = std::move(measure); })
        .Function("OnClickItem",
                  [](List& list, std::function<void(int)> callback) { list.onClickItem = std::move(callback); });
    script::Class<Pages>(state, "Pages")
        .Base<engine::Component>()
        .Field("name", &Pages::name)
        .Property("selected", &Pages::Selected, &Pages::Select)
        .Function("OnChange",
                  [](Pages& pages, std::function<void(int)> callback) { pages.onChange = std::move(callback); });
    script::Class<DragDrop>(state, "DragDropManager")
        .Property("dragAgent", &DragDrop::Agent)
        .Property("dragging", [](const DragDrop& drag) { return drag.Agent() != nullptr; })
        .Function("StartDrag",
                  [](DragDrop& drag, const script::Value&, const std::string& picture, script::Value data,
                     std::optional<int> touch) {
                      drag.DragPicture(LoadAsset<Sprite>(nullptr, picture), std::move(data), touch.value_or(0));
                  })
        .Function("Cancel", &DragDrop::Cancel);
    script::Class<TouchArea>(state, "TouchArea")
        .Base<engine::Component>()
        .Static("AddTo", [](SceneObject& object) { return &object.AddComponent<TouchArea>(); })
        .Function("OnPress", &SetTouchCallback<&TouchArea::onPress>)
        .Function("OnMove", &SetTouchCallback<&TouchArea::onMove>)
        .Function("OnRelease", &SetTouchCallback<&TouchArea::onRelease>)
        .Function("OnClick", &SetTouchCallback<&TouchArea::onClick>)
        .Function("OnDrop", [](TouchArea& area, std::function<void(const script::Value&)> callback) {
            area.onDrop = std::move(callback);
        });
}

} // namespace drevan
