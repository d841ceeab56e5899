/*
 * Holds triangle meshes, converts them to and from a binary file, merges them and measures their
 * extent. Write and Read mirror one another: a mark, then vertices, triangles, bone names and bone
 * transforms, each array preceded by its count. Read refuses a file whose indices point outside
 * its arrays, while the constructor checks nothing. Bounds keeps its result until EditVertices
 * asks for a new measurement.
 */
#include "stage/Mesh.h"

#include "engine/LittleEndian.h"
#include "engine/Log.h"

#include <algorithm>
#include <cstring>

namespace drevan::stage {

using engine::Vector3;

namespace {

constexpr std::string_view kMark = "Mesh 1\n"; // first bytes of a mesh file

// Elements are copied as they lie in memory, so a change to the layout of Vertex or Matrix changes
// the file format too.
template <class T>
void Append(std::string& bytes, const std::vector<T>& values)
{
    engine::AppendLittleEndian(bytes, uint32_t(values.size()));
    bytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
}

/// Removes an array from the start of the bytes. Returns false if they end too early.
template <class T>
bool Take(std::string_view& bytes, std::vector<T>& values)
{
    if (bytes.size() < sizeof(uint32_t)) return false;
    const size_t count = engine::ReadLittleEndian<uint32_t>(bytes.data());
    bytes.remove_prefix(sizeof(uint32_t));
    // Dividing avoids the overflow that multiplying a huge count could cause, and nothing is
    // allocated before the check. With 10 bytes left and 4-byte elements, 2 fit and a count of 3
    // fails.
    if (bytes.size() / sizeof(T) < count) return false;
    values.resize(count);
    // The data pointer of an empty vector may be null, which memcpy doesn't allow.
    if (count > 0) std::memcpy(static_cast<void*>(values.data()), bytes.data(), count * sizeof(T));
    bytes.remove_prefix(count * sizeof(T));
    return true;
}

} // namespace

Mesh::Mesh(std::vector<Vertex> vertices, std::vector<uint32_t> triangles, std::vector<Bone> bones)
    : vertices(std::move(vertices)), triangles(std::move(triangles)), bones(std::move(bones))
{
}

std::string Mesh::Write() const
{
    std::string names;
    std::vector<engine::Matrix> transforms;
    // The names become one array of characters, such as "Hip\nKnee\n". A line break inside a name
    // would make the number of lines differ from the number of transforms, and Read would refuse
    // the file.
    for (const Bone& bone : bones) {
        names += bone.name + "\n";
        transforms.push_back(bone.fromMesh);
    }
    std::string bytes(kMark);
    Append(bytes, vertices);
    Append(bytes, triangles);
    Append(bytes, std::vector(names.begin(), names.end()));
    Append(bytes, transforms);
    return bytes;
}

std::unique_ptr<Mesh> Mesh::Read(const engine::AssetFile& file)
{
    std::string_view rest = file.bytes;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    std::vector<char> names;
    std::vector<engine::Matrix> transforms;
    bool isGood = rest.starts_with(kMark);
    if (isGood) rest.remove_prefix(kMark.size());
    // The arrays have to be taken in the order in which Write appends them. Bytes left over at the
    // end also make the file invalid.
    isGood = isGood && Take(rest, vertices) && Take(rest, triangles) && Take(rest, names) && Take(rest, transforms) &&
             rest.empty() && triangles.size() % 3 == 0 && size_t(std::ranges::count(names, '\n')) == transforms.size();
    isGood = isGood && std::ranges::all_of(triangles, [&](uint32_t vertex) { return vertex < vertices.size(); });
    // All four indices must be valid, even those with a weight of 0, because MeshRenderer::Bake
    // looks up a transform for each of them.
    for (const Vertex& vertex : vertices)
        isGood &=
            transforms.empty() || std::ranges::all_of(vertex.bones, [&](uint8_t b) { return b < transforms.size(); });
    if (!isGood) {
        engine::Log::Error("{} isn't a valid mesh file", file.name);
        return nullptr;
    }

    std::vector<Bone> bones;
    engine::TextFields lines({names.data(), names.size()}, '\n');
    for (const engine::Matrix& transform : transforms) {
        std::string_view name;
        lines.Next(name);
        bones.push_back({std::string(name), transform});
    }
    return std::make_unique<Mesh>(std::move(vertices), std::move(triangles), std::move(bones));
}

engine::Asset<Mesh> Mesh::Merge(std::span<const Part> parts)
{
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    std::vector<Bone> bones;
    const auto add = [&](const Bone& bone) {
        const auto known = std::ranges::find_if(bones, [&](const Bone& other) {
            // The name alone isn't enough: parts that were bound with different matrices need
            // separate bones, even if these follow the same object later.
            return other.name == bone.name && std::memcmp(&other.fromMesh, &bone.fromMesh, sizeof bone.fromMesh) == 0;
        });
        if (known != bones.end()) return size_t(known - bones.begin());
        bones.push_back(bone);
        return bones.size() - 1;
    };
    for (const Part& part : parts) {
        std::vector<size_t> newIndices; // of the part's bones, in the merged mesh
        for (const Bone& bone : part.mesh->bones)
            newIndices.push_back(add(bone));
        // The new bone gets a default matrix, since `at` already places the vertices relative to
        // it.
        if (newIndices.empty() && !part.bone.empty()) newIndices.push_back(add({part.bone, {}}));
        // This has to run before the part's vertices are appended, while the size still equals the
        // offset. After 24 earlier vertices, index 2 becomes 26.
        for (const uint32_t vertex : part.mesh->triangles)
            triangles.push_back(uint32_t(vertices.size()) + vertex);
        for (Vertex vertex : part.mesh->vertices) {
            if (part.mesh->bones.empty()) {
                vertex.position = part.at * vertex.position;
                vertex.normal = part.at.Direction(vertex.normal).Normalized();
            }
            for (uint8_t& bone : vertex.bones)
                bone = newIndices.empty() ? 0 : uint8_t(newIndices[bone]);
            vertices.push_back(vertex);
        }
    }
    // Vertices store bone indices in a byte, so 255 is the highest. With more bones the casts
    // above have wrapped, and the result is dropped.
    if (bones.size() <= 256)
        return engine::Asset<Mesh>::Make(std::move(vertices), std::move(triangles), std::move(bones));
    engine::Log::Error("A mesh can have 256 bones at most, not {}", bones.size());
    return {};
}

const Sphere& Mesh::Bounds() const
{
    if (isMeasured) return bounds;
    isMeasured = true;
    bounds = {};
    // Without bones the centre is the middle of the bounding box: x from 0 to 4 gives 2. With
    // bones it stays at zero, the origin of whichever bone the sphere is placed at.
    if (bones.empty() && !vertices.empty()) {
        Vector3 least = vertices[0].position, most = least;
        for (const Vertex& vertex : vertices) {
            const Vector3 p = vertex.position;
            least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
            most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
        }
        bounds.centre = (least + most) * 0.5f;
    }
    for (const Vertex& vertex : vertices) {
        // With bones, the distance is measured in the space of the vertex's first bone. One radius
        // serves them all: 0.3 at one bone and 0.5 at another give 0.5.
        const Vector3 position = bones.empty() ? vertex.position : bones[vertex.bones[0]].fromMesh * vertex.position;
        bounds.radius = std::max(bounds.radius, (position - bounds.centre).Length());
    }
    return bounds;
}

} // namespace drevan::stage
