#pragma once

#include "engine/Component.h"

namespace drevan::stage {

/// A component to which a ButtonMenu can give the focus.
class MenuItem {
public:
    virtual ~MenuItem() = default;

    virtual bool TakesFocus() const = 0;
    /// Keys that point to the right (1) or to the left (-1) change its value. False when it has none.
    virtual bool Turn(int /*steps*/) { return false; }
    /// Keys that point down (1) or up (-1) move what it shows. False when there is no more that way.
    virtual bool Scroll(int /*steps*/) { return false; }
};

/// The frame around something that has the focus goes around its object instead, such as the row of a setting.
class FocusArea : public engine::Component {};

} // namespace drevan::stage
