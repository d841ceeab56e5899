/*
 * Writes the skeleton of a body and the meshes of its parts into one glTF file. WriteGltf adds the
 * bones first, so that their node numbers match the rig's, then a node that holds the parts, and
 * then a mesh and node for each level of detail. AddSkeleton and AddModel pass their data through
 * AddArray, which appends it to the shared buffer and returns the accessor's number. Nodes,
 * meshes, accessors and materials refer to each other by index, so what is referred to has to be
 * added first.
 */
#include "bodies/GltfFile.h"

#include "animation/EffectAttachPoint.h"
#include "animation/HumanoidRig.h"
#include "engine/Log.h"
#include "engine/Matrix.h"

#include <algorithm>
#include <tiny_gltf.h>

namespace drevan::bodies {

namespace {

/// The first joint of the skin. The skin leaves out the root joint, because no vertex follows it and its name varies
/// between models.
constexpr size_t kFirstBone = size_t(Joint::Body);

/// Builds the file. All arrays go into one buffer.
class Writer {
public:
    Writer() { file.buffers.emplace_back(); }

    // The parent has to exist already, and a negative one makes a node without a parent. The
    // returned index stays valid, because nodes are only ever appended.
    int AddNode(const std::string& name, int parent)
    {
        file.nodes.emplace_back().name = name;
        const int node = int(file.nodes.size()) - 1;
        if (parent >= 0) file.nodes[parent].children.push_back(node);
        return node;
    }
    void AddSkeleton(const Body& body, const HumanoidRig& rig);
    void AddModel(const std::string& name, int parent, const Model& model, int material);

