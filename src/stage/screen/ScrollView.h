#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Touching.h"

#include <functional>

namespace drevan::stage {

/// Shows a part of its child "content", which a finger, the wheel or keys move. The child "thumb", if there is one,
/// shows which part. It and the child "track" are gone while all is seen.
class ScrollView : public engine::Component, public TouchHandler, public MenuItem {
public:
    bool isAcross = false;       ///< from left to right instead of from top to bottom
    float position = 0;          ///< how far the content is moved, in units
    std::function<void()> onEnd; ///< the end of the content came into view

    /// How far it can be moved.
    float Range() const;
    bool IsAtEnd() const { return position >= Range() - 0.5f; }
    /// Moves the view that the object lies in, if it lies in one, until all of it is seen.
    static void Reveal(const engine::SceneObject& object);

    /// Unless something in it can have the focus.
    bool TakesFocus() const override;
    bool Scroll(int steps) override;

    static void Describe(auto& fields) { fields.Field("isAcross", &ScrollView::isAcross); }

protected:
    void OnLateFrame() override;
    void OnPress(Touching&) override { speed = 0; }
    void OnMove(Touching& touching) override;
    void OnRelease(Touching&) override;
    void OnEnter() override { isUnderMouse = true; }
    void OnLeave() override { isUnderMouse = false; }

private:
    float Along(engine::Vector2 v) const { return isAcross ? v.x : v.y; }
    void Move();
    void Arrange();

    float speed = 0;     ///< units a second, after the finger left
    double movedAt = 0;  ///< when a finger last moved it
    bool isHeld = false; ///< a finger moves it
    bool isUnderMouse = false;
    bool wasAtEnd = false;
};

} // namespace drevan::stage
