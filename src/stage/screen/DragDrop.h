#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "script/Value.h"
#include "stage/screen/Sprite.h"

#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Drag and drop across all screens. Every dragged object carries a value, which is given to the TouchArea where the
/// object is dropped. If several areas accept drops there, the innermost one gets it.
class DragDrop : public engine::Subsystem, public engine::Tracked {
public:
    explicit DragDrop(engine::Engine& engine);

    /// Drags an object with a finger; from then on it can't be touched any more. When the finger leaves the screen, an
    /// object from a canvas returns to its parent, at the place where it was dropped. Any other object is destroyed.
    /// Does nothing if the finger has already left the screen.
    void StartDrag(engine::SceneObject& object, script::Value value, int touch);
    bool IsDragged(const engine::SceneObject& object) const;
    /// Stops dragging an object without dropping it on anything.
    void StopDrag(const engine::SceneObject& object);

    /// Drags a picture. Does nothing while another picture is being dragged.
    void DragPicture(const engine::Asset<Sprite>& picture, script::Value value, int touch);
    void Cancel();
    /// Returns the object that shows the dragged picture, or null.
    engine::SceneObject* Agent() const { return agent.Get(); }

private:
    /// An object that is being dragged.
    struct Drag {
        engine::Handle<engine::SceneObject> object;
        engine::Handle<engine::SceneObject> screen; ///< the canvas that shows the object while it's dragged
        engine::Handle<engine::SceneObject> home;   ///< parent to return to; if null, the object ends with `screen`
        script::Value value;
        int touch;
        engine::Vector2 position; ///< of the finger, in pixels
    };

    void OnInput() override;
    /// True while the finger is on the screen.
    bool IsDown(int touch) const;
    /// Moves the object to its finger. Returns false if the finger has left the screen.
    bool Follow(Drag& drag) const;
    /// Returns the object to its parent, if it has one, and removes its canvas.
    void End(const Drag& drag);
    void Drop(const Drag& drag);

    engine::Engine& engine;
    std::vector<Drag> drags;
    engine::Handle<engine::SceneObject> agent;
};

} // namespace drevan::stage
