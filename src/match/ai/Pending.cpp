// What is still to come in this folder.

#include "match/ai/ActionCandidate.h"
#include "match/ai/AiController.h"
#include "match/ai/ControllerBase.h"
#include "match/ai/PlayerController.h"
#include "match/ai/UserControlSlot.h"
#include "match/ai/UserController.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void AiController::Tick() {}
void AiController::Think(ActionCandidateList& list) {}
void AiController::Reset() {}
void AiController::OnActiveChanged() {}
// The empty braces build a default SFix, which counts as 0, so a caller that scales by this wish
// gets no speed.
SFix AiController::WishedSpeed() const { return {}; }
void AiController::ClearTeamFocus() {}
// With a delay of 0, UpdatePerceptionDelay() stores 0 on both of its branches, so the player sees
// the match equally fresh whether or not he has touched the ball.
int32_t ControllerBase::ReactionDelayMs() const { return {}; }
void PlayerController::Tick() {}
void PlayerController::Attach(MatchPlayerBase& person) {}
void PlayerController::Reset() {}
TouchQuality PlayerController::SaveQuality() { return {}; }
IntVector3 PlayerController::MarkingPosition(const MatchPlayer& opponent, int64_t distance) const { return {}; }
// The result would travel through the reference: `target` keeps the value that the caller put in,
// whatever the weight and the mark.
void PlayerController::PullTowardMark(IntVector3& target, SFix weight, PlayerIndex mark) const {}
bool PlayerController::OpponentShooting() const { return {}; }
void UserControlSlot::SwitchTo(PlayerIndex player) {}
void UserControlSlot::Unbind() {}
// The empty braces give a null pointer here, so callers have to test the result before they use
// it.
MatchPlayer* UserControlSlot::ControlledPlayer() const { return {}; }
void UserController::Tick() {}
void UserController::Think(ActionCandidateList& list) {}
void UserController::Attach(MatchPlayerBase& person) {}
void UserController::Reset() {}
void UserController::OnActiveChanged() {}
IntVector3 UserController::AimPoint() const { return {}; }
SFix UserController::WishedSpeed() const { return {}; }
SFix UserController::ShownCharge() const { return {}; }
bool UserController::RewriteSnap(int32_t i) { return {}; }

} // namespace drevan
