#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Sprite.h"
#include "stage/screen/TouchEvent.h"

#include <algorithm>
#include <functional>
#include <string>

namespace drevan::stage {

/// A text field. After a click the user can type and move the caret, until the field loses the focus. The child "text"
/// shows the text or the hint; its child "caret" is placed at the caret's position.
class TextField : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::string text;
    std::string hint;                       ///< shown while the field is empty
    int most = 0;                           ///< largest number of characters; 0 for any number
    bool isSecret = false;                  ///< shows dots instead of the text
    engine::Asset<Sprite> sprite, active;   ///< for the Image of the object; `active` is shown during editing
    std::function<void()> onChange, onDone; ///< `onDone` is called when the user presses Return

    bool IsWriting() const { return isWriting; }
    bool TakesFocus() const override { return true; }
    bool Turn(int steps) override;

    static void Describe(auto& fields)
    {
        fields.Field("text", &TextField::text)
            .Field("hint", &TextField::hint)
            .Field("most", &TextField::most)
            .Field("isSecret", &TextField::isSecret)
            .Field("sprite", &TextField::sprite)
            .Field("active", &TextField::active);
    }

protected:
    void OnFrame() override;
    void OnCreate() override { Show(); }
    void OnLateFrame() override { Show(); }
    void OnClick(TouchEvent& event) override;
    void OnDeselect() override
    {
        isWriting = false;
        behindCaret = 0;
    }

private:
    void Show();
    std::string AsSeen(std::string part) const;
    /// Returns the position of the caret in the text, in bytes.
    size_t CaretPlace() const { return text.size() - std::min(behindCaret, text.size()); }

    size_t behindCaret = 0; ///< number of bytes behind the caret
    bool isWriting = false;
    bool hasJustBegun = false; ///< the key that started the editing isn't text
};

} // namespace drevan::stage
