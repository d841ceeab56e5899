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
    /// Moves the button into the place of another one.
    void PutAt(engine::Vector3 place, engine::Vector2 size);
    engine::Vector3 Place() const { return parts.Object().transform.LocalPosition(); }
    engine::Vector2 Size() const { return widget.size; }

private:
    void Press(bool on);
    void Swipe(stage::Swipe direction);
    void Colour();

    Layout parts;
    stage::Widget& widget = parts.Get<stage::Widget>();
    stage::Image& plate = parts.Get<stage::Image>();
    stage::Animation& motion = parts.Get<stage::Animation>();
    engine::SceneObject &nameFace = parts.GetObject("Skill_2"), &skillFace = parts.GetObject("Skill_1");
    stage::Image &icon = parts.Get<stage::Image>("Skill_2/Icon"), &star = parts.Get<stage::Image>("Skill_1/Icon"),
                 &ready = parts.Get<stage::Image>("Skill_1/Slider");
    stage::Label &name = parts.Get<stage::Label>("Skill_2/NameText"),
                 &skillsName = parts.Get<stage::Label>("Skill_1/NameText"),
                 &skillText = parts.Get<stage::Label>("Skill_1/NameSkill");
    const engine::Asset<stage::Sprite> normal = plate.sprite, pressed;
    const ButtonFace* face = nullptr;
    bool isHeld = false;
};

} // namespace drevan
