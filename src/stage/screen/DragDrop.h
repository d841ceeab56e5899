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

/// Lets fingers carry things over all screens, each with something that it stands for. The TouchArea on which one is
/// dropped gets that; those inside come first.
class DragDrop : public engine::Subsystem, public engine::Tracked {
public:
    explicit DragDrop(engine::Engine& engine);

    /// Carries an object of a screen, which goes back into its parent where it is let go. It can't be touched any more.
    /// Without that finger it stays.
    void Carry(engine::SceneObject& object, script::Value what, int touch);
    bool IsCarried(const engine::SceneObject& object) const;
    /// Ends it without a drop.
    void LetGo(const engine::SceneObject& object);

    /// Carries a picture. Does nothing while another one is carried.
    void Start(const engine::Asset<Sprite>& picture, script::Value what, int touch);
    void Cancel();
    /// The object of the picture, or null.
    engine::SceneObject* Agent() const { return agent.Get(); }

private:
    struct Load {
        engine::Handle<engine::SceneObject> object;
        engine::Handle<engine::SceneObject> screen; ///< a canvas of its own
        engine::Handle<engine::SceneObject> home;   ///< without one it goes with the screen
        script::Value what;
        int touch;
        engine::Vector2 place; ///< on the screen, in pixels
    };

    void OnInput() override;
    /// False when its finger has gone, or is about to.
    bool Follow(Load& load) const;
    /// Puts it where it belongs now.
    void End(const Load& load);
    void Drop(const Load& load);

    engine::Engine& engine;
    std::vector<Load> loads;
    engine::Handle<engine::SceneObject> agent;
};

} // namespace drevan::stage
