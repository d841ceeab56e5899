/*
 * Turns the text of a rig file into joints and boxes, and finds joints by name. Parse reads line
 * by line through the small Read functions and remembers each parent only as a name. Once the
 * whole text has been read, it replaces the names with indices and checks that the parents form no
 * loop. The first problem ends it, so a caller gets a complete rig or nothing.
 */
#include "animation/HumanoidRig.h"

#include "engine/Text.h"
#include "math/GameLog.h"

#include <algorithm>

namespace drevan {

using engine::ParseNumber;
using engine::TextFields;

namespace {

/// The name of a parent joint, with its line. The joint may be defined further down, so it is looked up at the end.
struct ParentName {
    // Must point into the text given to Parse, because the reader of the line is gone when the
    // name is looked up.
    std::string_view name;
    int line;
};

template <class... Integer>
bool ReadIntegers(TextFields& fields, Integer&... values)
{
    std::string_view field;
    // The fold stops at the first field that is absent or isn't a number. Values before it have
    // already been written, so callers discard the object on failure.
    return ((fields.Next(field) && ParseNumber(field, values)) && ...);
}

bool ReadVector(TextFields& fields, IntVector3& vector) { return ReadIntegers(fields, vector.x, vector.y, vector.z); }

bool ReadNames(TextFields& fields, std::string& name, std::string_view& parentName)
{
    std::string_view field;
    if (!fields.Next(field) || !fields.Next(parentName)) return false;
    name = field;
    return true;
}

bool ReadNode(TextFields& fields, BodyPartRef& node, std::string_view& parentName)
{
    return ReadNames(fields, node.name, parentName) && ReadVector(fields, node.localPosition);
}

bool ReadCollider(TextFields& fields, BodyPartCollider& box, std::string_view& parentName)
{
    IntQuaternion& rotation = box.localRotation;
    return ReadNames(fields, box.name, parentName) && ReadVector(fields, box.localPosition) &&
           ReadIntegers(fields, rotation.x, rotation.y, rotation.z, rotation.w) && ReadVector(fields, box.boxCenter) &&
           ReadVector(fields, box.boxSize);
}

bool HasCyclicParents(const std::vector<BodyPartRef>& nodes, int node)
{
    // Without a loop, the walk reaches -1 after at most nodes.size() steps, e.g. 1, 0, -1 with two
    // nodes. The extra round checks the result of the last step.
    for (size_t steps = 0; steps <= nodes.size(); ++steps) {
        if (node < 0) return false;
        node = nodes[node].parent;
    }
    return true;
}

} // namespace

std::optional<HumanoidRig> HumanoidRig::Parse(std::string_view text)
{
    const auto reject = [](int line, std::string_view why) {
        GameLog::Error("Rig file, line {}: {}", line, why);
        return std::nullopt;
    };

    HumanoidRig rig;
    std::vector<ParentName> nodeParents, colliderParents;
    TextFields lines(text, '\n');
    std::string_view line;
    for (int number = 1; lines.Next(line); ++number) {
        TextFields fields(line);
        std::string_view kind, parentName;
        // An empty line leaves the kind empty and is skipped, as is a line of any kind not handled
        // below.
        fields.Next(kind);
        if (kind == "node") {
            BodyPartRef node;
            if (!ReadNode(fields, node, parentName)) return reject(number, "a node needs two names and a position");
            if (rig.FindNode(node.name) >= 0) return reject(number, "this node has been defined before");
            rig.nodes.push_back(std::move(node));
            nodeParents.push_back({parentName, number});
        } else if (kind == "collider") {
            BodyPartCollider box;
            if (!ReadCollider(fields, box, parentName))
                return reject(number, "a collider needs two names, a position, a rotation, a centre and a size");
            rig.colliders.push_back(std::move(box));
            colliderParents.push_back({parentName, number});
        }
    }

    if (rig.nodes.empty()) return reject(1, "there is no node");

    for (size_t i = 0; i < rig.nodes.size(); ++i) {
        const auto [name, number] = nodeParents[i];
        if (name.empty()) continue; // the root
        rig.nodes[i].parent = rig.FindNode(name);
        if (rig.nodes[i].parent < 0) return reject(number, "the parent isn't defined");
    }
    // Needs a loop of its own, since a walk can pass through parents that are resolved later. It
    // also catches a joint that names itself. SkeletonPose follows the parents recursively and
    // would never finish in a loop.
    for (size_t i = 0; i < rig.nodes.size(); ++i)
        if (HasCyclicParents(rig.nodes, static_cast<int>(i)))
            return reject(nodeParents[i].line, "the parents of the node form a loop");
    for (size_t i = 0; i < rig.colliders.size(); ++i) {
        // Unlike a node, a collider gets no exception for an empty parent name.
        rig.colliders[i].parent = rig.FindNode(colliderParents[i].name);
        if (rig.colliders[i].parent < 0) return reject(colliderParents[i].line, "the parent isn't defined");
    }
    return rig;
}

int HumanoidRig::FindNode(std::string_view name) const
{
    const auto found = std::ranges::find(nodes, name, &BodyPartRef::name);
    return found == nodes.end() ? -1 : static_cast<int>(found - nodes.begin());
}

const BodyPartRef* HumanoidRig::GetNodeInfo(std::string_view name) const
{
    const int node = FindNode(name);
    return node < 0 ? nullptr : &nodes[node];
}

} // namespace drevan
