#include "ui/EventTriggerListener.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(EventTriggerListener, ReportsTouches)
{
    engine::Engine engine;
    engine::SceneObject& canvas = engine.scene.Create("Canvas");
    canvas.AddComponent<stage::Canvas>();
    engine::SceneObject& button = engine.scene.Create("Ok", &canvas);
    button.AddComponent<stage::Widget>();
    auto& listener = EventTriggerListener::Get(button);
    EXPECT_EQ(&EventTriggerListener::Get(button), &listener);

    std::string heard;
    const auto note = [&](const char* what) {
        return [&heard, what](engine::SceneObject& object) { heard += what + object.name; };
    };
    listener.onDown = note(" down ");
    listener.onUp = note(" up ");
    listener.onClick = note(" click ");
    listener.onSelect = note(" select ");
    listener.onUpdateSelect = note(" still ");
    engine.Get<stage::Pointer>();
    engine.Frame(0.1);
    engine.input.BeginTouch(1, {640, 360});
    engine.Frame(0.1);
    EXPECT_NE(heard.find(" down Ok"), std::string::npos) << heard;
    engine.input.EndTouch(1);
    engine.Frame(0.1);
    EXPECT_NE(heard.find(" up Ok click Ok"), std::string::npos) << heard;
    engine.Get<stage::Pointer>().Select(&button);
    heard.clear();
    engine.Frame(0.1);
    EXPECT_EQ(heard, " still Ok");
    engine.Get<stage::Pointer>().Select(nullptr);
    engine.Frame(0.1);
    EXPECT_EQ(heard, " still Ok");
}
