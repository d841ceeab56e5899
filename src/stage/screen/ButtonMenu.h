#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

namespace drevan::engine {
class Input;
class SceneObject;
} // namespace drevan::engine

namespace drevan::stage {

/// Lets keys and controllers give the focus to the buttons below its object, one after the other, and click them. The
/// frame around the one that has it is there only while they do; who uses the mouse needs none.
class ButtonMenu : public engine::Component {
protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    /// Where the next button lies that is asked for: 1 ahead, -1 back, 0 for none.
    int Step(const engine::Input& input);
    void ShowFrame(engine::SceneObject* around);

    engine::Handle<engine::SceneObject> frame;
    size_t chosen = 0;
    bool isStickAway = false; ///< from its middle, so that one push is one step
    bool isSteered = false;   ///< by keys, not by a finger or the mouse
};

} // namespace drevan::stage
