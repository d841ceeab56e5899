#pragma once

#include "engine/SceneObject.h"
#include "stage/Material.h"
#include "stage/Mesh.h"
#include "stage/Renderer.h"

#include <limits>
#include <vector>

namespace drevan::stage {

/// Shows a mesh where its object is. The bones of a mesh are scene objects of the same names: those below the nearest
/// parent that has the first of them, so all parts of a model follow one skeleton.
class MeshRenderer : public Renderer {
public:
    MeshRenderer() = default;
    MeshRenderer(engine::Asset<Mesh> mesh, std::vector<engine::Asset<Material>> materials)
        : mesh(std::move(mesh)), materials(std::move(materials))
    {
    }

    engine::Asset<Mesh> mesh;
    /// The mesh is drawn with each of them; one with the shader "GroundShadow" gives it a shadow.
    std::vector<engine::Asset<Material>> materials;
    /// Levels of detail: it is shown only where a metre is at least and at most so many pixels.
    float fromScale = 0;
    float toScale = std::numeric_limits<float>::max();

    /// The material as one of this renderer alone: changing it changes nobody else.
    Material& Own(size_t material = 0);

    /// The mesh as its bones hold it now, without any, measured from its object. Empty without a mesh.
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
    /// Looks where the bones are or, without any, the object.
    void Place();

    std::vector<engine::Asset<Material>> owned;
    engine::Handle<Mesh> posed; ///< whose bones were found; another mesh may come to lie where it did
    std::vector<engine::Handle<engine::SceneObject>> bones;
    std::vector<engine::Matrix> places;
};

} // namespace drevan::stage
