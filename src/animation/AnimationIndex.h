#pragma once

#include "data/Gait.h"

#include <array>
#include <cstdint>
#include <vector>

namespace drevan {

class HumanoidAnimation;
struct AnimationQuery;

/// Finds clips by action, start speed, end speed and start direction without checking each clip: a tree with a level
/// for each of these. Branches are visited in the order in which they were created.
class AnimationIndex {
public:
    void Insert(int index, const HumanoidAnimation& animation);
    /// Appends the clips of all branches that fit the query to the result.
    void Query(std::vector<int>& result, const AnimationQuery& query) const;

private:
    struct Leaf {
        int64_t startYaw; ///< in 1/10000 rad; clips that differ by no more than 9 share a leaf
        std::vector<int> indexes;
    };
    struct EndSpeedNode {
        int64_t speedKey;
        std::vector<Leaf> leaves;
    };
    struct StartSpeedNode {
        int64_t speedKey;
        std::vector<EndSpeedNode> ends;
    };
    static constexpr int kActionClasses = 16;

    std::array<std::vector<StartSpeedNode>, kActionClasses> actions;
};

} // namespace drevan
