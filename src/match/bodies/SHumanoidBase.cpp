#include "match/bodies/SHumanoidBase.h"

#include "animation/AnimationDatabase.h"
#include "match/Match.h"

namespace drevan {

SHumanoidBase::SHumanoidBase(Match& match, MatchPlayerBase& owner)
    : match(match), owner(owner), database(match.animations), pose(match.rig)
{
}

const HumanoidAnimation& SHumanoidBase::CurrentAnimation() const
{
    return database.GetAnimation(state.plan.animationIndex);
}

void SHumanoidBase::PlaceAt(IntVector3 position, IntVector3 target)
{
    state.motion.position = state.basePosition = state.lastRootPosition = position;
    state.motion.facing = (target - position).Flat().NormalizedOr(IntVector3::NegAxisY);
    state.motion.yaw = state.baseYaw = AnimationDatabase::DirectionToYaw(state.motion.facing.Heading());
}

} // namespace drevan
