/*
 * Collects the particle systems and the first animation when it is created, then starts or stops
 * them together, passing over those destroyed since.
 */
#include "presentation/ParticalMgr.h"

#include "engine/SceneObject.h"
#include "stage/effects/Particles.h"
#include "stage/motion/Animation.h"

namespace drevan {

void ParticalMgr::OnCreate()
{
    for (stage::Particles* system : Object().GetComponentsBelow<stage::Particles>())
        Systems.emplace_back(system);
    const auto animations = Object().GetComponentsBelow<stage::Animation>();
    if (!animations.empty()) Anim = animations[0];
}

void ParticalMgr::OnStart()
{
    // Play can come before this, as when a pool makes a copy and starts it at once. Without
    // hasPlayed that start would be undone here.
    if (Anim && !hasPlayed) Anim->Stop(); // it may have started by itself
}

void ParticalMgr::Play()
{
    hasPlayed = true;
    for (const auto& system : Systems)
        if (system) system->Play();
    if (!Anim) return;
    Anim->Stop();
    Anim->Play();
}

void ParticalMgr::Stop()
{
    for (const auto& system : Systems)
        if (system) system->Stop();
    if (Anim) Anim->Stop();
}

} // namespace drevan
