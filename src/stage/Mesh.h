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

/// A colour in four bytes: red, green, blue, alpha.
using Bytes4 = std::array<uint8_t, 4>;
constexpr Bytes4 ToBytes(engine::Colour c)
{
    const auto byte = [](float part) { return uint8_t(part <= 0 ? 0 : part >= 1 ? 255 : part * 255 + 0.5f); };
    return {byte(c.red), byte(c.green), byte(c.blue), byte(c.alpha)};
}

/// One corner of a surface, as the graphics driver gets it.
struct Corner {
    engine::Vector3 place;
    engine::Vector3 normal{0, 1, 0};
    float u = 0; ///< its place in the texture, from the left
    float v = 0; ///< and from the top
    Bytes4 colour{255, 255, 255, 255};
    Bytes4 bones{};               ///< numbers of the bones that it follows
    Bytes4 weights{255, 0, 0, 0}; ///< how much it follows each; together 255
};

struct Sphere {
    engine::Vector3 centre;
    float radius = 0;
};

/// A surface of triangles. With bones its corners follow several frames of reference, else that of who shows it.
class Mesh : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ""; ///< of files in UI packages

    struct Bone {
        std::string name;
        engine::Matrix fromMesh; ///< where the mesh was modelled, the bone was elsewhere: takes its corners there
    };

    Mesh() = default;
    /// Three corner numbers for each triangle, counter-clockwise seen from outside.
    Mesh(std::vector<Corner> corners, std::vector<uint32_t> triangles, std::vector<Bone> bones = {});
    static std::unique_ptr<Mesh> Read(const engine::AssetFile& file);
    /// The bytes that Read takes: plain arrays.
    std::string Write() const;

    struct Part {
        const Mesh* mesh;
        engine::Matrix at; ///< takes the corners of one without bones to where they belong
        std::string bone;  ///< that all of one without bones follows, measured from there
    };
    /// One mesh from several. Parts with bones keep them; those that are the same in several parts are there once.
    /// Empty, with an error line, when there are more than 256.
    static engine::Asset<Mesh> Merge(std::span<const Part> parts);

    const std::vector<Corner>& Corners() const { return corners; }
    /// To move them; the next drawing shows it.
    std::span<Corner> EditCorners()
    {
        isUploaded = isMeasured = false;
        return corners;
    }
    const std::vector<uint32_t>& Triangles() const { return triangles; }
    const std::vector<Bone>& Bones() const { return bones; }
    /// Holds all corners; with bones all that follow one, around its origin.
    const Sphere& Bounds() const;

private:
    friend class Drawing;
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
    std::vector<Bone> bones;
    mutable Sphere bounds;
    mutable bool isMeasured = false;
    mutable bool isUploaded = false;
    mutable GlObject array, cornerBuffer, triangleBuffer;
};

} // namespace drevan::stage
