/*
 * Builds one merged mesh from chosen parts of a model and shows it on the model's top object with
 * the shadow material. Both entry points collect the parts that follow bones, choose among them by
 * name and hand the choice to CombineSkinnedMeshes. The merged mesh comes from SharedLooks, so
 * models with the same parts in the same order share it.
 */
#include "presentation/SkinnedMeshCombiner.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "presentation/SharedLooks.h"
#include "stage/MeshRenderer.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using stage::MeshRenderer;

namespace {

using Parts = std::vector<MeshRenderer*>;

/// Collects all parts that follow bones, including hidden ones.
void CollectParts(const SceneObject& object, Parts& parts)
{
    // The search starts with the children and leaves out the model's own renderer. The shadow mesh
    // that is put there is therefore not collected when a model is combined again.
    for (const auto& child : object.Children()) {
        auto* renderer = child->GetComponent<MeshRenderer>();
        if (renderer && renderer->mesh && !renderer->mesh->Bones().empty()) parts.push_back(renderer);
        CollectParts(*child, parts);
    }
}

void CombineSkinnedMeshes(SceneObject& model, const Parts& parts)
{
    engine::Engine& engine = model.GetScene().GetEngine();
    std::vector<engine::Asset<stage::Mesh>> meshes;
    for (const MeshRenderer* part : parts)
        meshes.push_back(part->mesh);
    // A renderer that is already there is reused, and its mesh and materials are replaced.
    auto* renderer = model.GetComponent<MeshRenderer>();
    if (!renderer) renderer = &model.AddComponent<MeshRenderer>();
    renderer->mesh = engine.Get<SharedLooks>().Merge(std::move(meshes));
    renderer->materials = {engine.resources.Load<stage::Material>("PlayerModel/Materials/Shadow/FakeShadow")};
}

} // namespace

void SkinnedMeshCombiner::CombineMeshesEx(SceneObject& model, bool labelBaked, bool isCaptain)
{
    Parts all, parts;
    CollectParts(model, all);
    // Of several matching parts the last one found wins. Body and shirt are left out because they
    // are looked up by path below.
    const auto findLast = [&](auto fits) {
        const auto found = std::find_if(all.rbegin(), all.rend(), [&](const MeshRenderer* part) {
            const std::string& name = part->Object().name;
            const auto has = [&](const char* word) { return name.find(word) != std::string::npos; };
            return has("LOD2") && !has("body") && !has("shirt") && fits(has("glove"));
        });
        return found == all.rend() ? nullptr : *found;
    };
    if (MeshRenderer* head = findLast([](bool isGlove) { return !isGlove; }))
        parts.push_back(head);
    else
        engine::Log::Error("球员头模没有LOD");
    if (MeshRenderer* glove = findLast([](bool isGlove) { return isGlove; })) parts.push_back(glove);

    for (const char* name : {"body_LOD2", "shirt_LOD2"}) {
        auto* part = model.FindComponent<MeshRenderer>(std::string("Position/") + name);
        if (!part) {
            engine::Log::Error("球员模型错误，没有{}", name);
            // The parts chosen so far are dropped, and CombineMeshes collects its own from the
            // start. A missing head or glove doesn't lead here; the mesh is then merged without
            // it.
            return CombineMeshes(model, labelBaked, isCaptain);
        }
        parts.push_back(part);
    }
    CombineSkinnedMeshes(model, parts);
}

void SkinnedMeshCombiner::CombineMeshes(SceneObject& model, bool labelBaked, bool isCaptain)
{
    Parts parts;
    CollectParts(model, parts);
    std::erase_if(parts, [&](const MeshRenderer* part) {
        const std::string& name = part->Object().name;
        // Dropping LOD1 and LOD2 keeps the finest level, along with parts that have no levels at
        // all.
        return (name == "leader" && !isCaptain) || name == "wrister" || (name == "label" && labelBaked) ||
               name == "label03" || name.find("LOD1") != std::string::npos || name.find("LOD2") != std::string::npos;
    });
    CombineSkinnedMeshes(model, parts);
}

} // namespace drevan
