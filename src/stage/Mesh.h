#pragma once

#include "engine/AssetCache.h"
#include "engine/Colour.h"
#include "engine/Handle.h"
#include "engine/Matrix.h"
#include "stage/Gl.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace drevan::stage {

/// Four bytes. In a colour they are red, green, blue and alpha.
using Bytes4 = std::array<uint8_t, 4>;
constexpr Bytes4 ToBytes(engine::Colour c)
{
    const auto byte = [](float part) { return uint8_t(part <= 0 ? 0 : part >= 1 ? 255 : part * 255 + 0.5f); };
    return {byte(c.red), byte(c.green), byte(c.blue), byte(c.alpha)};
}

/// A vertex, in the memory layout that is uploaded to the graphics driver.
struct Vertex {
    engine::Vector3 position;
    engine::Vector3 normal{0, 1, 0};
    float u = 0; ///< texture coordinate, from the left
    float v = 0; ///< texture coordinate, from the top
    Bytes4 colour{255, 255, 255, 255};
    Bytes4 bones{};               ///< indices of the bones that move the vertex
    Bytes4 weights{255, 0, 0, 0}; ///< influence of each of these bones; the sum is 255
};

struct Sphere {
    engine::Vector3 centre;
    float radius = 0;
};

/// A surface made of triangles. Its vertices follow its bones or, if it has none, the object that shows the mesh.
class Mesh : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ""; ///< file extension in UI packages: none

    struct Bone {
        std::string name;
        engine::Matrix fromMesh; ///< inverse bind matrix: from the space of the mesh into that of the bone
    };

    Mesh() = default;
    /// `triangles` holds three vertex indices for each triangle, counter-clockwise as seen from outside.
    Mesh(std::vector<Vertex> vertices, std::vector<uint32_t> triangles, std::vector<Bone> bones = {});
    static std::unique_ptr<Mesh> Read(const engine::AssetFile& file);
    /// Returns the bytes of a mesh file, as Read expects them.
    std::string Write() const;

    struct Part {
        const Mesh* mesh;
        engine::Matrix at; ///< transform of a mesh without bones; ignored if it has bones
        /// The bone that a mesh without bones follows. `at` is then relative to this bone.
        std::string bone;
    };
    /// Merges several meshes into one that has the bones of all of them. Bones that occur in several parts are added
    /// once. Returns nothing, after logging an error, if there are more than 256 bones.
    static engine::Asset<Mesh> Merge(std::span<const Part> parts);

    const std::vector<Vertex>& Vertices() const { return vertices; }
    /// Returns the vertices for editing. They are uploaded again before the mesh is next drawn.
    std::span<Vertex> EditVertices()
    {
        isUploaded = isMeasured = false;
        return vertices;
    }
    const std::vector<uint32_t>& Triangles() const { return triangles; }
    const std::vector<Bone>& Bones() const { return bones; }
    /// Returns a sphere around all vertices. If the mesh has bones, the sphere lies around the origin of any bone and
    /// is large enough for the vertices that follow it.
    const Sphere& Bounds() const;

private:
    friend class Drawing;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    std::vector<Bone> bones;
    mutable Sphere bounds;
    mutable bool isMeasured = false;
    mutable bool isUploaded = false;
    mutable GlObject vertexArray, vertexBuffer, triangleBuffer;
};

} // namespace drevan::stage
