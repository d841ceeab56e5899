#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "script/Value.h"
#include "stage/screen/Sprite.h"

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Lets a finger carry a picture over all screens, with something that it stands for. The TouchArea on which it is
/// dropped gets that; those inside come first.
class DragDrop : public engine::Subsystem, public engine::Tracked {
public:
    explicit DragDrop(engine::Engine& engine);

    /// Does nothing while something else is carried.
    void Start(const engine::Asset<Sprite>& picture, script::Value what, int touch);
    /// Ends it without a drop.
    void Cancel();
    /// The object that is carried, or null.
    engine::SceneObject* Agent() const { return agent.Get(); }

private:
    void OnInput() override;
    void Drop(engine::Vector2 place);

    engine::Engine& engine;
    engine::Handle<engine::SceneObject> agent; ///< on a canvas of its own
    script::Value carried;
    int carrier = 0;
};

} // namespace drevan::stage
