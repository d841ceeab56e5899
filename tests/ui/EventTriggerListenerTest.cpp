/*
 * Drives a button with simulated touches and checks which callbacks its listener runs and in what
 * order. The callbacks append a word and the object's name to one string, so a single search
 * covers an event, its object and its place in the order. The pointer is created before the first
 * frame, and each change of touch or selection is followed by a frame in which it can take effect.
 */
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

    std::string events;
    const auto record = [&](const char* event) {
        return [&events, event](engine::SceneObject& object) { events += event + object.name; };
    };
    listener.onDown = record(" down ");
    listener.onUp = record(" up ");
    listener.onClick = record(" click ");
    listener.onSelect = record(" select ");
    listener.onUpdateSelect = record(" still ");
    engine.Get<stage::Pointer>();
    engine.Frame(0.1);
    engine.input.BeginTouch(1, {640, 360});
    engine.Frame(0.1);
    EXPECT_NE(events.find(" down Ok"), std::string::npos) << events;
    engine.input.EndTouch(1);
    engine.Frame(0.1);
    EXPECT_NE(events.find(" up Ok click Ok"), std::string::npos) << events;
    engine.Get<stage::Pointer>().Select(&button);
    // Drops whatever Select itself has reported, so that the next frame's event stands alone.
    events.clear();
    engine.Frame(0.1);
    EXPECT_EQ(events, " still Ok");
    engine.Get<stage::Pointer>().Select(nullptr);
    // With nothing selected, this frame must add nothing to the string.
    engine.Frame(0.1);
    EXPECT_EQ(events, " still Ok");
}
