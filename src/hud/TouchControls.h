#pragma once

#include "hud/MatchRegion.h"
#include "hud/TouchJoystick.h"
#include "stage/screen/TouchArea.h"

namespace drevan {

/// Handles fingers that touch no button. They switch from keys to touch controls, and on the left half of the screen
/// the stick comes to them.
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
