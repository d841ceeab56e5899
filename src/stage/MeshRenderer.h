#pragma once

#include "engine/SceneObject.h"
#include "stage/Material.h"
#include "stage/Mesh.h"
#include "stage/Renderer.h"

#include <limits>
#include <vector>

namespace drevan::stage {

/// Shows a mesh at the position of its object. Its bones follow the scene objects of the same names below the nearest
/// parent that contains the first bone, so all parts of a model share one skeleton.
class MeshRenderer : public Renderer {
public:
    MeshRenderer() = default;
    MeshRenderer(engine::Asset<Mesh> mesh, std::vector<engine::Asset<Material>> materials)
        : mesh(std::move(mesh)), materials(std::move(materials))
    {
    }

    engine::Asset<Mesh> mesh;
    /// The mesh is drawn once with each material. One with the shader "GroundShadow" draws its shadow.
    std::vector<engine::Asset<Material>> materials;
    /// Level of detail: the mesh is only shown where a metre covers at least `fromScale` and less than `toScale`
    /// pixels. At a lower graphics quality these limits apply nearer to the camera.
    float fromScale = 0;
    float toScale = std::numeric_limits<float>::max();

    /// Returns a material that belongs to this renderer alone, so that changing it affects nothing else. It replaces
    /// the shared one the first time.
    Material& Own(size_t material = 0);

    /// Returns the mesh in its current pose but without bones, in the local coordinates of its object. Empty if there
    /// is no mesh.
    engine::Asset<Mesh> Bake();

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("mesh", &MeshRenderer::mesh)
            .Field("materials", &MeshRenderer::materials)
            .Field("fromScale", &MeshRenderer::fromScale)
            .Field("toScale", &MeshRenderer::toScale);
    }

private:
    void FindBones();
    /// Updates `transforms` with the transforms of the bones or, if there are none, of the object.
    void UpdateTransforms();

    std::vector<engine::Asset<Material>> owned;
    /// The mesh that `bones` belongs to. A handle, since another mesh may later get the same address.
    engine::Handle<Mesh> posed;
    std::vector<engine::Handle<engine::SceneObject>> bones;
    std::vector<engine::Matrix> transforms;
};

} // namespace drevan::stage
