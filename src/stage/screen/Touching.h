#pragma once

#include "engine/Vector2.h"

#include <functional>
#include <type_traits>

namespace drevan::engine {
class SceneObject;
}

namespace drevan::stage {

/// What a finger, or the mouse, does to an object on a screen.
struct Touching {
    int touch = 0;               ///< its id in the input; -1 for a click without a finger, by a key
    engine::Vector2 place;       ///< in pixels from the bottom left of the screen
    engine::Vector2 moved;       ///< since the last frame, in units of the canvas, to the right and upward
    engine::Vector2 travelled;   ///< the same since it was pressed
    engine::SceneObject* target; ///< the innermost object that is touched
    /// The object that acts on it, which says so itself. What that lies in still hears of it, but should let it be.
    engine::SceneObject* handler = nullptr;
};

/// A component that hears how its object is touched, after all that lies in it.
class TouchHandler {
public:
    virtual ~TouchHandler() = default;

    virtual void OnPress(Touching&) {}
    virtual void OnMove(Touching&) {} ///< while it is held, wherever the finger is
    virtual void OnRelease(Touching&) {}
    virtual void OnClick(Touching&) {} ///< pressed and released on it
    virtual void OnEnter() {}          ///< a finger or the mouse came upon it
    virtual void OnLeave() {}
    virtual void OnSelect() {} ///< it gets the focus
    virtual void OnDeselect() {}
};

/// Calls the function if there is one; meanwhile it may be replaced.
template <class... Args>
void Tell(std::function<void(Args...)> function, std::type_identity_t<Args>... args)
{
    if (function) function(args...);
}

} // namespace drevan::stage
