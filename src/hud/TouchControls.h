#pragma once

#include "hud/MatchRegion.h"
#include "hud/TouchJoystick.h"
#include "stage/screen/TouchArea.h"

namespace drevan {

/// Handles touches beside the buttons. Such a touch switches from keys to touch controls and, in the left half of the
/// screen, brings the stick to the finger.
class TouchControls : public MatchRegion {
public:
    explicit TouchControls(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnMatch(Match&) override { stick.UpdateSetting(); }
    void OnHandOver(Match& match) override;
    void Touch(stage::TouchEvent& event);

    stage::TouchArea& pitch = Get<stage::TouchArea>("Pitch");
    TouchJoystick& stick;
    bool canSteer = false;
};

} // namespace drevan
