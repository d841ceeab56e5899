#pragma once

#include "stage/Material.h"
#include "stage/Mesh.h"
#include "stage/View.h"

#include <span>
#include <vector>

namespace drevan::stage {

/// All that one picture shows. What shares mesh and material is drawn together, in an order that the shaders ask for.
class DrawList {
public:
    explicit DrawList(const View& view) : view(view) {}

    const View view;

    /// A mesh at one place or, when it has bones, with a place for each. All last until the picture is drawn.
    void Add(const Mesh& mesh, const Material& material, std::span<const engine::Matrix> at);
    /// Corners that are where they belong and are made anew for each picture. `middle` tells how far away they are.
    void Add(const Material& material, std::span<const Corner> newCorners, std::span<const uint32_t> newTriangles,
             engine::Vector3 middle);

private:
    friend class Drawing;

    struct Item {
        const Material* material;
        const Mesh* mesh; ///< null for corners of the list's own
        uint32_t first;   ///< of its places or, without a mesh, of its triangles' corner numbers
        uint32_t count;
        float distance;
    };
    std::vector<Item> items;
    std::vector<engine::Matrix> places;
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
