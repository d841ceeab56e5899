/*
 * Draws a trail out of frozen copies of a model's mesh, using a limited set of child objects.
 * StartTrail has PlaceImage choose an inactive child, hand it the model and material settings and
 * activate it. The child's own routine then bakes the mesh, changes the material values frame by
 * frame and finally deactivates the child, which frees it for reuse. SetTarget has to come before
 * StartTrail, since nothing is placed without a target.
 */
#include "presentation/MotionTrialEx.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "stage/MeshRenderer.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;

// A single image

float MotionTrailRenderer::Frames() const
{
    // Rates such as valueDetail count per thirtieth of a second: at 60 frames a second this
    // returns 0.5, so fades last about equally long at any frame rate.
    constexpr float kFrameRate = 30;
    return GetEngine().clock.FrameTime() * kFrameRate;
}

void MotionTrailRenderer::Set(const std::string& value, float to)
{
    auto* shown = Object().GetComponent<stage::MeshRenderer>();
    for (size_t i = 0; shown && i < shown->materials.size(); ++i)
        shown->Own(i).Set(value, {to});
}

void MotionTrailRenderer::TakeImage()
{
    auto* shown = Object().GetComponent<stage::MeshRenderer>();
    if (!shown || !skinMesh) return;
    shown->mesh = skinMesh->Bake();
    const engine::Transform& model = skinMesh->Object().transform;
    Object().transform.SetPosition(model.Position());
    Object().transform.SetRotation(model.Rotation());
    Object().transform.SetScale(model.Scale());
}

void MotionTrailRenderer::TrailStartRenderer()
{
    StopRoutines();
    TakeImage();
    StartRoutine(Fade());
}

engine::Routine MotionTrailRenderer::Fade()
{
    constexpr float kGone = 0.9f;
    // With valueDetail at 0.1 and 30 frames a second, nine frames show 0 to 0.8. The 0.001 keeps a
    // sum rounded to just under 0.9 from adding a tenth.
    for (float fade = 0; fade < kGone - 0.001f; fade += valueDetail * Frames()) {
        Set(valueName, fade);
        co_await engine::NextFrame();
    }
    Object().SetActive(false);
}

void MotionTrailRenderer::SingleStartRenderer()
{
    StopRoutines();
    isStopping = false;
    StartRoutine(Follow());
}

engine::Routine MotionTrailRenderer::Follow()
{
    constexpr float kLargest = 1.3f, kGrowth = 0.06f, kGone = 1.1f;
    Set(valueName, 0);
    // Grows from 1 to 1.3 in five thirtieths of a second, then holds that size until stopped.
    for (float grown = 1; !isStopping; grown = std::min(grown + kGrowth * Frames(), kLargest)) {
        TakeImage();
        Set(size, grown);
        co_await engine::NextFrame();
    }
    for (float fade = 0; fade < kGone; fade += valueDetail * 0.5f * Frames()) {
        TakeImage();
        Set(valueName, fade);
        co_await engine::NextFrame();
    }
    Object().SetActive(false);
}

// The whole trail

void MotionTrialEx::StartTrail(TrailMode mode)
{
    StopRoutines();
    if (!target) engine::Log::Info("<color=red>TargetSkinMesh is null</color>");
    if (valueName.empty()) engine::Log::Info("<color=red>ValueName is null</color>");
    if (mode == TrailMode::Shell) {
        currentShell = PlaceImage();
        if (currentShell) currentShell->SingleStartRenderer();
    } else {
        StartRoutine(LeaveImages());
    }
    if (useLifeTime) StartRoutine(EndInTime());
}

void MotionTrialEx::StopTrail(TrailMode mode)
{
    if (mode == TrailMode::Shell) {
        if (currentShell) currentShell->StopTrail();
        return;
    }
    target = nullptr;
    StopRoutines();
    for (const auto& image : Object().Children())
        image->SetActive(false);
}

engine::Routine MotionTrialEx::LeaveImages()
{
    for (;;) {
        // With the default values an image lasts about 0.3 seconds and a new one is due every 0.1,
        // so about three are out at once. If none is free, this turn is skipped.
        if (MotionTrailRenderer* image = PlaceImage()) image->TrailStartRenderer();
        co_await engine::Seconds(exportSpeedDelay);
    }
}

engine::Routine MotionTrialEx::EndInTime()
{
    co_await engine::Seconds(effectLifeTime);
    StopRoutines();
}

MotionTrailRenderer* MotionTrialEx::PlaceImage()
{
    auto* model = target ? target->GetComponent<stage::MeshRenderer>() : nullptr;
    const auto& images = Object().Children();
    const auto free = std::ranges::find_if(images, [](const auto& image) { return !image->IsActiveSelf(); });
    auto* image = model && free != images.end() ? (*free)->GetComponent<MotionTrailRenderer>() : nullptr;
    if (!image) return nullptr;
    image->skinMesh = model;
    image->valueName = valueName;
    image->size = size;
    image->valueDetail = valueDetail;
    // The caller must start one of the image's routines next, because their end is what makes it
    // inactive and free again.
    image->Object().SetActive(true);
    return image;
}

} // namespace drevan
