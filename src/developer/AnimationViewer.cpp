/*
 * Loads a clip from a file that the user picks and poses a player model with it frame by frame.
 * The buttons and the slider only change `frame` and `paused`, and OnFrame turns these into a
 * pose, the ball's visibility and the slider's position. OnStart must run first, since the other
 * methods use the model and controls it finds.
 */
#include "developer/AnimationViewer.h"

#include "data/ConfigMgr.h"
#include "developer/FileDialog.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "presentation/PersonModel.h"
#include "presentation/SHumanoidInfo.h"
#include "stage/screen/Button.h"
#include "ui/Layout.h"

#include <filesystem>

namespace drevan {

using engine::SceneObject;

SHumanoidInfo& AnimationViewer::LoadModel(SceneObject& parent)
{
    PersonLook look;
    const auto table = ConfigMgr::Instance().Table();
    // Without any shirts in the configuration, the model keeps the default look.
    if (!table->TeamShirt.empty()) look.kit = TeamKit::Of(table->TeamShirt.front(), 1, false);
    return CreatePersonModel(parent, "Player", look);
}

void AnimationViewer::OnStart()
{
    GetEngine().clock.targetFrameRate = 30;
    model = &LoadModel(Object());
    ball = Object().Find("Ball");
    if (ball) ball->SetActive(false);
    BindControls();
}

void AnimationViewer::BindControls()
{
    Layout controls(Object());
    playText = &controls.Get<stage::Label>("Canvas/PlayBtn/Text");
    animName = &controls.Get<stage::Label>("Canvas/AnimName");
    slider = &controls.Get<CustomSlider>("Canvas/Slider");
    slider->onChange = [this](float value) { OnSliderChanged(value); };
    controls.Get<stage::Button>("Canvas/LoadBtn").onClick = [this] { OpenFile(); };
    controls.Get<stage::Button>("Canvas/PlayBtn").onClick = [this] { TogglePlay(); };
}

void AnimationViewer::OpenFile()
{
    FileDialog::GetOpenFileName(*Object().Find("Canvas"), std::filesystem::current_path(),
                                [this](const std::string& path) { LoadAnimation(path); });
}

bool AnimationViewer::LoadAnimation(const std::string& path)
{
    const auto text = engine::ReadFile(path);
    if (!text) {
        engine::Log::Error("{} can't be read", path);
        return false;
    }
    // The file is parsed into a separate object, so that a failure on the way leaves the current
    // clip and its touch untouched.
    auto next = std::make_unique<HumanoidAnimation>();
    next->AddExtension("football");
    if (!next->Parse(path, *text)) return false;
    if (next->FrameCount() <= 0) {
        engine::Log::Error("{} has no frames", path);
        return false;
    }
    animation = std::move(next);
    // Cleared first so that the previous clip's touch can't carry over. As `frame` is never
    // negative, -1 never matches in OnFrame.
    contactFrame = -1;
    animation->GetExtension("football")->FirstKey(contactPosition, contactFrame);
    animName->text = std::filesystem::path(path).stem().string();
    frame = 0;
    Play();
    return true;
}

void AnimationViewer::OnFrame()
{
    constexpr int32_t kStep = 3; // clips have 100 frames per second, and the viewer shows about 30
    if (!animation) return;
    ApplyPose(*animation, {.frame = frame}, model->Bones());
    // While the clip plays, the touch may be in one of the frames that are skipped.
    const bool isTouched = contactFrame >= frame && contactFrame < frame + (paused ? 1 : kStep);
    // With `frame` at 30 and the touch at 31, the ball shows during play, as 31 lies in 30 to 32,
    // but not when paused, when only frame 30 counts.
    if (ball) {
        ball->SetActive(isTouched);
        ball->transform.SetLocalPosition(contactPosition.ToEngineVector());
    }
    if (paused) return;
    slider->Set(float(frame) / float(animation->FrameCount()));
    frame += kStep;
    if (frame > animation->FrameCount()) frame = 0;
}

void AnimationViewer::OnSliderChanged(float share)
{
    // OnFrame moves the slider too, so only changes made while it has the focus count as the
    // user's and pause the clip.
    if (!animation || !slider->Selected) return;
    frame = int32_t(float(animation->FrameCount()) * share);
    Pause();
}

void AnimationViewer::SetPaused(bool on)
{
    paused = on;
    playText->text = paused ? "Play" : "Pause";
}

} // namespace drevan
