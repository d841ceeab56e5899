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

/// Everything that is drawn for one view. Things with the same mesh and material are drawn together. In the world the
/// shaders determine the order; on a screen later things always cover earlier ones.
class DrawList {
public:
    explicit DrawList(const View& view) : view(view) {}

    const View view;
    std::string shader; ///< if set, replaces the shaders of all materials
    engine::GraphicsQuality quality;

    bool isInSun = true; ///< whether the sun lights the things added next

    /// Adds a mesh with its transform or, if it has bones, one transform for each bone. The mesh and the material have
    /// to live until the list is drawn.
    void Add(const Mesh& mesh, const Material& material, std::span<const engine::Matrix> at);
    /// Adds triangles in world space that are rebuilt for each frame. In the world they are sorted by the distance
    /// of `middle`.
    void Add(const Material& material, std::span<const Vertex> newVertices, std::span<const uint32_t> newTriangles,
             engine::Vector3 middle);

    /// Opacity and clipping of the triangles that are added next. Set by canvases; meshes ignore them.
    struct Limits {
        float alpha = 1;
        Rect shown{{-kFar, -kFar}, {kFar, kFar}}; ///< visible area, in view coordinates
    };
    Limits limits;
    /// Narrows `limits.shown` to an area in the local coordinates of an object, which must not be rotated.
    void Clip(const engine::Matrix& object, const Rect& area);

private:
    friend class Drawing;
    static constexpr float kFar = std::numeric_limits<float>::max();

    struct Item {
        const Material* material;
        const Mesh* mesh; ///< null if the list holds the triangles itself
        /// Index of the first transform in `transforms` or, without a mesh, of the first vertex index in `triangles`.
        uint32_t first;
        uint32_t count;
        float distance;
        uint32_t layer; ///< 0 in the world; on a screen, higher layers cover lower ones
        bool isInSun;
    };
    /// Things on a screen that are drawn with one call, and the area that they cover.
    struct Layer {
        const Material* material;
        Rect area;
    };

    /// Returns the layer for a new thing: the last one with the same material, unless something above it overlaps the
    /// new thing, or else a new layer on top.
    uint32_t LayerFor(const Material& material, const Rect& area);
    Rect AreaOf(std::span<const Vertex> shape) const;
    void AddClipped(std::span<const Vertex> shape, std::span<const uint32_t> shapeTriangles);

    std::vector<Item> items;
    std::vector<Layer> layers;
    std::vector<engine::Matrix> transforms;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};

} // namespace drevan::stage
