#pragma once

#include "math/IntQuaternion.h"
#include "math/IntVector3.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A joint of the skeleton, positioned relative to its parent joint.
struct BodyPartRef {
    std::string name;
    int parent = -1; ///< index in HumanoidRig::Nodes(), -1 for the root
    IntVector3 localPosition;
};

/// A box around a part of the body, fixed to a joint.
struct BodyPartCollider {
    std::string name;
    int parent = 0; ///< index in HumanoidRig::Nodes()
    IntVector3 localPosition;
    IntQuaternion localRotation;
    IntVector3 boxCenter;
    IntVector3 boxSize;
};

/// The skeleton that all humanoid models share, in the form that the simulation uses: joints and boxes around the body
/// parts, in units of 0.1 mm. Both sides of an online match must load the same file.
class HumanoidRig {
public:
    /// Returns nothing if the text isn't a valid rig, and logs which line is wrong.
    static std::optional<HumanoidRig> Parse(std::string_view text);

    const std::vector<BodyPartRef>& Nodes() const { return nodes; }
    const std::vector<BodyPartCollider>& GetColliders() const { return colliders; }

    /// Returns the index of a joint in Nodes(), or -1 if there is none of that name.
    int FindNode(std::string_view name) const;
    /// Returns the joint of that name, or null.
    const BodyPartRef* GetNodeInfo(std::string_view name) const;

private:
    std::vector<BodyPartRef> nodes;
    std::vector<BodyPartCollider> colliders;
};

} // namespace drevan
