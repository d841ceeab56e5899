/*
 * Keeps the slot's chosen player and the user number stored with that player in step, through
 * SwitchTo().
 */
#include "match/ai/UserControlSlot.h"

#include "match/teams/MatchTeam.h"

namespace drevan {

UserControlSlot::UserControlSlot(MatchTeam& team, int32_t device, UserSlotColor color)
    : team(team), controller(team.GetMatch(), device), color(color)
{
}

MatchPlayer* UserControlSlot::ControlledPlayer() const { return team.PlayerByIndex(state.controlledPlayer); }

int32_t UserControlSlot::Number() const
{
    int32_t number = 0;
    while (&team.UserSlots()[number] != this)
        ++number;
    return number;
}

void UserControlSlot::SwitchTo(PlayerIndex player)
{
    if (player == state.controlledPlayer) return;
    // The old player has to be released before the state changes, since ControlledPlayer() looks
    // him up through it.
    if (MatchPlayer* before = ControlledPlayer()) before->SetUserController(-1);
    state.controlledPlayer = player;
    if (MatchPlayer* now = ControlledPlayer()) now->SetUserController(Number());
}

} // namespace drevan
