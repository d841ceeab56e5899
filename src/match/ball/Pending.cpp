// What is still to come in this folder.

#include "match/ball/Ball.h"
#include "match/ball/BallContacts.h"
#include "match/ball/BallTouchSolver.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

bool Ball::ResolveQueuedSkills(MatchPlayer& player) { return true; }
bool Ball::ResolveModelPower(MatchPlayer& player) { return true; }
void ResolveBallContacts(Match& match) {}
SVector3 BallTouchSolver::ControlTouchVelocity(const Touch& touch, Spin& spin) { return {}; }
SVector3 BallTouchSolver::DribbleTouchVelocity(const Touch& touch, SFix extraDistance, Spin& spin) { return {}; }
SVector3 BallTouchSolver::ShotVelocity(const Touch& touch, Spin& spin) { return {}; }
BallTouchSolver::ErrorFactors BallTouchSolver::TouchErrorFactors(const MatchPlayer& player, SVector3 offset) { return {}; }
SVector3 BallTouchSolver::DribbleBallOffset(SFix speed, SFix relativeYaw, SFix ballHeight) { return {}; }
IntVector3 BallTouchSolver::PathVelocity(const RootPath& path, int32_t frame, int32_t window) { return {}; }
SFix BallTouchSolver::CrossQuality(const MatchPlayer& passer, const MatchPlayer* receiver) { return {}; }
void BallTouchSolver::ApplyHeaderPressure(IntVector3& velocity, MatchPlayer& player, PlayerAction action) {}
TouchIntent BallTouchSolver::TouchIntentOfBone(std::string_view bone) { return {}; }

} // namespace drevan
