#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Sprite.h"
#include "stage/screen/Touching.h"
#include "stage/sound/Sound.h"

#include <functional>
#include <optional>
#include <string>

namespace drevan::stage {

/// Can be clicked and, if it is a toggle, switched. It shows its state with the Image of its object and with the Label
/// of the child "title", which it makes when they are missing. The Image of a child "sign" has the title's colour and
/// stands before a title that the button has made.
class Button : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::string title;
    engine::Asset<Sprite> sprite;
    // What takes the sprite's place; without one the sprite stays.
    engine::Asset<Sprite> pressed, disabled, selected;
    float pressedShift = 4; ///< by which the title sinks
    engine::Colour titleColour{0.96f, 0.95f, 0.91f};
    std::optional<engine::Colour> pressedColour, disabledColour, selectedColour; ///< of the title

    bool isToggle = false;
    bool isOn = false; ///< as a toggle
    bool isUsable = true;
    engine::Asset<Sound> sound; ///< of each click; that of ScreenSounds without one
    float volume = 1;

    std::function<void()> onClick;
    std::function<void(bool isOn)> onSwitch;

    bool TakesFocus() const override { return isUsable; }
    /// A switch is on at its right end. Toggles whose switching nobody hears show which one of several is chosen.
    bool Turn(int steps) override;
    /// What a person's click does.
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
    void OnPress(Touching& touching) override;
    void OnRelease(Touching&) override { isHeld = false; }
    void OnClick(Touching& touching) override;

private:
    void Show();
    class Label* FindTitle();
    Label& MakeTitle();

    bool isHeld = false;
    bool hasSignBesideTitle = false;
    float shift = 0; ///< of the title now
};

} // namespace drevan::stage
