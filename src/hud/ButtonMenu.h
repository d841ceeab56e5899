#pragma once

#include "engine/Component.h"

#include <vector>

namespace drevan {

namespace engine {
class Input;
}
namespace stage {
class Button;
}

/// Lets keys and controllers choose among the buttons right below its object. The frame around the chosen one is there
/// only while they do; who uses the mouse needs none.
class ButtonMenu : public engine::Component {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    /// Where the next button lies that is asked for: 1 ahead, -1 back, 0 for none.
    int Step(const engine::Input& input);
    void ShowFrame(bool on);

    std::vector<stage::Button*> buttons;
    engine::SceneObject* frame = nullptr;
    size_t chosen = 0;
    bool isStickAway = false; ///< from its middle, so that one push is one step
};

} // namespace drevan
