/*
 * Shows a mesh by matching its bones with scene objects and adding it to the draw list with one
 * transform per bone. UpdateTransforms fills `transforms` with world matrices; Draw and Bake then
 * multiply them in place by the matrices that lead from the mesh to its bones. They therefore have
 * to call it anew each time. The objects themselves are looked up again when the mesh changes.
 */
#include "stage/MeshRenderer.h"

#include "engine/Log.h"
#include "stage/DrawList.h"

#include <algorithm>

namespace drevan::stage {

using engine::Matrix;
using engine::SceneObject;

// Needs a mesh; Draw and Bake return early without one.
void MeshRenderer::FindBones()
{
    posed = mesh.Get();
    bones.clear();
    if (mesh->Bones().empty()) return;
    const std::string& first = mesh->Bones()[0].name;
    SceneObject* top = &Object();
    while (top && !top->FindBelow(first))
        top = top->Parent();
    if (!top) engine::Log::Error("{}: there is no object for the bone {} of its mesh", Object().name, first);
    for (const Mesh::Bone& bone : mesh->Bones()) {
        SceneObject* found = top ? top->FindBelow(bone.name) : nullptr;
        if (top && !found) engine::Log::Error("{} has no bone {}", top->name, bone.name);
        // The object itself stands in for a missing bone, so that `bones` keeps the length and
        // order of the mesh's bones, by which the loops index.
        bones.emplace_back(found ? found : &Object());
    }
}

Material& MeshRenderer::Own(size_t material)
{
    engine::Asset<Material>& shown = materials.at(material);
    // A material that isn't in `owned` is replaced by a copy, an empty slot by a default material.
    // If someone puts another material into the slot, the next call copies that one.
    if (!std::ranges::count(owned, shown)) {
        shown = shown ? engine::Asset<Material>::Make(*shown) : engine::Asset<Material>::Make();
        owned.push_back(shown);
    }
    return *shown;
}

void MeshRenderer::UpdateTransforms()
{
    // Objects that are added or renamed later aren't noticed until the mesh changes.
    if (mesh.Get() != posed.Get()) FindBones();
    transforms.clear();
    for (const auto& bone : bones) // a matrix of zeros hides the parts whose bone no longer exists
        transforms.push_back(bone ? bone->transform.WorldMatrix() : Matrix{{}, {}, {}, {}});
    // This leaves at least one transform, which Draw relies on when it reads the first.
    if (bones.empty()) transforms.push_back(Object().transform.WorldMatrix());
}

engine::Asset<Mesh> MeshRenderer::Bake()
{
    if (!mesh) return {};
    std::vector<Vertex> vertices = mesh->Vertices();
    if (!mesh->Bones().empty()) {
        UpdateTransforms();
        const Matrix toObject = Object().transform.WorldMatrix().Inverse();
        for (size_t i = 0; i < transforms.size(); ++i)
            transforms[i] = toObject * transforms[i] * mesh->Bones()[i].fromMesh;
        for (Vertex& vertex : vertices) {
            engine::Vector3 position, normal;
            for (int i = 0; i < 4; ++i) {
                // Weights of 204 and 51 count as 0.8 and 0.2.
                const float weight = float(vertex.weights[i]) / 255;
                position = position + transforms[vertex.bones[i]] * vertex.position * weight;
                normal = normal + transforms[vertex.bones[i]].Direction(vertex.normal) * weight;
            }
            vertex.position = position;
            vertex.normal = normal.Normalized();
            vertex.bones = {};
            vertex.weights = {255, 0, 0, 0};
        }
    }
    return engine::Asset<Mesh>::Make(std::move(vertices), mesh->Triangles());
}

void MeshRenderer::Draw(DrawList& list)
{
    if (!mesh) return;
    const Matrix& own = Object().transform.WorldMatrix();
    // At quality level 2, 60 pixels per metre count as 40, so a detailed mesh gives way nearer to
    // the camera.
    const float detail = float(std::clamp(list.quality.level, 1, 3)) / 3;
    const float distance = (list.view.fromWorld * own.origin).z;
    const float scale = list.view.PixelsPerMetre(distance) * own.y.Length() * detail;
    // The upper limit is excluded, so two levels of detail that meet at the same number aren't
    // both shown there.
    if (scale < fromScale || scale >= toScale) return;
    UpdateTransforms();

    const Sphere& sphere = mesh->Bounds();
    // The sphere starts at the first transform and grows around the others: one that is 3 away and
    // reaches 0.5 needs a radius of 3.5. This has to come before the multiplication below, as the
    // bounds are relative to the bones.
    Sphere bounds{transforms[0] * sphere.centre, 0};
    for (const Matrix& transform : transforms) {
        const float reach =
            sphere.radius * std::max({transform.x.Length(), transform.y.Length(), transform.z.Length()});
        bounds.radius = std::max(bounds.radius, (transform * sphere.centre - bounds.centre).Length() + reach);
    }
    bounds.radius *= 2; // room for its shadow
    if (!list.view.Sees(bounds)) return;

    for (size_t i = 0; i < bones.size(); ++i)
        transforms[i] = transforms[i] * mesh->Bones()[i].fromMesh;
    const bool hasShadow = list.isInSun && distance < list.quality.shadowDistance;
    for (const auto& material : materials)
        if (material && (hasShadow || material->shader != "GroundShadow")) list.Add(*mesh, *material, transforms);
}

} // namespace drevan::stage
