#pragma once

#include "engine/Component.h"
#include "stage/screen/TouchEvent.h"

#include <functional>

namespace drevan::stage {

enum class Swipe { None, Left, Right, Up, Down, UpLeft, UpRight, DownLeft, DownRight };

/// Reports swipes that begin on its widget, while the finger is still down.
class SwipeArea : public engine::Component, public TouchHandler {
public:
    float least = 30; ///< shortest movement that counts as a swipe, in canvas units

    std::function<void(Swipe)> onSwipe; ///< called for the first swipe of a finger, and whenever its direction changes

    static void Describe(auto& fields) { fields.Field("least", &SwipeArea::least); }

protected:
    void OnPress(TouchEvent&) override { last = Swipe::None; }
    void OnMove(TouchEvent& event) override;

private:
    Swipe last = Swipe::None;
};

} // namespace drevan::stage
