#pragma once

#include "match/ai/UserController.h"

namespace drevan {

struct UserSlotState {
    PlayerIndex controlledPlayer = kNobody;
};

/// Lets one user steer one player of a team at a time.
class UserControlSlot : public Rollback<UserSlotState> {
public:
    UserControlSlot(MatchTeam& team, int32_t device, UserSlotColor color);

    /// Hands control to another player, or to nobody with kNobody.
    void SwitchTo(PlayerIndex player);
    void Unbind() { SwitchTo(kNobody); }

    PlayerIndex ControlledPlayerIndex() const { return state.controlledPlayer; }
    MatchPlayer* ControlledPlayer() const;
    UserController& Controller() { return controller; }
    UserSlotColor SlotIndex() const { return color; } ///< the colour that marks the user's player
    int32_t Device() const { return controller.Device(); }

private:
    int32_t Number() const; ///< index among the slots of the team

    MatchTeam& team;
    UserController controller;
    UserSlotColor color;
};

} // namespace drevan
