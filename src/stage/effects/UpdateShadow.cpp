/*
 * Passes the object's position, the light's direction and the shadow settings to the materials
 * below the object that use the shader "ProjectedShadow". This happens every frame, so moving the
 * object or the light takes effect without further calls.
 */
#include "stage/effects/UpdateShadow.h"

#include "engine/Engine.h"
#include "stage/MeshRenderer.h"

namespace drevan::stage {

void UpdateShadow::OnLateFrame()
{
    const engine::SceneObject* light = GetEngine().scene.FindByTag("MainLight");
    // Without a tagged light, the shadow falls straight down. Otherwise the light shines along its
    // own z axis.
    const engine::Vector3 direction =
        light ? light->transform.Rotation() * engine::Vector3{0, 0, 1} : engine::Vector3{0, -1, 0};
    const engine::Vector3 place = Object().transform.Position();
    for (auto* renderer : Object().GetComponentsBelow<MeshRenderer>())
        for (size_t i = 0; i < renderer->materials.size(); ++i) {
            if (!renderer->materials[i] || renderer->materials[i]->shader != "ProjectedShadow") continue;
            Material& material = renderer->Own(i);
            material.Set("_WorldPos", {place.x, place.y, place.z, 0});
            material.Set("_ShadowProjDir", {direction.x, direction.y, direction.z, 0});
            material.Set("_ShadowPlane", shadowPlane);
            material.Set("_ShadowFadeParams", shadowFadeParam);
            material.Set("_ShadowFalloff", {shadowFallOff});
        }
}

} // namespace drevan::stage
