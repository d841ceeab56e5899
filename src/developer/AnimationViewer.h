#pragma once

#include "animation/HumanoidAnimation.h"
#include "developer/CustomSlider.h"
#include "engine/Component.h"
#include "stage/Label.h"

#include <memory>
#include <string>

namespace drevan {

class SHumanoidInfo;

/// Plays a clip file on a footballer and shows the ball where he touches it. Its scene has a "Canvas" with what steers
/// it, and a "Ball".
class AnimationViewer : public engine::Component {
public:
    /// False, with an error line, when the file is no clip; then the old one stays.
    bool LoadAnimation(const std::string& path);
    void Play() { SetPaused(false); }
    void Pause() { SetPaused(true); }
    void TogglePlay() { SetPaused(!paused); }

    /// A person in any kit, on whom clips are played.
    static SHumanoidInfo& LoadModel(engine::SceneObject& parent);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void BindControls();
    void OpenFile();
    void OnSliderChanged(float share);
    void SetPaused(bool on);

    int32_t frame = 0;
    int32_t contactFrame = -1; ///< none
    IntVector3 contactPosition;
    std::unique_ptr<HumanoidAnimation> animation;
    SHumanoidInfo* model = nullptr;
    bool paused = false;
    stage::Label *playText = nullptr, *animName = nullptr;
    CustomSlider* slider = nullptr;
    engine::SceneObject* ball = nullptr;
};

} // namespace drevan
