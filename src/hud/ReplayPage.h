#pragma once

#include "hud/MatchRegion.h"
#include "presentation/CameraViews.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Slider.h"

namespace drevan {

/// The controls of a replay: pause, a slider to any moment, three cameras and an exit.
class ReplayPage : public MatchRegion {
public:
    explicit ReplayPage(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnHandOver(Match& match) override;
    void MatchReplayEvent(const Match& match);
    void PauseReplay(bool on);
    void OnCloseReplay();

    static constexpr std::array<CameraViewType, 3> cameraMoveType{CameraViewType::classic, CameraViewType::followview,
                                                                  CameraViewType::backview};

    stage::Slider& replaySlider = Get<stage::Slider>("Bar/n2");
    stage::Image& pauseSign = Get<stage::Image>("Bar/n4/sign");
    std::array<stage::Button*, 3> replayCamer = GetRow<stage::Button, 3>("Bar/CamBtn_", 1);
    bool isBtnPause = false, wasPaused = false;
    int32_t skipValue = -1; ///< frame from which the replay may end by itself, or -1
};

} // namespace drevan
