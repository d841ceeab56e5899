#pragma once

#include "data/Gait.h"

#include <array>
#include <cstdint>
#include <vector>

namespace drevan {

class HumanoidAnimation;
struct AnimationQuery;

/// Finds clips by action, speeds and start direction without looking at all of them: a tree with a level for each.
/// Branches are visited in the order in which they were made.
class AnimationIndex {
public:
    void Insert(int index, const HumanoidAnimation& animation);
    /// Adds to the result the clips in all branches that the query reaches.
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
