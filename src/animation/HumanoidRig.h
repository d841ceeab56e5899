#pragma once

#include "math/IntQuaternion.h"
#include "math/IntVector3.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A joint of the skeleton, placed relative to the joint it hangs under.
struct BodyPartRef {
    std::string name;
    int parent = -1; ///< position in HumanoidRig::Nodes(), -1 for the root
    IntVector3 localPosition;
};

/// A box around a part of the body, fixed to a joint.
struct BodyPartCollider {
    std::string name;
    int parent = 0; ///< position in HumanoidRig::Nodes()
    IntVector3 localPosition;
    IntQuaternion localRotation;
    IntVector3 boxCenter;
    IntVector3 boxSize;
};

/// The skeleton that all humanoid models share, as the simulation knows it: joints and body boxes in whole tenths
/// of a millimetre. Both sides of an online match must read the same file.
class HumanoidRig {
public:
    /// Nothing when the text isn't a whole rig; the log then says which line is wrong.
    static std::optional<HumanoidRig> Parse(std::string_view text);

    const std::vector<BodyPartRef>& Nodes() const { return nodes; }
    const std::vector<BodyPartCollider>& GetColliders() const { return colliders; }

    /// The joint's position in Nodes(), -1 when there is none of that name.
    int FindNode(std::string_view name) const;
    /// The joint of that name or null.
    const BodyPartRef* GetNodeInfo(std::string_view name) const;

private:
    std::vector<BodyPartRef> nodes;
    std::vector<BodyPartCollider> colliders;
};

} // namespace drevan
