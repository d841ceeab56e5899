#pragma once

#include "animation/HumanoidAnimation.h"
#include "developer/CustomSlider.h"
#include "engine/Component.h"
#include "stage/Label.h"

#include <memory>
#include <string>

namespace drevan {

class SHumanoidInfo;

/// Plays a clip file with a player model and shows the ball where the player touches it. Its object needs the children
/// "Canvas", with the controls, and "Ball".
class AnimationViewer : public engine::Component {
public:
    /// Plays a clip file. Returns false, after logging an error, if the file isn't a clip. The previous clip then
    /// stays loaded.
    bool LoadAnimation(const std::string& path);
    void Play() { SetPaused(false); }
    void Pause() { SetPaused(true); }
    void TogglePlay() { SetPaused(!paused); }

    /// Creates a player model to play clips with.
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
    int32_t contactFrame = -1; ///< -1 if the ball isn't touched
    IntVector3 contactPosition;
    std::unique_ptr<HumanoidAnimation> animation;
    SHumanoidInfo* model = nullptr;
    bool paused = false;
    stage::Label *playText = nullptr, *animName = nullptr;
    CustomSlider* slider = nullptr;
    engine::SceneObject* ball = nullptr;
};

} // namespace drevan