    tinygltf::Model file;

private:
    /// Returns the index of the array's accessor.
    template <class T>
    int AddArray(const std::vector<T>& values, int type, int componentType, int target, bool isNormalized = false);
};

// Copies the values byte by byte, so T has to be plain data without padding, laid out just as the
// type and componentType say.
template <class T>
int Writer::AddArray(const std::vector<T>& values, int type, int componentType, int target, bool isNormalized)
{
    std::vector<unsigned char>& bytes = file.buffers[0].data;
    tinygltf::BufferView view;
    view.buffer = 0;
    view.byteOffset = bytes.size();
    view.byteLength = values.size() * sizeof(T);
    view.target = target;
    const auto* first = reinterpret_cast<const unsigned char*>(values.data());
    bytes.insert(bytes.end(), first, first + view.byteLength);
    // Fills up to a multiple of 4, so that the next array starts aligned: the 6 bytes of one
    // triangle's indices take up 8. The view's length was set before and leaves the filling out.
    bytes.resize((bytes.size() + 3) / 4 * 4);
    file.bufferViews.push_back(view);

    tinygltf::Accessor array;
    array.bufferView = int(file.bufferViews.size()) - 1;
    array.type = type;
    array.componentType = componentType;
    array.normalized = isNormalized;
    array.count = values.size();
    file.accessors.push_back(array);
    return int(file.accessors.size()) - 1;
}

void Writer::AddSkeleton(const Body& body, const HumanoidRig& rig)
{
    tinygltf::Skin skin;
    std::vector<std::array<float, 16>> toJoints;
    for (size_t i = 0; i < kBoneNames.size(); ++i) {
        const BodyPartRef& joint = *rig.GetNodeInfo(kBoneNames[i]);
        const Vec place = joint.localPosition.ToEngineVector();
        // The rig's parent number serves as a node index, which only works while the file has no
        // other nodes. Therefore the root is made as well, though the skin leaves it out.
        const int node = AddNode(joint.name, joint.parent);
        file.nodes[node].translation = {place.x, place.y, place.z};
        if (i < kFirstBone) continue;
        skin.joints.push_back(node);
        // Vertices are placed in the body's pose, while the nodes carry no rotation. The inverse
        // of the pose takes a vertex into its joint's space, from where the joint can move it.
        const engine::Matrix m = engine::Matrix::From(body.pose[i].position, body.pose[i].rotation).Inverse();
        // glTF stores matrices column by column: the three axes, then the origin, each filled up
        // to four numbers.
        toJoints.push_back({m.x.x, m.x.y, m.x.z, 0, m.y.x, m.y.y, m.y.z, 0, m.z.x, m.z.y, m.z.z, 0, m.origin.x,
                            m.origin.y, m.origin.z, 1});
    }
    // The target is 0 because matrices are neither vertices nor indices.
    skin.inverseBindMatrices = AddArray(toJoints, TINYGLTF_TYPE_MAT4, TINYGLTF_COMPONENT_TYPE_FLOAT, 0);
    file.skins.push_back(skin);
}

void Writer::AddModel(const std::string& name, int parent, const Model& model, int material)
{
    std::vector<Vec> positions, normals;
    std::vector<std::array<float, 2>> texCoords;
    std::vector<std::array<uint8_t, 4>> colours, joints, weights;
    // The bounds start from the first vertex, so a model needs at least one.
    Vec least = model.vertices[0].place, most = least;
    for (const Model::Vertex& vertex : model.vertices) {
        positions.push_back(vertex.place);
        normals.push_back(vertex.normal);
        texCoords.push_back({vertex.u, vertex.v});
        // The shade, from 0 to 1, travels in the alpha of a white vertex colour; 0.5 becomes 127.
        colours.push_back({255, 255, 255, uint8_t(vertex.shade * 255)});
        std::array<uint8_t, 4>& bones = joints.emplace_back();
        // The skin's joints count from kFirstBone, so joint kFirstBone + 2 is written as 2. The
        // root would fall below 0 and is turned into the first joint.
        for (size_t i = 0; i < bones.size(); ++i)
            bones[i] = uint8_t(std::max<size_t>(vertex.joints[i], kFirstBone) - kFirstBone);
        std::array<uint8_t, 4> shares;
        std::ranges::transform(vertex.weights, shares.begin(), [](float w) { return uint8_t(w * 255 + 0.5f); });
        // Rounding can miss the sum: two weights of 0.5 become 128 each, 256 together, so the
        // first is set to 127.
        shares[0] = uint8_t(255 - shares[1] - shares[2] - shares[3]); // the weights have to add up to 255
        weights.push_back(shares);
        const Vec p = vertex.place;
        least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
    }

    constexpr int kVertices = TINYGLTF_TARGET_ARRAY_BUFFER;
    constexpr int kFloat = TINYGLTF_COMPONENT_TYPE_FLOAT, kByte = TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE;
    tinygltf::Primitive surface;
    surface.mode = TINYGLTF_MODE_TRIANGLES;
    surface.material = material;
    surface.attributes["POSITION"] = AddArray(positions, TINYGLTF_TYPE_VEC3, kFloat, kVertices);
    // glTF requires bounds for positions. They go to the accessor added last, so no other array
    // may be added in between.
    file.accessors.back().minValues = {least.x, least.y, least.z};
    file.accessors.back().maxValues = {most.x, most.y, most.z};
    surface.attributes["NORMAL"] = AddArray(normals, TINYGLTF_TYPE_VEC3, kFloat, kVertices);
    surface.attributes["TEXCOORD_0"] = AddArray(texCoords, TINYGLTF_TYPE_VEC2, kFloat, kVertices);
    surface.attributes["COLOR_0"] = AddArray(colours, TINYGLTF_TYPE_VEC4, kByte, kVertices, true);
    surface.attributes["JOINTS_0"] = AddArray(joints, TINYGLTF_TYPE_VEC4, kByte, kVertices);
    surface.attributes["WEIGHTS_0"] = AddArray(weights, TINYGLTF_TYPE_VEC4, kByte, kVertices, true);
    // Indices are written with 16 bits, which limits how many vertices one model can have.
    std::vector<uint16_t> indices;
    for (const auto& triangle : model.triangles)
        indices.insert(indices.end(), triangle.begin(), triangle.end());
    surface.indices = AddArray(indices, TINYGLTF_TYPE_SCALAR, TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT,
                               TINYGLTF_TARGET_ELEMENT_ARRAY_BUFFER);

    tinygltf::Mesh mesh;
    mesh.name = name;
    mesh.primitives.push_back(surface);
    file.meshes.push_back(mesh);
    const int node = AddNode(name, parent);
    file.nodes[node].mesh = int(file.meshes.size()) - 1;
    // All models share the single skin that AddSkeleton has made.
    file.nodes[node].skin = 0;
}

} // namespace

bool WriteGltf(const std::string& path, const Body& body, const HumanoidRig& rig, const std::vector<ModelLevels>& parts)
{
    Writer writer;
    writer.AddSkeleton(body, rig);
    // Node 0 is the root of the skeleton. The parts hang below it, so the scene only has to list
    // that one node.
    const int holder = writer.AddNode("Position", 0);
    for (const auto& [part, levels] : parts) {
        const std::string name(kPartNames[size_t(part)]);
        tinygltf::Material material;
        material.name = name;
        writer.file.materials.push_back(material);
        // The head's levels of detail have a parent node of their own, so that they can all be hidden at once.
        const int parent = part == Part::Head ? writer.AddNode(name, holder) : holder;
        // All levels of a part use the material that was just added for it.
        for (size_t i = 0; i < levels.size(); ++i)
            writer.AddModel(name + "_LOD" + std::to_string(i), parent, levels[i],
                            int(writer.file.materials.size()) - 1);
    }
    tinygltf::Scene scene;
    scene.nodes = {0};
    writer.file.scenes.push_back(scene);
    writer.file.defaultScene = 0;
    writer.file.asset.generator = "bodies";
    // The flags embed images and buffers, turn off pretty printing and choose the binary form, so
    // that everything ends up in a single file.
    if (tinygltf::TinyGLTF().WriteGltfSceneToFile(&writer.file, path, true, true, false, true)) return true;
    engine::Log::Error("{} can't be written", path);
    return false;
}

} // namespace drevan::bodies
