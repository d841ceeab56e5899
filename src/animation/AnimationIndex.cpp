#include "animation/AnimationIndex.h"

#include "animation/AnimationDatabase.h"
#include "animation/AnimationQuery.h"

#include <algorithm>

namespace drevan {

namespace {

int ActionClass(AnimationTag type)
{
    switch (type) {
    case AnimationTag::ballcontrol: return 1;
    case AnimationTag::trap: return 2;
    case AnimationTag::shortpass: return 3;
    case AnimationTag::longpass: return 4;
    case AnimationTag::highpass: return 5;
    case AnimationTag::shot: return 6;
    case AnimationTag::deflect: return 7;
    case AnimationTag::catchs: return 8;
    case AnimationTag::interfere: return 9;
    case AnimationTag::trip: return 10;
    case AnimationTag::sliding: return 11;
    case AnimationTag::special: return 12;
    case AnimationTag::dash: return 13;
    case AnimationTag::charge: return 14;
    case AnimationTag::fakeshot: return 15;
    default: return 0;
    }
}

int ActionClass(PlayerAction action)
{
    switch (action) {
    case PlayerAction::BallControl: return 1;
    case PlayerAction::Trap: return 2;
    case PlayerAction::ShortPass: return 3;
    case PlayerAction::ThroughPass: return 4;
    case PlayerAction::HighPass:
    case PlayerAction::CrossPass: return 5;
    case PlayerAction::Shot: return 6;
    case PlayerAction::Deflect: return 7;
    case PlayerAction::Catch: return 8;
    case PlayerAction::Interfere: return 9;
    case PlayerAction::Trip: return 10;
    case PlayerAction::Sliding: return 11;
    case PlayerAction::Special: return 12;
    case PlayerAction::Dash: return 13;
    case PlayerAction::Charge: return 14;
    case PlayerAction::FakeShot: return 15;
    default: return 0;
    }
}

/// The branch with that key, made at the end when there is none.
template <class Node>
Node& Branch(std::vector<Node>& nodes, int64_t speedKey)
{
    const auto found = std::ranges::find(nodes, speedKey, &Node::speedKey);
    return found != nodes.end() ? *found : nodes.emplace_back(Node{speedKey, {}});
}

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

bool EndSpeedFits(const AnimationQuery& query, int64_t startKey, int64_t endKey)
{
    if (!query.useGait || !query.endSpeedBetween || query.strictGait) return true;
    const auto dribbleAsWalk = [](int64_t key) {
        return key == GameDefines::kDribbleVelocityL ? GameDefines::kWalkVelocityL : key;
    };
    const int64_t current = dribbleAsWalk(AnimationDatabase::GaitSpeedKey(query.gait));
    const auto [slow, fast] = std::minmax({current, dribbleAsWalk(endKey)});
    return FixMath::InRange(dribbleAsWalk(startKey), slow, fast);
}

bool StartDirectionFits(const AnimationQuery& query, Gait start, int64_t startYaw)
{
    if (!query.useDirection || (query.useGait && query.gait == Gait::Idle)) return true;
    constexpr int64_t kSameDirection = AnimationQuery::kSameDirection;
    const bool fromIdle = start == Gait::Idle;
    const IntVector3 wanted = query.relativeDirection;
    if (!fromIdle) {
        const int64_t wantedYaw = AnimationDatabase::DirectionToYawL(wanted.HeadingL());
        if (kSameDirection + std::abs(wantedYaw) < std::abs(startYaw)) return false;
    }
    const IntVector3 facing = fromIdle ? IntVector3::NegAxisY : IntVector3::NegAxisY.RotatedXYL(startYaw);
    const int64_t tolerance = query.strictStartDirection ? 0 : fromIdle ? FixMath::kPiOver2L / 2 : FixMath::kPiOver2L;
    return std::abs(IntVector3::SignedAngleXYL(wanted, facing)) <= kSameDirection + tolerance;
}

} // namespace

void AnimationIndex::Insert(int index, const HumanoidAnimation& animation)
{
    constexpr int64_t kSameYaw = 9;
    StartSpeedNode& start = Branch(actions[ActionClass(animation.AnimationType())], animation.StartSpeedKey());
    std::vector<Leaf>& leaves = Branch(start.ends, animation.EndSpeedKey()).leaves;
    const int64_t yaw = animation.StartYawL();
    auto leaf = std::ranges::find_if(leaves, [yaw](const Leaf& l) { return std::abs(l.startYaw - yaw) <= kSameYaw; });
    if (leaf == leaves.end()) leaf = leaves.insert(leaf, {yaw, {}});
    leaf->indexes.push_back(index);
}

void AnimationIndex::Query(std::vector<int>& result, const AnimationQuery& query) const
{
    const int wanted = query.useAction ? ActionClass(query.action) : -1;
    for (int action = 0; action < kActionClasses; ++action) {
        if (query.useAction && action != wanted) continue;
        for (const StartSpeedNode& start : actions[action]) {
            const Gait gait = AnimationDatabase::GaitOfSpeedKey(start.speedKey);
            if (!StartGaitFits(query, gait)) continue;
            for (const EndSpeedNode& end : start.ends) {
                if (!EndSpeedFits(query, start.speedKey, end.speedKey)) continue;
                for (const Leaf& leaf : end.leaves)
                    if (StartDirectionFits(query, gait, leaf.startYaw))
                        result.insert(result.end(), leaf.indexes.begin(), leaf.indexes.end());
            }
        }
    }
}

} // namespace drevan
