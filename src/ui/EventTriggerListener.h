#pragma once

#include "engine/Component.h"
#include "stage/screen/Touching.h"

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
    void OnClick(stage::Touching&) override { stage::Tell(onClick, Object()); }
    void OnPress(stage::Touching&) override { stage::Tell(onDown, Object()); }
    void OnRelease(stage::Touching&) override { stage::Tell(onUp, Object()); }
    void OnEnter() override { stage::Tell(onEnter, Object()); }
    void OnLeave() override { stage::Tell(onExit, Object()); }
    void OnSelect() override;
    void OnDeselect() override { isSelected = false; }
    void OnFrame() override;

    bool isSelected = false;
};

} // namespace drevan
