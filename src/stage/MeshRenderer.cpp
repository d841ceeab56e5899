#include "stage/MeshRenderer.h"

#include "engine/Log.h"
#include "stage/DrawList.h"

#include <algorithm>

namespace drevan::stage {

using engine::Matrix;
using engine::SceneObject;

void MeshRenderer::FindBones()
{
    posed = mesh.Get();
    bones.clear();
    if (mesh->Bones().empty()) return;
    SceneObject* top = &Object();
    while (top && !top->FindBelow(mesh->Bones()[0].name))
        top = top->Parent();
    for (const Mesh::Bone& bone : mesh->Bones()) {
        SceneObject* found = top ? top->FindBelow(bone.name) : nullptr;
        if (!found) engine::Log::Error("{}: its mesh has a bone {}, which is nowhere", Object().name, bone.name);
        bones.emplace_back(found ? found : &Object());
    }
}

void MeshRenderer::Draw(DrawList& list)
{
    if (list.view.isScreen || !mesh) return;
    if (mesh.Get() != posed) FindBones();

    places.clear();
    for (const auto& bone : bones)
        places.push_back(bone ? bone->transform.WorldMatrix() : Matrix{{}, {}, {}, {}});
    if (bones.empty()) places.push_back(Object().transform.WorldMatrix());

    const Sphere& own = mesh->Bounds();
    Sphere bounds{places[0] * own.centre, 0};
    for (const Matrix& place : places) {
        const float scale = std::max({place.x.Length(), place.y.Length(), place.z.Length()});
        bounds.radius = std::max(bounds.radius, (place * own.centre - bounds.centre).Length() + own.radius * scale);
    }
    bounds.radius *= 2; // its shadow lies beside it
    if (!list.view.Sees(bounds)) return;

    for (size_t i = 0; i < bones.size(); ++i)
        places[i] = places[i] * mesh->Bones()[i].fromMesh;
    for (const auto& material : materials)
        if (material) list.Add(*mesh, *material, places);
}

} // namespace drevan::stage
