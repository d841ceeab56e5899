#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

namespace drevan {

class TouchJoystick;

/// Lets developers tune the stick and the swipes while they play: by the text fields "JoyStickInput", "JoyStickDrag"
/// and "SwipeInput" below its object.
class InputOPTTool : public engine::Component {
public:
    void Init(TouchJoystick& joystick) { stick = &joystick; }

protected:
    void OnStart() override;

private:
    /// How far a finger goes before that is a swipe, in units.
    void SetLeastSwipe(float least) const;

    engine::Handle<TouchJoystick> stick;
};

} // namespace drevan
