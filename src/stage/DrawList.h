#pragma once

#include "engine/GraphicsQuality.h"
#include "stage/Material.h"
#include "stage/Mesh.h"
#include "stage/screen/Rect.h"
#include "stage/View.h"

#include <limits>
#include <span>
#include <string>
#include <vector>

namespace drevan::stage {

/// All that one picture shows. What shares mesh and material is drawn together: in the world in an order that the
/// shaders ask for, on a screen so that later things cover earlier ones.
class DrawList {
public:
    explicit DrawList(const View& view) : view(view) {}

    const View view;
    std::string shader; ///< draws everything in place of the materials' own
    engine::GraphicsQuality quality;

    bool isInSun = true; ///< what is added next

    /// A mesh at one place or, when it has bones, with a place for each. All last until the picture is drawn.
    void Add(const Mesh& mesh, const Material& material, std::span<const engine::Matrix> at);
    /// Corners that are where they belong and are made anew for each picture. `middle` tells how far away they are.
    void Add(const Material& material, std::span<const Corner> newCorners, std::span<const uint32_t> newTriangles,
             engine::Vector3 middle);

    /// What holds on a screen for all that is added next.
    struct Limits {
        float alpha = 1;
        Rect shown{{-kFar, -kFar}, {kFar, kFar}}; ///< as the view has it, in units
    };
    Limits limits;
    /// Shows no more of what comes than lies in that part of an object, which isn't turned.
    void Clip(const engine::Matrix& object, const Rect& area);

private:
    friend class Drawing;
    static constexpr float kFar = std::numeric_limits<float>::max();

    struct Item {
        const Material* material;
        const Mesh* mesh; ///< null for corners of the list's own
        uint32_t first;   ///< of its places or, without a mesh, of its triangles' corner numbers
        uint32_t count;
        float distance;
        uint32_t layer; ///< 0 in the world; on a screen higher ones cover lower ones
        bool isInSun;
    };
    /// Things on a screen that one call can draw, with what they cover.
    struct Layer {
        const Material* material;
        Rect area;
    };

    /// The layer for something new. It joins one with its material if nothing between them is covered by it.
    uint32_t LayerFor(const Material& material, const Rect& area);
    Rect AreaOf(std::span<const Corner> shape) const;
    void AddClipped(std::span<const Corner> shape, std::span<const uint32_t> shapeTriangles);

    std::vector<Item> items;
    std::vector<Layer> layers;
    std::vector<engine::Matrix> places;
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
