#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Sprite.h"
#include "stage/screen/Touching.h"

#include <functional>
#include <string>

namespace drevan::stage {

/// Once it is clicked a person can write into it, for as long as it has the focus. The child "text" shows what is
/// written, or the hint; its child "caret" stands where writing goes on.
class TextField : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::string text;
    std::string hint;                       ///< shown while it is empty
    int most = 0;                           ///< characters; 0 for any number
    bool isSecret = false;                  ///< dots are shown instead
    engine::Asset<Sprite> sprite, active;   ///< of its Image; the second one while somebody writes
    std::function<void()> onChange, onDone; ///< done is when the return key is pressed

    bool TakesFocus() const override { return true; }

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
    void OnClick(Touching& touching) override;
    void OnDeselect() override { isWriting = false; }

private:
    void Show();

    bool isWriting = false;
    bool hasBegun = false; ///< the keys that have done so are no text
};

} // namespace drevan::stage
