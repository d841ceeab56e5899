/*
 * Narrows down the clips for a query with a tree that branches by action, start speed, end speed
 * and start yaw, and whose leaves hold the numbers of clips. Insert follows a clip's path and
 * creates what is missing. Query walks the same levels and skips a branch as soon as its key
 * doesn't fit, which spares testing the clips below it one by one. Branches stay in the order in
 * which they were added, so equal insertions give equal results in equal order.
 */
#include "animation/AnimationIndex.h"

#include "animation/AnimationDatabase.h"
#include "animation/AnimationQuery.h"

#include <algorithm>
#include <utility>

namespace drevan {

namespace {

/// The types of clips and the actions that need them. Each pair has its own branch of the tree, numbered from 1. All
/// others, such as plain movement, share branch 0.
constexpr std::pair<AnimationTag, PlayerAction> kActions[] = {
    {AnimationTag::ballcontrol, PlayerAction::BallControl},
    {AnimationTag::trap, PlayerAction::Trap},
    {AnimationTag::shortpass, PlayerAction::ShortPass},
    {AnimationTag::longpass, PlayerAction::ThroughPass},
    {AnimationTag::highpass, PlayerAction::HighPass},
    {AnimationTag::shot, PlayerAction::Shot},
    {AnimationTag::deflect, PlayerAction::Deflect},
    {AnimationTag::catchs, PlayerAction::Catch},
    {AnimationTag::interfere, PlayerAction::Interfere},
    {AnimationTag::trip, PlayerAction::Trip},
    {AnimationTag::sliding, PlayerAction::Sliding},
    {AnimationTag::special, PlayerAction::Special},
    {AnimationTag::dash, PlayerAction::Dash},
    {AnimationTag::charge, PlayerAction::Charge},
    {AnimationTag::fakeshot, PlayerAction::FakeShot},
};

// Picks the column of the table by type, so the same search serves clips and queries:
// AnimationTag::trap and PlayerAction::Trap both give 2. A new pair in the table needs one more
// branch in the index.
template <class Kind>
int BranchOf(Kind kind)
{
    for (size_t i = 0; i < std::size(kActions); ++i)
        if (std::get<Kind>(kActions[i]) == kind) return static_cast<int>(i) + 1;
    return 0;
}

/// Returns the branch with that key, and appends it first if there is none.
template <class Node>
Node& Branch(std::vector<Node>& nodes, int64_t speedKey)
{
    // A linear search that keeps the order of insertion. The returned reference is valid until
    // something is appended to the same list.
    const auto found = std::ranges::find(nodes, speedKey, &Node::speedKey);
    return found != nodes.end() ? *found : nodes.emplace_back(Node{speedKey, {}});
}

// Without strictGait, an idle body gets idle starts only, and a walking or sprinting one gets all
// but idle starts. A dribbling body accepts every start, unless the query's flags rule out idle or
// sprint.
bool StartGaitFits(const AnimationQuery& query, Gait start)
{
    if (!query.useGait) return true;
    if (query.strictGait) return start == query.gait;
    const bool fromIdle = query.gait == Gait::Idle, fromDribble = query.gait == Gait::Dribble;
    switch (start) {
    case Gait::Idle: return fromIdle || (fromDribble && !query.idleStartOnlyIdle);
    case Gait::Sprint: return !fromIdle && !(fromDribble && query.noSprintStartFromDribble);
    default: return !fromIdle;
    }
}

// Wants the clip to start at a speed between the body's gait and the clip's end, with dribbling
// counted as walking. For a sprinting body and a clip that ends in a walk, an idle start fails, as
// it is slower than both.
bool EndSpeedFits(const AnimationQuery& query, int64_t startKey, int64_t endKey)
{
    if (!query.useGait || !query.endSpeedBetween || query.strictGait) return true;
    const auto dribbleAsWalk = [](int64_t key) {
        return key == GameDefines::kDribbleVelocityL ? GameDefines::kWalkVelocityL : key;
    };
    const int64_t current = dribbleAsWalk(AnimationDatabase::GaitSpeedKey(query.gait));
    // The braces matter: with a list, std::minmax returns values, while with two arguments it
    // would return references, one of them to a temporary that is gone by the next line.
    const auto [slow, fast] = std::minmax({current, dribbleAsWalk(endKey)});
    return FixMath::InRange(dribbleAsWalk(startKey), slow, fast);
}

bool StartDirectionFits(const AnimationQuery& query, Gait start, int64_t startYaw)
{
    if (!query.useDirection || (query.useGait && query.gait == Gait::Idle)) return true;
    constexpr int64_t kSameDirection = AnimationQuery::kSameDirection;
    const bool fromIdle = start == Gait::Idle;
    const IntVector3 bodyFacing = query.relativeDirection;
    if (!fromIdle) {
        const int64_t bodyYaw = AnimationDatabase::DirectionToYawL(bodyFacing.HeadingL());
        // Compares sizes only, not sides: the clip may not start turned further from straight
        // ahead than the body is, give or take kSameDirection. The angle below then tells left
        // from right.
        if (kSameDirection + std::abs(bodyYaw) < std::abs(startYaw)) return false;
    }
    const IntVector3 clipFacing = fromIdle ? IntVector3::NegAxisY : IntVector3::NegAxisY.RotatedXYL(startYaw);
    // An idle start is compared as if it faced straight ahead and may be off by 45 degrees, other
    // starts by 90. A strict query leaves just kSameDirection.
    const int64_t tolerance = query.strictStartDirection ? 0 : fromIdle ? FixMath::kPiOver2L / 2 : FixMath::kPiOver2L;
    return std::abs(IntVector3::SignedAngleXYL(bodyFacing, clipFacing)) <= kSameDirection + tolerance;
}

} // namespace

void AnimationIndex::Insert(int index, const HumanoidAnimation& animation)
{
    constexpr int64_t kSameYaw = 9;
    // This reference survives the next call, which appends to the list inside the node and not to
    // the one that holds it.
    StartSpeedNode& start = Branch(actions[BranchOf(animation.AnimationType())], animation.StartSpeedKey());
    std::vector<Leaf>& leaves = Branch(start.ends, animation.EndSpeedKey()).leaves;
    const int64_t yaw = animation.StartYawL();
    // A leaf keeps the yaw of its first clip, and queries test that yaw for all its clips. A leaf
    // at 5000 also takes a clip at 5009, but one at 5010 gets a new leaf.
    auto leaf = std::ranges::find_if(leaves, [yaw](const Leaf& l) { return std::abs(l.startYaw - yaw) <= kSameYaw; });
    if (leaf == leaves.end()) leaf = leaves.insert(leaf, {yaw, {}});
    leaf->indexes.push_back(index);
}

void AnimationIndex::Query(std::vector<int>& result, const AnimationQuery& query) const
{
    const bool isCross = query.action == PlayerAction::CrossPass; // played like a high pass
    // An action that isn't in the table gives 0, and the query then searches the branch of plain
    // movement.
    const int wanted = BranchOf(isCross ? PlayerAction::HighPass : query.action);
    for (int action = 0; action < kActionClasses; ++action) {
        // Without useAction, all branches are searched. Since a clip is inserted into a single
        // leaf, its number still can't turn up twice.
        if (query.useAction && action != wanted) continue;
        for (const StartSpeedNode& start : actions[action]) {
            const Gait gait = AnimationDatabase::GaitOfSpeedKey(start.speedKey);
            if (!StartGaitFits(query, gait)) continue;
            for (const EndSpeedNode& end : start.ends) {
                if (!EndSpeedFits(query, start.speedKey, end.speedKey)) continue;
                // A leaf is taken or left as a whole, and its numbers go to the end of the result,
                // behind what the caller had there.
                for (const Leaf& leaf : end.leaves)
                    if (StartDirectionFits(query, gait, leaf.startYaw))
                        result.insert(result.end(), leaf.indexes.begin(), leaf.indexes.end());
            }
        }
    }
}

} // namespace drevan
