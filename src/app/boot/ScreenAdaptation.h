#pragma once

#include "engine/Component.h"
#include "engine/Timers.h"

#include <string>

namespace drevan {

namespace stage {
class Camera;
}

/// Measures the screen and sets in AppConst how the user interface fits on it, beside a notch if there is one.
class ScreenAdaptation : public engine::Component {
public:
    static ScreenAdaptation* Instance() { return instance.Get(); }

    /// Handles the phone's description of its screen: the long side, the short side and the width of the notch, in
    /// pixels and separated by "|".
    void ReceiveScreenParam(const std::string& text);
    /// Narrows the camera's viewport by the width of the notch at both ends of the screen.
    void SetCameraRectToNotchMode(stage::Camera& camera) const;

protected:
    void OnCreate() override;

private:
    void Compute();

    static inline engine::Handle<ScreenAdaptation> instance;
    bool notchMode = false;
    int notchWidth = 0; ///< in pixels; as much is left free at the other end
    int longSide = 0, shortSide = 0;
    engine::Timer timer;
};

} // namespace drevan
