#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Sprite.h"
#include "stage/screen/Touching.h"

#include <algorithm>
#include <functional>
#include <string>

namespace drevan::stage {

/// Once it is clicked a person can write into it, for as long as it has the focus, and move the caret. The child "text"
/// shows what is written, or the hint; its child "caret" stands where writing goes on.
class TextField : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::string text;
    std::string hint;                       ///< shown while it is empty
    int most = 0;                           ///< characters; 0 for any number
    bool isSecret = false;                  ///< dots are shown instead
    engine::Asset<Sprite> sprite, active;   ///< of its Image; the second one while somebody writes
    std::function<void()> onChange, onDone; ///< done is when the return key is pressed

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
    void OnClick(Touching& touching) override;
    void OnDeselect() override
    {
        isWriting = false;
        behindCaret = 0;
    }

private:
    void Show();
    std::string AsSeen(std::string part) const;
    /// Where writing goes on.
    size_t CaretPlace() const { return text.size() - std::min(behindCaret, text.size()); }

    size_t behindCaret = 0; ///< so many bytes of the text
    bool isWriting = false;
    bool hasBegun = false; ///< the keys that have done so are no text
};

} // namespace drevan::stage
