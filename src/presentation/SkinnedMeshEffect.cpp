/*
 * Draws an effect over a model's body by giving its parts a second material, and ends it by
 * cutting their lists back to one. Both calls search for the parts anew, and without a target they
 * do nothing.
 */
#include "presentation/SkinnedMeshEffect.h"

#include "engine/SceneObject.h"
#include "stage/MeshRenderer.h"

namespace drevan {

namespace {

/// Returns the parts of the body, which are those with levels of detail.
std::vector<stage::MeshRenderer*> PartsOf(const engine::SceneObject* model)
{
    if (!model) return {};
    auto parts = model->GetComponentsBelow<stage::MeshRenderer>();
    std::erase_if(parts, [](const stage::MeshRenderer* part) {
        return part->Object().name.find("LOD") == std::string::npos || !part->mesh || part->mesh->Bones().empty();
    });
    return parts;
}

} // namespace

void SkinnedMeshEffect::StartEffect()
{
    // Parts that already have a second material are skipped, so starting twice doesn't stack the
    // effect.
    for (stage::MeshRenderer* part : PartsOf(target.Get()))
        if (part->materials.size() == 1) part->materials.push_back(effect);
}

void SkinnedMeshEffect::StopEffect()
{
    for (stage::MeshRenderer* part : PartsOf(target.Get()))
        if (part->materials.size() > 1) part->materials.resize(1);
}

} // namespace drevan
