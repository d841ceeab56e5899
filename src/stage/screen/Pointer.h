#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "stage/screen/Touching.h"

#include <optional>
#include <vector>

namespace drevan::engine {
class Engine;
struct Touch;
} // namespace drevan::engine

namespace drevan::stage {

class Canvas;

/// Tells the widgets on screens how they are touched. A widget is touched where it has an Image or a TouchHandler, also
/// through what lies on it without either, such as a Label.
class Pointer : public engine::Subsystem {
public:
    explicit Pointer(engine::Engine& engine);

    /// What would be touched at a place in pixels from the bottom left of the screen, or null.
    engine::SceneObject* At(engine::Vector2 place) const;
    /// Where a place of the screen lies in the frame of an object on a canvas; nothing when that lies in the world.
    std::optional<engine::Vector2> Locate(engine::Vector2 place, const engine::SceneObject& object) const;

    /// From now on the touch belongs to that object alone; what it had pressed is released without a click.
    void Capture(int touch, engine::SceneObject& object);
    /// Whether that finger holds nothing: what it had pressed has gone, or nothing was there.
    bool IsFree(int touch) const;
    /// The same as a person's click. What can't be touched isn't clicked.
    void Click(engine::SceneObject& object);

    /// The object with the focus, which keys go to.
    engine::SceneObject* Selected() const { return selected.Get(); }
    void Select(engine::SceneObject* object);

private:
    using Object = engine::Handle<engine::SceneObject>;
    /// A finger on the screen, and what it pressed.
    struct Held {
        int touch;
        Object target;
        engine::Vector2 start, last; ///< where it was pressed, and where it was in the last frame
        bool canClick = true;
    };
    using Hook = void (TouchHandler::*)(Touching&);

    void OnInput() override;
    void Follow(const engine::Touch& touch);
    void Press(const engine::Touch& touch);
    void Release(const engine::Touch& touch);
    void LetGoOfHidden();
    void Hover();
    /// Calls the hook of all handlers from the target outward.
    void Tell(engine::SceneObject* target, Hook hook, const Held& held, engine::Vector2 place) const;
    Held* Find(int touch);

    engine::Engine& engine;
    std::vector<Held> held;
    std::vector<Object> hovered; ///< from the innermost outward
    Object selected;
};

} // namespace drevan::stage
