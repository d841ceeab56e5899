/*
 * Keeps a button's look in step with its public fields and turns input into callbacks. Show runs
 * at creation and again in each OnLateFrame, so other code just sets fields such as `isOn` or
 * `title` and the Image and Label follow. A touch reaches Click through OnClick, and a menu step
 * reaches it through Turn. Click then plays the sound, flips a toggle through Switch and calls
 * `onClick`.
 */
#include "stage/screen/Button.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Label.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/screen/Widget.h"

namespace drevan::stage {

using engine::Colour;

namespace {

constexpr float kSignGap = 12; ///< gap between the sign and the title, in canvas units

} // namespace

Label* Button::FindTitle()
{
    // An existing child "title" is final: if it has no Label, the result is null and no second
    // title is made.
    if (const engine::SceneObject* child = Object().Find("title")) return child->GetComponent<Label>();
    return title.empty() ? nullptr : &MakeTitle();
}

Label& Button::MakeTitle()
{
    const auto* sign = Object().FindComponent<Widget>("sign");
    const float room = sign ? sign->size.x + kSignGap : 0;
    hasSignBesideTitle = sign;
    engine::SceneObject& child = Object().GetScene().Create("title", &Object());
    child.transform.SetLocalPosition({room / 2, 0, 0});
    // The anchors span the button, so the size is added to its own. A button 200 wide with a sign
    // of 40 has a `room` of 52 and a title 200 - 24 - 52 = 124 wide, moved 26 to the right.
    auto& widget = child.AddComponent<Widget>(engine::Vector2{-24 - room, -8}); // size relative to the button
    widget.anchor = {0, 0};
    widget.anchorTo = {1, 1};
    auto& label = child.AddComponent<Label>(title, 22);
    label.font = "Bold";
    label.smallest = 18;
    Canvas* canvas = sign ? Canvas::Of(Object()) : nullptr;
    if (canvas) canvas->Arrange(); // the sign's position depends on the laid-out size of the title
    return label;
}

void Button::Show()
{
    const bool isDown = isHeld && isUsable, isChosen = isToggle && isOn;
    const auto& state = !isUsable ? disabled : isDown ? pressed : isChosen ? selected : sprite;
    auto* image = Object().GetComponent<Image>();
    if (!image && sprite) image = &Object().AddComponent<Image>();
    if (image && sprite) image->sprite = state ? state : sprite;

    const std::optional<Colour> ofState = !isUsable  ? disabledColour
                                          : isDown   ? pressedColour
                                          : isChosen ? selectedColour
                                                     : std::nullopt;
    const Colour colour = ofState.value_or(titleColour);
    engine::SceneObject* sign = Object().Find("sign");
    if (auto* shown = sign ? sign->GetComponent<Image>() : nullptr) shown->colour = colour;

    Label* label = FindTitle();
    if (!label) return;
    // An empty `title` adopts the label's text once. From then on the field overwrites the label,
    // so later changes must go to `title`.
    if (title.empty()) title = label->text;
    label->text = title;
    label->colour = colour;

    const auto* widget = Object().GetComponent<Widget>();
    const float newShift = !isDown ? 0 : widget && widget->IsDownward() ? pressedShift : -pressedShift;
    engine::Transform& place = label->Object().transform;
    // Adds just the change since the last call, which keeps the title's own position and stops the
    // shift from adding up while the button is held.
    place.SetLocalPosition(place.LocalPosition() + engine::Vector3{0, newShift - shift, 0});
    shift = newShift;
    if (sign && hasSignBesideTitle)
        sign->transform.SetLocalPosition({-(label->TextSize().x + kSignGap) / 2, place.LocalPosition().y, 0});
}

void Button::OnPress(TouchEvent& event)
{
    if (event.handler) return;
    event.handler = &Object();
    isHeld = true;
    if (isUsable) GetEngine().Get<Pointer>().Select(&Object());
}

void Button::OnClick(TouchEvent& event)
{
    if (event.handler) return;
    // Claimed even if the button is disabled, since Click checks `isUsable` later.
    event.handler = &Object();
    Click();
}

bool Button::Turn(int steps)
{
    if (!isToggle || !onSwitch) return false;
    // Turning right when already on changes nothing but still returns true, so ButtonMenu keeps
    // the focus here.
    if (isOn != (steps > 0)) Click();
    return true;
}

void Button::Click()
{
    if (!isUsable) return;
    auto& sounds = GetEngine().Get<ScreenSounds>();
    sound ? sounds.Play(sound, volume) : sounds.Play(sounds.click, sounds.clickVolume);
    // Switches first, so that `onClick` sees the new `isOn`.
    if (isToggle) Switch(!isOn);
    CallIfSet(onClick);
}

void Button::Switch(bool on)
{
    if (on == isOn) return;
    isOn = on;
    CallIfSet(onSwitch, on);
}

} // namespace drevan::stage
