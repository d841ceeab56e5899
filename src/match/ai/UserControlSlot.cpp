#include "match/ai/UserControlSlot.h"

#include "match/teams/MatchTeam.h"

namespace drevan {

UserControlSlot::UserControlSlot(MatchTeam& team, int32_t device, UserSlotColor color)
    : team(team), controller(team.GetMatch(), device), color(color)
{
}

} // namespace drevan
