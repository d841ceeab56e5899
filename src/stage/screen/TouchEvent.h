#pragma once

#include "engine/Vector2.h"

#include <functional>
#include <type_traits>

namespace drevan::engine {
class SceneObject;
}

namespace drevan::stage {

/// A touch on an object, by a finger or the mouse.
struct TouchEvent {
    int touch = 0;               ///< touch id in engine::Input; -1 for a click by a key
    engine::Vector2 position;    ///< in pixels from the bottom left corner of the screen
    engine::Vector2 moved;       ///< since the last frame, in canvas units, to the right and upward
    engine::Vector2 travelled;   ///< the same since the press
    engine::SceneObject* target; ///< innermost object that is touched
    /// The object that has handled the touch, set by that object's TouchHandler. Handlers of its parents are still
    /// called, but should do nothing then.
    engine::SceneObject* handler = nullptr;
};

/// A component that receives the touches on its object. Handlers on objects further inside are called first.
class TouchHandler {
public:
    virtual ~TouchHandler() = default;

    virtual void OnPress(TouchEvent&) {}
    virtual void OnMove(TouchEvent&) {} ///< called while the object is held, wherever the finger is
    virtual void OnRelease(TouchEvent&) {}
    virtual void OnClick(TouchEvent&) {} ///< called after a press and a release on the object
    virtual void OnEnter() {}            ///< called when a finger or the mouse moves onto the object
    virtual void OnLeave() {}
    virtual void OnSelect() {} ///< called when the object gets the focus
    virtual void OnDeselect() {}
};

/// Calls a function, unless it's empty. Takes a copy, since the call may replace the original.
template <class... Args>
void CallIfSet(std::function<void(Args...)> function, std::type_identity_t<Args>... args)
{
    if (function) function(args...);
}

} // namespace drevan::stage
