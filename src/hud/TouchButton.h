#pragma once

#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Image.h"
#include "stage/screen/SwipeArea.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"

namespace drevan {

class PlayerSkill;

/// The label and the icon that show what a touch button does at the moment.
struct ButtonFace {
    const char *text, *icon; ///< a text key, and the end of a picture's name: "pass" for "ui://Common/icon-pass"
};

/// A touch button. Its object has the name of the input that it presses.
class TouchButton {
public:
    TouchButton(engine::SceneObject& object, bool canBeSwiped);

    /// Shows the given face, or hides the button if it is null. `skill` is the skill that this button triggers, or
    /// null.
    void Show(const ButtonFace* newFace, const PlayerSkill* skill);
    void PutAt(engine::Vector3 place, engine::Vector2 size);
    engine::Vector3 Place() const { return parts.Object().transform.LocalPosition(); }
    engine::Vector2 Size() const { return widget.size; }

private:
    void Press(bool on);
    void Swipe(stage::Swipe direction);
    void UpdateColours();

    Layout parts;
    stage::Widget& widget = parts.Get<stage::Widget>();
    stage::Image& background = parts.Get<stage::Image>();
    stage::Animation& motion = parts.Get<stage::Animation>();
    // Shown while the button triggers no skill
    engine::SceneObject& plainFace = parts.GetObject("Skill_2");
    stage::Image& icon = parts.Get<stage::Image>("Skill_2/Icon");
    stage::Label& name = parts.Get<stage::Label>("Skill_2/NameText");
    // Shown while it triggers one
    engine::SceneObject& skillFace = parts.GetObject("Skill_1");
    stage::Image& skillIcon = parts.Get<stage::Image>("Skill_1/Icon");
    stage::Image& cooldownRing = parts.Get<stage::Image>("Skill_1/Slider");
    stage::Label& skillFaceName = parts.Get<stage::Label>("Skill_1/NameText");
    stage::Label& skillCaption = parts.Get<stage::Label>("Skill_1/NameSkill");

    const engine::Asset<stage::Sprite> normal = background.sprite, pressed;
    const ButtonFace* face = nullptr;
    bool isHeld = false;
};

} // namespace drevan
