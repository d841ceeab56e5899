/*
 * Converts the binary glTF models under content/models into the game's prefabs, meshes, materials
 * and textures, and copies the XML files that lie among them. For a model, an Importer walks the
 * node tree from its single root, builds the prefab's XML and writes a mesh file for each surface
 * it meets. The materials follow, and the prefab comes last. Errors are logged and remembered in
 * the importer's isGood, so work mostly goes on after one and Save reports the failure at the end.
 */
#include "Pack.h"

#include "engine/Files.h"
#include "engine/LittleEndian.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "stage/Mesh.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>
#include <sstream>
#include <tiny_gltf.h>

namespace drevan {

namespace {

namespace fs = std::filesystem;
using engine::Matrix;
using engine::Vector3;

/// The levels of detail. Parts of a model whose names end with "_LOD0", "_LOD1" and so on take turns: each is shown
/// where a metre covers at least that many pixels.
constexpr float kLevels[] = {70, 28, 0};

// Joins the numbers with spaces, in up to six significant digits: {0.5, -0, 2} becomes "0.5 0 2".
std::string Text(std::initializer_list<float> numbers)
{
    std::string text;
    for (const float number : numbers)
        text += fmt::format("{}{:.6g}", text.empty() ? "" : " ", number + 0.0f); // -0 becomes 0
    return text;
}

/// Turns a glTF file into a prefab of the same name, with an object for each node and a mesh renderer for each node
/// with a mesh. Meshes, materials and textures go into a folder of that name. The z axis of glTF points the other way.
class Importer {
public:
    Importer(const tinygltf::Model& file, std::string name, fs::path resources)
        : file(file), name(std::move(name)), resources(std::move(resources))
    {
    }
    bool Save();

private:
    using Numbers = std::vector<float>;

    void AddNode(pugi::xml_node parent, int index);
    void AddRenderer(pugi::xml_node object, const tinygltf::Node& node, const std::string& nodeName, int primitive);
    void SaveMaterial(const tinygltf::Material& material);
    stage::Mesh ReadMesh(const tinygltf::Primitive& surface, int skin);

    /// Returns the numbers of an array, `width` for each element, or nothing if there is no such array.
    Numbers ReadArray(int accessor, int width);
    // An attribute that the surface lacks gives an empty list, which ReadMesh takes as a sign to
    // keep the vertex's default.
    Numbers ReadAttribute(const tinygltf::Primitive& surface, const char* attribute, int width)
    {
        const auto found = surface.attributes.find(attribute);
        return found == surface.attributes.end() ? Numbers() : ReadArray(found->second, width);
    }
    void Write(const std::string& resource, const std::string& bytes)
    {
        isGood &= engine::WriteFile(resources / resource, bytes);
    }
    // Doesn't stop the import. A caller that can't go on has to return by itself.
    void Fail(std::string_view what)
    {
        engine::Log::Error("{}: {}", name, what);
        isGood = false;
    }

