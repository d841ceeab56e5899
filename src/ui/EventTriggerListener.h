#pragma once

#include "engine/Component.h"
#include "stage/screen/TouchEvent.h"

namespace drevan {

/// Calls plain functions when the user touches or selects its widget. Each gets the widget's object.
class EventTriggerListener : public engine::Component, public stage::TouchHandler {
public:
    using Callback = std::function<void(engine::SceneObject&)>;

    Callback onClick;
    Callback onDown;
    Callback onEnter;
    Callback onExit;
    Callback onUp;
    Callback onSelect;
    Callback onUpdateSelect; ///< called in every frame while the widget has the focus

    /// Returns the object's listener, and adds one if it has none.
    static EventTriggerListener& Get(engine::SceneObject& object);

private:
    void OnClick(stage::TouchEvent&) override { stage::CallIfSet(onClick, Object()); }
    void OnPress(stage::TouchEvent&) override { stage::CallIfSet(onDown, Object()); }
    void OnRelease(stage::TouchEvent&) override { stage::CallIfSet(onUp, Object()); }
    void OnEnter() override { stage::CallIfSet(onEnter, Object()); }
    void OnLeave() override { stage::CallIfSet(onExit, Object()); }
    void OnSelect() override;
    void OnDeselect() override { isSelected = false; }
    void OnFrame() override;

    bool isSelected = false;
};

} // namespace drevan
