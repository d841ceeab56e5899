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

/// Lets keys and controllers give the focus to what can take it below its object, always to the next one that way,
/// click buttons and text fields, and move sliders, selectors and long texts. The frame around the one that has it is
/// there only while they do; who uses the mouse needs none. Of several menus the one that covers the others has the
/// keys, also when it is empty.
class ButtonMenu : public engine::Component {
public:
    class All : public engine::Subsystem {
    public:
        explicit All(engine::Engine&) {}
        std::vector<ButtonMenu*> menus; ///< that are on, the newest last
        bool areSteered = true;         ///< by keys, not by a finger or the mouse
    };

    float rest = 0; ///< seconds until keys click something, where it comes up while they are pressed for something else

    static void Describe(auto& fields) { fields.Field("rest", &ButtonMenu::rest); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    /// Where the keys point that were pressed: 1 to the right or down, -1 to the left or up.
    struct Step {
        int across = 0, down = 0;
    };
    Step ReadStep(const engine::Input& input);
    bool HasKeys() const;
    /// The nearest one straight ahead or else on that side. At the end of a row, or where none is, the next one of the
    /// tree.
    size_t Next(const std::vector<engine::SceneObject*>& usable, Step step) const;
    /// What the frame goes around when that has the focus.
    engine::SceneObject& AreaOf(engine::SceneObject& item) const;
    void ShowFrame(engine::SceneObject* item);

    engine::Asset<Sprite> frameSprite;
    engine::Handle<engine::SceneObject> frame;
    size_t chosen = 0;
    double shownAt = 0;
    bool isStickAway = false; ///< from its middle, so that one push is one step
};

} // namespace drevan::stage
