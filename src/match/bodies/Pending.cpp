// What is still to come in this folder.

#include "match/bodies/ContactSearch.h"
#include "match/Match.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace drevan {

void SHumanoid::ControlledCollision() {}
void SHumanoid::ResolveContactTouch() {}
// The match is taken from the player member, so the class has to declare player before match:
// members are initialised in the order of their declaration, not of this list.
ContactSearch::ContactSearch(const SHumanoid& body, const PerceptionFrame& view, const PathPlanner& planner,
                             const ActionCandidate& command, SFix yaw, bool kickSeen)
    : body(body), player(body.Player()), match(player.GetMatch()), view(view), planner(planner), command(command),
      yaw(yaw), kickSeen(kickSeen), isInStride(false), holdsBall(false), acceptsMiss(false)
{
}
// Reports no contact, whatever the clips, and leaves the path as it was.
std::optional<BallContact> ContactSearch::ChooseBallActionAnim(std::span<const int> clips, RootPath& path)
{
    return {};
}

} // namespace drevan
