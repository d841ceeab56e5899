#pragma once

#include "engine/Component.h"
#include "script/Value.h"
#include "stage/screen/TouchEvent.h"

namespace drevan::stage {

/// Reports all touches on its widget, even if the widget shows nothing.
class TouchArea : public engine::Component, public TouchHandler {
public:
    std::function<void(TouchEvent&)> onPress, onMove, onRelease, onClick;
    std::function<void()> onEnter, onLeave, onSelect, onDeselect;
    std::function<void(const script::Value&)> onDrop; ///< receives the value of a dropped object, see DragDrop

protected:
    void OnPress(TouchEvent& event) override { CallIfSet(onPress, event); }
    void OnMove(TouchEvent& event) override { CallIfSet(onMove, event); }
    void OnRelease(TouchEvent& event) override { CallIfSet(onRelease, event); }
    void OnClick(TouchEvent& event) override { CallIfSet(onClick, event); }
    void OnEnter() override { CallIfSet(onEnter); }
    void OnLeave() override { CallIfSet(onLeave); }
    void OnSelect() override { CallIfSet(onSelect); }
    void OnDeselect() override { CallIfSet(onDeselect); }
};

} // namespace drevan::stage
