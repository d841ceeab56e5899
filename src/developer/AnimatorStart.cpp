/*
 * Reads the rig and the clips from the animation package at the start, then advances the chosen
 * clip by one frame per call of OnFrame.
 */
#include "developer/AnimatorStart.h"

#include "animation/AnimationPackage.h"
#include "developer/AnimationViewer.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/PackageSource.h"

namespace drevan {

void AnimatorStart::OnStart()
{
    hi = &AnimationViewer::LoadModel(Object());
    auto* packages = engine::PackageSource::Current();
    const engine::AssetPackage* package = packages ? packages->LoadAssetBundle(AnimationPackage::kName) : nullptr;
    // Without a package or a rig, `animation` stays null and OnFrame leaves the model alone.
    if (!package || !(rig = AnimationPackage::ReadRig(*package))) return;
    database.Load(AnimationPackage::ReadClips(*package), *rig);
    // The default of 914 needs at least 915 clips.
    if (number >= 0 && size_t(number) < database.Animations().size())
        animation = &database.GetAnimation(number);
    else
        engine::Log::Error("There is no clip {}", number);
}

void AnimatorStart::OnFrame()
{
    if (!animation) return;
    ApplyPose(*animation, {.frame = frame}, hi->Bones());
    if (++frame > animation->FrameCount()) frame = 0;
}

} // namespace drevan
