#pragma once

#include "engine/Component.h"

namespace drevan::stage {

/// A component that can get the focus from a ButtonMenu.
class MenuItem {
public:
    virtual ~MenuItem() = default;

    virtual bool TakesFocus() const = 0;
    /// Changes the value of the item after the user has pressed right (1) or left (-1). Returns false if the item has
    /// no value.
    virtual bool Turn(int /*steps*/) { return false; }
    /// Scrolls the item after the user has pressed down (1) or up (-1). Returns false if it can't scroll any further.
    virtual bool Scroll(int /*steps*/) { return false; }
};

/// Makes the frame of a ButtonMenu surround this object while an item in it has the focus. Used for the rows of
/// settings, for example.
class FocusArea : public engine::Component {};

} // namespace drevan::stage
