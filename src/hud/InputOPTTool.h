#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

namespace drevan {

class TouchJoystick;

/// Lets developers tune the stick and the swipes during a match, with the text fields "JoyStickInput", "JoyStickDrag"
/// and "SwipeInput" below its object.
class InputOPTTool : public engine::Component {
public:
    void Init(TouchJoystick& joystick) { stick = &joystick; }

protected:
    void OnStart() override;

private:
    /// Sets how far a finger has to move for a swipe, in screen units.
    void SetLeastSwipe(float least) const;

    engine::Handle<TouchJoystick> stick;
};

} // namespace drevan
