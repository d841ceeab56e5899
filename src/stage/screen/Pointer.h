#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "stage/screen/TouchEvent.h"

#include <optional>
#include <vector>

namespace drevan::engine {
class Engine;
struct Touch;
} // namespace drevan::engine

namespace drevan::stage {

class Canvas;

/// Passes touches and the mouse to the widgets on all screens or, where there are none, to Boxes in the world. Only
/// widgets with an Image or a TouchHandler can be touched. Others, such as labels, let touches through.
class Pointer : public engine::Subsystem {
public:
    explicit Pointer(engine::Engine& engine);

    /// Returns the object that a touch would hit at a place in pixels from the bottom left corner of the screen, or
    /// null.
    engine::SceneObject* At(engine::Vector2 place) const;
    /// Converts a place on the screen into the local coordinates of an object. Returns nothing if the object isn't on a
    /// canvas.
    std::optional<engine::Vector2> Locate(engine::Vector2 place, const engine::SceneObject& object) const;

    /// Assigns a touch to an object until it ends. Whatever the touch had pressed is released without a click.
    void Capture(int touch, engine::SceneObject& object);
    /// True if the finger is down but holds no object: there was none, or it can't be touched any more.
    bool IsFree(int touch) const;
    /// Does the same as a click by the user. Does nothing if the object can't be touched.
    void Click(engine::SceneObject& object);

    /// Returns the object with the focus, which receives the user's keys, or null.
    engine::SceneObject* Selected() const { return selected.Get(); }
    void Select(engine::SceneObject* object);

private:
    using Object = engine::Handle<engine::SceneObject>;
    /// A finger on the screen, and the object that it has pressed.
    struct Held {
        int touch;
        Object target;
        engine::Vector2 start, last; ///< positions of the finger at the press and in the last frame
        bool canClick = true;
    };
    using Hook = void (TouchHandler::*)(TouchEvent&);

    void OnInput() override;
    void Follow(const engine::Touch& touch);
    void Press(const engine::Touch& touch);
    void Release(const engine::Touch& touch);
    /// Releases all objects that can't be touched any more.
    void ReleaseUntouchable();
    void Hover();
    /// Calls a hook of all handlers on the target and its parents, from the innermost outward.
    void Notify(engine::SceneObject* target, Hook hook, const Held& finger, engine::Vector2 place) const;
    Held* Find(int touch);

    engine::Engine& engine;
    std::vector<Held> held;
    std::vector<Object> hovered; ///< objects under the finger or mouse, from the innermost outward
    Object selected;
};

} // namespace drevan::stage
