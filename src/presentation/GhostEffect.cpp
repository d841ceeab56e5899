/*
 * While the trail is on, bakes the object's mesh at intervals into a list of snapshots and draws
 * them until their life is over. Intervals run on frame time, ages on unscaled time.
 */
#include "presentation/GhostEffect.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Graphics.h"
#include "stage/MeshRenderer.h"

namespace drevan {

void GhostEffect::OnFrame()
{
    if (!OpenAfterImage) return;
    elapsed += GetEngine().clock.FrameTime();
    if (elapsed >= IntervalTime) SpawnSnapshot();
    DrawSnapshots();
}

void GhostEffect::SpawnSnapshot()
{
    elapsed = 0;
    auto* shown = Object().GetComponent<stage::MeshRenderer>();
    if (!shown || shown->materials.empty() || !shown->materials[0]) {
        // With no material to copy, the trail switches itself off instead of trying again each
        // frame.
        OpenAfterImage = false;
        return;
    }
    // Each snapshot gets its own copy, because its alpha differs and the object's material must
    // stay as it is.
    auto material = engine::Asset<stage::Material>::Make(*shown->materials[0]);
    material->blend = stage::Blend::Fade;
    material->queue = 3000; // after everything opaque
    snapshots.push_back({shown->Bake(), std::move(material), Object().transform.WorldMatrix(), InitialAlpha,
                         GetEngine().clock.UnscaledTime(), SurvivalTime});
}

void GhostEffect::DrawSnapshots()
{
    const double now = GetEngine().clock.UnscaledTime();
    std::erase_if(snapshots, [now](const GhostSnapshot& old) { return old.lifeTime < now - old.spawnTime; });
    for (GhostSnapshot& snapshot : snapshots) {
        // The factor multiplies what the last frame left, so the fade is faster than linear: with
        // a life of 0.1 s, ages of 0.02 and 0.04 s give 0.8 and then 0.8 * 0.6 = 0.48.
        snapshot.alpha *= 1 - static_cast<float>(now - snapshot.spawnTime) / snapshot.lifeTime;
        snapshot.material->colour = AfterImageColor;
        snapshot.material->colour.alpha = snapshot.alpha;
        GetEngine().Get<stage::Graphics>().DrawOnce(snapshot.mesh, snapshot.material, snapshot.matrix, Object().layer);
    }
}

} // namespace drevan
