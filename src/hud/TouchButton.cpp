/*
 * Connects a button on the screen with the engine's input: touches press and release the input
 * that has the name of the button's object, and vertical swipes press an additional one. Show
 * picks the face for the current action, while the held state decides the colours and the
 * background.
 */
#include "hud/TouchButton.h"

#include "driver/InputDevice.h"
#include "engine/Engine.h"
#include "hud/Palette.h"
#include "match/skills/EventSkill.h"
#include "services/LTLocalization.h"
#include "stage/screen/TouchArea.h"
#include "stage/screen/UiPackages.h"
#include "ui/ScreenParts.h"

#include <utility>

namespace drevan {

using engine::Vector2;
using engine::Vector3;

TouchButton::TouchButton(engine::SceneObject& object, bool canBeSwiped)
    : parts(object),
      pressed(object.GetScene().GetEngine().Get<stage::UiPackages>().Load<stage::Sprite>("ui://Match/touch-pressed"))
{
    auto& area = object.AddComponent<stage::TouchArea>();
    area.onPress = [this](stage::TouchEvent& event) {
        // Marks the touch as taken. TouchJoystick::OnPress, for one, ignores a press that already
        // has a handler.
        event.handler = &parts.Object();
        Press(true);
    };
    area.onRelease = [this](stage::TouchEvent&) { Press(false); };
    object.AddComponent<stage::SwipeArea>().onSwipe = [this](stage::Swipe direction) { Swipe(direction); };
    parts.Get<stage::Image>("UpArrow").Object().SetActive(canBeSwiped);
}

void TouchButton::Press(bool on)
{
    engine::Input& input = parts.Object().GetScene().GetEngine().input;
    isHeld = on;
    on ? input.Press(parts.Object().name) : input.Release(parts.Object().name);
    // A swipe lasts no longer than the hold it belongs to, so both a new press and a release end
    // it.
    for (const char* swipe : {TouchInputDevice::kSwipeUp, TouchInputDevice::kSwipeDown})
        input.Release(swipe);
    UpdateColours();
}

/// Presses the button again together with the swipe, so that the swipe counts even if the finger leaves in the same
/// frame.
void TouchButton::Swipe(stage::Swipe direction)
{
    const bool isUp = direction == stage::Swipe::Up;
    if (!isUp && direction != stage::Swipe::Down) return; // a vertical swipe may begin or end in a curve
    Press(false);
    Press(true);
    // This has to come last, because Press releases both swipe inputs.
    parts.Object().GetScene().GetEngine().input.Press(isUp ? TouchInputDevice::kSwipeUp : TouchInputDevice::kSwipeDown);
}

void TouchButton::UpdateColours()
{
    // If the sprite for the pressed state is missing, the normal one stays and only the colours
    // change.
    background.sprite = isHeld && pressed ? pressed : normal;
    icon.colour = name.colour = skillFaceName.colour = isHeld ? Palette::kNight : Palette::kChalk;
    skillIcon.colour = skillCaption.colour = isHeld ? Palette::kNight : Palette::kSun;
}

void TouchButton::PutAt(Vector3 place, Vector2 size)
{
    parts.Object().transform.SetLocalPosition(place);
    widget.size = size;
}

void TouchButton::Show(const ButtonFace* newFace, const PlayerSkill* skill)
{
    parts.Object().SetActive(newFace);
    if (!newFace) return;
    // Compares addresses, not contents. Passing the same face again leaves text and icon alone and
    // doesn't restart the animation, so callers should keep one ButtonFace object for each face.
    if (std::exchange(face, newFace) != newFace) {
        name.text = skillFaceName.text = LTLocalization::GetText(newFace->text);
        SetPicture(icon, std::string("ui://Common/icon-") + newFace->icon);
        motion.Play("change");
    }
    plainFace.SetActive(!skill);
    skillFace.SetActive(skill);
    // The ring fills up while the skill cools down: with a quarter of the time remaining it is at
    // 0.75, and it is full when the skill is ready.
    if (skill) cooldownRing.fill = 1 - skill->CooldownRemainingRatio();
}

} // namespace drevan