    // Only a reference, so the loaded model must outlive the importer.
    const tinygltf::Model& file;
    const std::string name;
    const fs::path resources;
    // Goes from true to false and not back, which is why results are added with `&=`.
    bool isGood = true;
};

bool Importer::Save()
{
    pugi::xml_document prefab;
    // TinyGLTF gives -1 if the file names no default scene, and then the first scene is taken.
    const int scene = std::max(file.defaultScene, 0);
    if (size_t(scene) >= file.scenes.size() || file.scenes[scene].nodes.size() != 1) {
        Fail("a model needs exactly one outermost node");
        return false;
    }
    AddNode(prefab, file.scenes[scene].nodes[0]);
    for (const tinygltf::Material& material : file.materials)
        SaveMaterial(material);
    std::ostringstream text;
    prefab.save(text, " ");
    Write(name + ".xml", text.str());
    return isGood;
}

void Importer::AddNode(pugi::xml_node parent, int index)
{
    const tinygltf::Node& node = file.nodes[index];
    pugi::xml_node object = parent.append_child("Object");
    object.append_attribute("name") = node.name.c_str();
    if (!node.matrix.empty()) Fail("its nodes need place, rotation and scale instead of matrices");
    // Mirrors the place along z: (1, 2, 3) becomes "1 2 -3". A node without a translation gets no
    // attribute, and the same goes for rotation and scale.
    if (const auto& at = node.translation; at.size() == 3)
        object.append_attribute("at") = Text({float(at[0]), float(at[1]), -float(at[2])}).c_str();
    if (const auto& q = node.rotation; q.size() == 4) {
        // Mirroring z reverses turns about x and y but leaves those about z alone, hence the signs
        // of x and y change while z and w stay.
        const engine::Quaternion turned{-float(q[0]), -float(q[1]), float(q[2]), float(q[3])};
        const Vector3 angles = turned.ToEuler();
        object.append_attribute("turned") = Text({angles.x, angles.y, angles.z}).c_str();
    }
    // Scale has no direction, so its z keeps its sign.
    if (const auto& scale = node.scale; scale.size() == 3)
        object.append_attribute("scale") = Text({float(scale[0]), float(scale[1]), float(scale[2])}).c_str();
    // A glTF mesh may have several surfaces, one per material. For a node "Body" with three, the
    // meshes are Body, Body_1 and Body_2, with a renderer for each on the same object.
    if (node.mesh >= 0)
        for (size_t i = 0; i < file.meshes[node.mesh].primitives.size(); ++i)
            AddRenderer(object, node, i == 0 ? node.name : node.name + "_" + std::to_string(i), int(i));
    for (const int child : node.children)
        AddNode(object, child);
}

void Importer::AddRenderer(pugi::xml_node object, const tinygltf::Node& node, const std::string& nodeName,
                           int primitive)
{
    const tinygltf::Primitive& surface = file.meshes[node.mesh].primitives[primitive];
    // The mesh is named after the node, not after the glTF mesh, so node names must be unique
    // within a model.
    const std::string mesh = name + "/" + nodeName;
    Write(mesh, ReadMesh(surface, node.skin).Write());

    pugi::xml_node renderer = object.append_child("MeshRenderer");
    renderer.append_attribute("mesh") = mesh.c_str();
    if (surface.material >= 0)
        renderer.append_attribute("materials") = (name + "/" + file.materials[surface.material].name).c_str();
    // Looks at the node's own name rather than nodeName, whose suffix for further surfaces would
    // be taken for the level: "Tree_LOD0_1" ends with 1.
    const size_t mark = node.name.rfind("_LOD");
    const size_t level = mark == std::string::npos ? 0 : size_t(node.name.back() - '0');
    // A character below '0' wraps round to a huge level and is rejected here as well. Such parts,
    // like those without a mark, get no range.
    if (mark == std::string::npos || level >= std::size(kLevels)) return;
    renderer.append_attribute("fromScale") = kLevels[level];
    // The range ends where the next finer level begins. "_LOD1" gets 28 to 70, "_LOD2" gets 0 to
    // 28, and "_LOD0" has no upper end.
    if (level > 0) renderer.append_attribute("toScale") = kLevels[level - 1];
}

void Importer::SaveMaterial(const tinygltf::Material& material)
{
    pugi::xml_document text;
    pugi::xml_node element = text.append_child("Material");
    const auto& surface = material.pbrMetallicRoughness;
    const std::vector<double>& colour = surface.baseColorFactor;
    std::string hex = "#";
    // Clamping keeps each part to two hex digits. The factors 1, 0.5, 0, 1 become "#ff8000ff",
    // since 0.5 * 255 = 127.5 is rounded to 128.
    for (const double part : colour)
        hex += fmt::format("{:02x}", int(std::lround(std::clamp(part, 0.0, 1.0) * 255)));
    element.append_attribute("colour") = hex.c_str();
    if (const int texture = surface.baseColorTexture.index; texture >= 0) {
        const tinygltf::Image& image = file.images[file.textures[texture].source];
        const std::string resource = name + "/" + material.name + "-texture";
        engine::Picture picture(image.width, image.height);
        // The copy below fills the picture in one go, so the image must have exactly four bytes
        // for each pixel.
        if (image.component != 4 || image.bits != 8 || image.image.size() != size_t(image.width) * image.height * 4)
            Fail("a texture can't be read");
        else
            std::ranges::copy(image.image, picture.Pixel(0, 0));
        isGood &= picture.SavePng(resources / (resource + ".png"));
        element.append_attribute("texture") = resource.c_str();
    }
    std::ostringstream xml;
    text.save(xml, " ");
    Write(name + "/" + material.name + ".xml", xml.str());
}

// Follows accessor, view and buffer to the bytes, and adds the offsets of the view and of the
// accessor to find the first element.
Importer::Numbers Importer::ReadArray(int accessor, int width)
{
    const tinygltf::Accessor& array = file.accessors[accessor];
    const tinygltf::BufferView& view = file.bufferViews[array.bufferView];
    const std::vector<unsigned char>& bytes = file.buffers[view.buffer].data;
    const int stride = array.ByteStride(view), given = tinygltf::GetNumComponentsInType(uint32_t(array.type));
    const int size = tinygltf::GetComponentSizeInBytes(uint32_t(array.componentType));
    const size_t start = view.byteOffset + array.byteOffset;
    // The last element needs just its own bytes, not a whole stride: three elements of 12 bytes at
    // a stride of 16 take 16 * 2 + 12 = 44. The test for a count of 0 comes first, because count -
    // 1 would wrap round.
    if (stride <= 0 || size <= 0 || array.count == 0 ||
        start + stride * (array.count - 1) + size * given > bytes.size()) {
        Fail("an array is damaged");
        return {};
    }
    const auto read = [&](const unsigned char* at) -> float {
        // Normalized integers stand for fractions of their largest value, so a byte of 51 is read
        // as 51 / 255 = 0.2. Others, such as the numbers of joints, stay whole.
        const float whole = array.normalized ? size == 1 ? 255 : 65535 : 1;
        switch (array.componentType) {
        case TINYGLTF_COMPONENT_TYPE_FLOAT: return engine::ReadLittleEndian<float>(at);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return float(engine::ReadLittleEndian<uint32_t>(at));
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return float(engine::ReadLittleEndian<uint16_t>(at)) / whole;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return float(*at) / whole;
        default: Fail("an array has an unsupported type of numbers"); return 0;
        }
    };
    Numbers numbers;
    for (size_t element = 0; element < array.count; ++element)
        for (int i = 0; i < width; ++i) // missing numbers are 1, such as the alpha of a colour
            numbers.push_back(i < given ? read(&bytes[start + stride * element + size * i]) : 1);
    return numbers;
}

stage::Mesh Importer::ReadMesh(const tinygltf::Primitive& surface, int skin)
{
    const Numbers places = ReadAttribute(surface, "POSITION", 3), normals = ReadAttribute(surface, "NORMAL", 3);
    const Numbers texCoords = ReadAttribute(surface, "TEXCOORD_0", 2), colours = ReadAttribute(surface, "COLOR_0", 4);
    const Numbers joints = ReadAttribute(surface, "JOINTS_0", 4), weights = ReadAttribute(surface, "WEIGHTS_0", 4);
    // Indices pass through float like the other arrays, which keeps whole numbers exact up to
    // 16,777,216.
    const Numbers indices = surface.indices < 0 ? Numbers() : ReadArray(surface.indices, 1);
    if (places.empty() || indices.empty() || surface.mode != TINYGLTF_MODE_TRIANGLES)
        Fail("a surface has no triangles");

    // The places decide the number of vertices. The other attributes are read with the same index,
    // so those present need as many elements, as glTF demands.
    std::vector<stage::Vertex> vertices(places.size() / 3);
    for (size_t i = 0; i < vertices.size(); ++i) {
        stage::Vertex& vertex = vertices[i];
        // Places and normals are mirrored along z just as the nodes are in AddNode. The two must
        // change together, or parts would no longer fit their objects.
        vertex.position = {places[i * 3], places[i * 3 + 1], -places[i * 3 + 2]};
        if (!normals.empty()) vertex.normal = {normals[i * 3], normals[i * 3 + 1], -normals[i * 3 + 2]};
        if (!texCoords.empty()) vertex.u = texCoords[i * 2], vertex.v = texCoords[i * 2 + 1];
        for (int k = 0; k < 4; ++k) {
            if (!colours.empty()) vertex.colour[k] = uint8_t(std::lround(colours[i * 4 + k] * 255));
            // Bones need a skin as well as both attributes. Otherwise the vertex keeps its default
            // bones and weights.
            if (skin < 0 || joints.empty() || weights.empty()) continue;
            // This is a position in the skin's list of joints, and `bones` below is filled in the
            // same order. A byte allows for 256 bones.
            vertex.bones[k] = uint8_t(joints[i * 4 + k]);
            vertex.weights[k] = uint8_t(std::lround(weights[i * 4 + k] * 255));
        }
    }

    std::vector<stage::Mesh::Bone> bones;
    if (skin >= 0) {
        const tinygltf::Skin& skeleton = file.skins[skin];
        const Numbers m = ReadArray(skeleton.inverseBindMatrices, 16);
        // Stops at the last joint that has a complete matrix of 16 numbers, so nothing beyond the
        // array is read.
        for (size_t i = 0; i < skeleton.joints.size() && m.size() >= (i + 1) * 16; ++i) {
            // glTF stores matrices column by column, so column c begins at c * 4. Its fourth
            // number is left out, as it is the same in all matrices that only move, turn and
            // scale.
            const auto column = [&](size_t c, float side) {
                return Vector3{m[i * 16 + c * 4], m[i * 16 + c * 4 + 1], -m[i * 16 + c * 4 + 2]} * side;
            };
            // Mirroring both sides of the matrix negates the z row and the z column. In the third
            // column, x and y therefore change sign and z, negated twice, keeps it. A shift of (1,
            // 2, 3) in the last column becomes (1, 2, -3).
            bones.push_back(
                {file.nodes[skeleton.joints[i]].name, Matrix{column(0, 1), column(1, 1), column(2, -1), column(3, 1)}});
        }
    }
    return {std::move(vertices), std::vector<uint32_t>(indices.begin(), indices.end()), std::move(bones)};
}

const ContentKind models("models", [](Packing& packing) {
    bool isGood = true;
    const fs::path sources = packing.content / "models";
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sources)) {
        // The path below the sources without its extension, so that props/Tree.glb becomes the
        // resource props/Tree and subfolders are kept.
        const fs::path name = entry.path().lexically_relative(sources).replace_extension();
        if (entry.path().extension() == ".xml") // materials and prefabs written by hand
            isGood &= CopyTo(entry.path(), (packing.resources / name).parent_path());
        if (entry.path().extension() != ".glb") continue;
        tinygltf::Model file;
        std::string error, warning;
        if (!tinygltf::TinyGLTF().LoadBinaryFromFile(&file, &error, &warning, entry.path())) {
            engine::Log::Error("{}: {}", entry.path().string(), error);
            isGood = false;
            // A model that can't be loaded makes the packing fail, but the others are still
            // converted, so that one run shows all errors.
            continue;
        }
        // generic_string gives forward slashes on Windows too, as in the resource names that the
        // importer builds from it.
        isGood &= Importer(file, name.generic_string(), packing.resources).Save();
    }
    return isGood;
});

} // namespace

} // namespace drevan
