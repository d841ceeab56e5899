#pragma once

#include "engine/Component.h"
#include "engine/Timers.h"

#include <string>

namespace drevan {

namespace stage {
class Camera;
}

/// Measures the screen and tells all others how they fit on it, beside a notch if there is one.
class ScreenAdaptation : public engine::Component {
public:
    static ScreenAdaptation* Instance() { return instance.Get(); }

    /// The phone describes its screen: its long side, its short side and how wide the notch is, in pixels with "|"
    /// between them.
    void ReceiveScreenParam(const std::string& text);
    /// Lets the camera fill only what lies between the notch and its like at the other end.
    void SetCameraRectToNotchMode(stage::Camera& camera) const;

protected:
    void OnCreate() override;

private:
    void Compute();

    static inline engine::Handle<ScreenAdaptation> instance;
    bool notchMode = false;
    int notchWidth = 0; ///< at either end
    int longSide = 0, shortSide = 0;
    engine::Timer timer;
};

} // namespace drevan
