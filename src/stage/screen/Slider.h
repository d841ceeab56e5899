#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/TouchEvent.h"

#include <functional>

namespace drevan::stage {

/// A value within a range: a progress bar or, if `isUsable` is set, a slider. The child "fill" is as long as the value,
/// and the child "knob" marks its end.
class Slider : public engine::Component, public TouchHandler, public MenuItem {
public:
    float least = 0;
    float most = 100;
    float step = 0; ///< distance between the possible values; 0 for any value
    float value = 0;
    bool isUsable = false;               ///< the user can move the slider
    std::function<void(float)> onChange; ///< called when the user changes the value

    void Set(float newValue);
    /// True while a finger holds the slider, wherever the finger is by now.
    bool IsHeld() const { return isHeld; }
    bool TakesFocus() const override { return isUsable; }
    bool Turn(int steps) override;

    static void Describe(auto& fields)
    {
        fields.Field("least", &Slider::least)
            .Field("most", &Slider::most)
            .Field("step", &Slider::step)
            .Field("value", &Slider::value)
            .Field("isUsable", &Slider::isUsable);
    }

protected:
    void OnCreate() override { Arrange(); }
    void OnLateFrame() override { Arrange(); }
    void OnPress(TouchEvent& event) override { Follow(event); }
    void OnMove(TouchEvent& event) override { Follow(event); }
    void OnRelease(TouchEvent&) override { isHeld = false; }

private:
    void Arrange();
    void Follow(TouchEvent& event);
    /// Changes the value and reports it to `onChange`.
    void Move(float newValue);

    bool isHeld = false;
};

} // namespace drevan::stage
