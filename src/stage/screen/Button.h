#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Sprite.h"
#include "stage/screen/TouchEvent.h"
#include "stage/sound/Sound.h"

#include <functional>
#include <optional>
#include <string>

namespace drevan::stage {

/// A button that can be clicked or, as a toggle, switched on and off. Shows its state with the Image of its object and
/// the Label of the child "title", which are created if they are missing. The Image of a child "sign" has the colour of
/// the title, and is placed to the left of it if the button has created the title.
class Button : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::string title;
    engine::Asset<Sprite> sprite;
    // Replace `sprite` in these states, unless they are empty.
    engine::Asset<Sprite> pressed, disabled, selected;
    float pressedShift = 4; ///< how far the title sinks while the button is pressed, in canvas units
    engine::Colour titleColour{0.96f, 0.95f, 0.91f};
    /// Colours of the title in these states. Those that aren't set are like `titleColour`.
    std::optional<engine::Colour> pressedColour, disabledColour, selectedColour;

    bool isToggle = false;
    bool isOn = false; ///< only for toggles
    bool isUsable = true;
    engine::Asset<Sound> sound; ///< played on each click; ScreenSounds::click if empty
    float volume = 1;

    std::function<void()> onClick;
    std::function<void(bool isOn)> onSwitch;

    bool TakesFocus() const override { return isUsable; }
    /// Switches a toggle on (right) or off (left). Toggles without `onSwitch` ignore this: they only show which one of
    /// several items is selected.
    bool Turn(int steps) override;
    /// Does the same as a click by the user.
    void Click();
    void Switch(bool on);

    static void Describe(auto& fields)
    {
        fields.Field("title", &Button::title)
            .Field("sprite", &Button::sprite)
            .Field("pressed", &Button::pressed)
            .Field("disabled", &Button::disabled)
            .Field("selected", &Button::selected)
            .Field("pressedShift", &Button::pressedShift)
            .Field("titleColour", &Button::titleColour)
            .Field("pressedColour", &Button::pressedColour)
            .Field("disabledColour", &Button::disabledColour)
            .Field("selectedColour", &Button::selectedColour)
            .Field("isToggle", &Button::isToggle)
            .Field("isOn", &Button::isOn)
            .Field("isUsable", &Button::isUsable)
            .Field("sound", &Button::sound)
            .Field("volume", &Button::volume);
    }

protected:
    void OnCreate() override { Show(); }
    void OnLateFrame() override { Show(); }
    void OnPress(TouchEvent& event) override;
    void OnRelease(TouchEvent&) override { isHeld = false; }
    void OnClick(TouchEvent& event) override;

private:
    void Show();
    class Label* FindTitle();
    Label& MakeTitle();

    bool isHeld = false;
    bool hasSignBesideTitle = false;
    float shift = 0; ///< how far the title is shifted now
};

} // namespace drevan::stage
