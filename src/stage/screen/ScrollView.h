#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/TouchEvent.h"

#include <functional>

namespace drevan::stage {

/// Shows a part of its child "content", which can be scrolled with a finger, the mouse wheel or keys. The optional
/// children "thumb" and "track" form the scroll bar. They are hidden while all of the content is visible.
class ScrollView : public engine::Component, public TouchHandler, public MenuItem {
public:
    bool isAcross = false;       ///< scrolls horizontally
    float position = 0;          ///< how far the content is scrolled, in canvas units
    std::function<void()> onEnd; ///< called when the end of the content comes into view

    /// Returns the largest possible `position`.
    float Range() const;
    bool IsAtEnd() const { return position >= Range() - 0.5f; }
    /// Scrolls the ScrollView around an object, if there is one, until the whole object is visible.
    static void Reveal(const engine::SceneObject& object);

    /// True if the content can be scrolled and contains nothing that can take the focus itself.
    bool TakesFocus() const override;
    bool Scroll(int steps) override;

    static void Describe(auto& fields) { fields.Field("isAcross", &ScrollView::isAcross); }

protected:
    void OnLateFrame() override;
    void OnPress(TouchEvent&) override { speed = 0; }
    void OnMove(TouchEvent& event) override;
    void OnRelease(TouchEvent&) override;
    void OnEnter() override { isUnderMouse = true; }
    void OnLeave() override { isUnderMouse = false; }

private:
    float Along(engine::Vector2 v) const { return isAcross ? v.x : v.y; }
    void Move();
    void Arrange();

    float speed = 0;     ///< canvas units per second, after the finger has left
    double movedAt = 0;  ///< when a finger last moved the content
    bool isHeld = false; ///< a finger is moving the content
    bool isUnderMouse = false;
    bool wasAtEnd = false;
};

} // namespace drevan::stage
