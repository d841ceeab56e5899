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
    void Carry(engine::SceneObject& object, script::Value what, int touch);
    bool IsCarried(const engine::SceneObject& object) const;
    /// Stops dragging an object without dropping it on anything.
    void LetGo(const engine::SceneObject& object);

    /// Drags a picture. Does nothing while another picture is being dragged.
    void DragPicture(const engine::Asset<Sprite>& picture, script::Value what, int touch);
    void Cancel();
    /// Returns the object that shows the dragged picture, or null.
    engine::SceneObject* Agent() const { return agent.Get(); }

private:
    struct Load {
        engine::Handle<engine::SceneObject> object;
        engine::Handle<engine::SceneObject> screen; ///< the canvas that shows the object while it's dragged
        engine::Handle<engine::SceneObject> home;   ///< parent to return to; if null, the object ends with `screen`
        script::Value what;
        int touch;
        engine::Vector2 place; ///< position of the finger, in pixels
    };

    void OnInput() override;
    /// Moves the object to its finger. Returns false if the finger has left the screen.
    bool Follow(Load& load) const;
    /// Returns the object to its parent, if it has one, and removes its canvas.
    void End(const Load& load);
    void Drop(const Load& load);

    engine::Engine& engine;
    std::vector<Load> loads;
    engine::Handle<engine::SceneObject> agent;
};

} // namespace drevan::stage
