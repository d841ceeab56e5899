#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Subsystem.h"
#include "stage/screen/Sprite.h"

#include <vector>

namespace drevan::engine {
class Engine;
class Input;
class SceneObject;
} // namespace drevan::engine

namespace drevan::stage {

/// Lets users operate everything below its object with keys or a controller. They can move the focus to the next item
/// in a direction, click buttons and text fields, and change sliders, selectors and long texts. A frame marks the item
/// with the focus, but only while keys or a controller are in use. Of several menus only the topmost one reacts, even
/// if it's empty.
class ButtonMenu : public engine::Component {
public:
    class All : public engine::Subsystem {
    public:
        explicit All(engine::Engine&) {}
        std::vector<ButtonMenu*> menus; ///< all enabled menus, the newest last
        bool usesKeys = true;           ///< the user has last used keys or a controller, not a finger or the mouse
    };

    /// Seconds during which keys click nothing after the menu has opened. For menus that may open while the user
    /// presses keys for something else.
    float rest = 0;

    static void Describe(auto& fields) { fields.Field("rest", &ButtonMenu::rest); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    /// The direction of the keys that were pressed: 1 for right or down, -1 for left or up.
    struct Step {
        int across = 0, down = 0;
    };
    Step ReadStep(const engine::Input& input);
    /// True if this is the menu that reacts to keys: the one on the topmost canvas.
    bool IsTopmost() const;
    /// Returns the index of the nearest item straight ahead, or else of one that lies roughly in that direction. At the
    /// end of a row, and if there is no such item, it's the next item in the tree.
    size_t Next(const std::vector<engine::SceneObject*>& usable, Step step) const;
    /// Returns the object that the frame surrounds while the given item has the focus.
    engine::SceneObject& FocusAreaOf(engine::SceneObject& item) const;
    void ShowFrame(engine::SceneObject* item);

    engine::Asset<Sprite> frameSprite;
    engine::Handle<engine::SceneObject> frame;
    size_t chosen = 0;
    double shownAt = 0;
    bool isStickAway = false; ///< the controller's stick is away from its centre; each push is one step
};

} // namespace drevan::stage
