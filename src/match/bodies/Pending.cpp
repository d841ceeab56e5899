// What is still to come in this folder.

#include "match/bodies/AnimationPlan.h"
#include "match/bodies/SHumanoid.h"
#include "match/bodies/SHumanoidBase.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void SHumanoid::Process() {}
bool SHumanoid::IsBeforeBallContact() const { return {}; }
void SHumanoid::StartBallHoldIdle() {}
void SHumanoid::ResetSituation(IntVector3 position) {}
void SHumanoidBase::Process() {}
void SHumanoidBase::FaceTowards(IntVector3 target) {}
void SHumanoidBase::SetPosition(IntVector3 position) {}
void SHumanoidBase::Translate(IntVector3 offset) {}
void SHumanoidBase::RequestTrip(IntVector3 direction, int32_t level) {}
bool SHumanoidBase::IsBallHigh() const { return {}; }
IntVector3 SHumanoidBase::BonePosition(std::string_view bone) const { return {}; }

} // namespace drevan
