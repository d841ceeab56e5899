#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Touching.h"

#include <functional>

namespace drevan::stage {

/// A value between two ends: a progress bar or, when it can be touched, a slider. The child "fill" is as long as the
/// value, the child "knob" stands at its end.
class Slider : public engine::Component, public TouchHandler, public MenuItem {
public:
    float least = 0;
    float most = 100;
    float step = 0; ///< the value is a multiple of it; 0 for any
    float value = 0;
    bool isUsable = false;               ///< a person can move it
    std::function<void(float)> onChange; ///< when a person does

    void Set(float newValue);
    /// A finger moves it, wherever on it that was put.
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
    void OnPress(Touching& touching) override { Follow(touching); }
    void OnMove(Touching& touching) override { Follow(touching); }
    void OnRelease(Touching&) override { isHeld = false; }

private:
    void Arrange();
    void Follow(Touching& touching);
    /// As a person does.
    void Move(float newValue);

    bool isHeld = false;
};

} // namespace drevan::stage
