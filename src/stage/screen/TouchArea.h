#pragma once

#include "engine/Component.h"
#include "script/Value.h"
#include "stage/screen/Touching.h"

namespace drevan::stage {

/// Reports all touches on its widget, even if the widget shows nothing.
class TouchArea : public engine::Component, public TouchHandler {
public:
    std::function<void(Touching&)> onPress, onMove, onRelease, onClick;
    std::function<void()> onEnter, onLeave, onSelect, onDeselect;
    std::function<void(const script::Value&)> onDrop; ///< receives the value of a dropped object, see DragDrop

protected:
    void OnPress(Touching& touching) override { Tell(onPress, touching); }
    void OnMove(Touching& touching) override { Tell(onMove, touching); }
    void OnRelease(Touching& touching) override { Tell(onRelease, touching); }
    void OnClick(Touching& touching) override { Tell(onClick, touching); }
    void OnEnter() override { Tell(onEnter); }
    void OnLeave() override { Tell(onLeave); }
    void OnSelect() override { Tell(onSelect); }
    void OnDeselect() override { Tell(onDeselect); }
};

} // namespace drevan::stage
