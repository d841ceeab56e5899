/*
 * Checks which player each user of the home team controls as the game changes. The fixture lines
 * the team up behind the ball and makes player 3 the active one. Each test then adds users, alters
 * the state and runs an update, because control moves during updates rather than when the state is
 * written. Controlled reads the result from a user's slot.
 */
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class UserSlotsTest : public PosedMatch {
protected:
    // Players stand 50000 apart in the order of their indices, with the keeper on the ball. Equal
    // arrival times keep player 3 active, as nobody would get there much sooner. `home` is
    // declared further down but is already initialised when this body runs.
    UserSlotsTest()
    {
        State(*match).isBallInPlay = true;
        for (MatchPlayer* player : home.Players()) {
            PlacePlayer(player->GetPlayerIndex(), {player->GetPlayerIndex() * -50000, 0, 0});
            State(*player).arrivalTime = 1000;
        }
        PlaceBall({});
        State(home).activePlayer = 3;
    }
    PlayerIndex Controlled(size_t slot) const { return home.UserSlots()[slot].ControlledPlayerIndex(); }
    // Replaces the whole button word, so any other button counts as released.
    void Press(bool on) { match->inputs.devices[0].buttons = uint32_t{on} << e_ButtonFunction_Switch; }

    MatchTeam& home = match->TeamAt(0);
};

TEST_F(UserSlotsTest, GoWithTheActivePlayer)
{
    home.AddUserControl(0, UserSlotColor::Blue);
    home.AddUserControl(0, UserSlotColor::Green);
    EXPECT_EQ(Controlled(0), 3);
    EXPECT_EQ(Controlled(1), 1); // the nearest free player to the ball
    EXPECT_EQ(home.UserSlotOf(1), UserSlotColor::Green);
    EXPECT_EQ(home.UserSlotOf(5), UserSlotColor::Default);

    // The user who steers the player with the ball keeps him, so the next user gets the new active player.
    State(*match).ballOwner = 3;
    State(home).activePlayer = 7;
    State(Player(7)).hasBallInReach = true;
    home.UpdateUserControl();
    EXPECT_EQ(Controlled(0), 3);
    EXPECT_EQ(Controlled(1), 7);
}

TEST_F(UserSlotsTest, ControlNobodyWhileTheBallIsDead)
{
    home.AddUserControl(0, UserSlotColor::Blue);
    // Player 0 is the home keeper, whom the user gets while he has the ball. Player 14 is an
    // opponent, so the user gets an outfield player instead.
    for (const PlayerIndex owner : {0, 14}) {
        State(*match).isBallInPlay = false;
        home.UpdateActivePlayer();
        EXPECT_EQ(Controlled(0), kNobody);
        EXPECT_EQ(home.CurrentUserPlayer(), nullptr);
        State(*match).isBallInPlay = true;
        State(*match).ballOwner = owner;
        State(Player(0)).hasBallInReach = owner == 0;
        home.Tick();
        EXPECT_EQ(Controlled(0), owner == 0 ? 0 : 1) << "the keeper has to save";
    }
}

TEST_F(UserSlotsTest, LeaveSavesToTheComputer)
{
    State(home).activePlayer = 0; // the ball already counts as the keeper's
    home.AddUserControl(0, UserSlotColor::Blue);
    EXPECT_EQ(Controlled(0), 1);

    home.UserSlots().front().SwitchTo(0); // for a pass back
    // The order matters: after a touch by his own team the user keeps the keeper whom SwitchTo
    // gave him, and after one by the opponents he loses him.
    for (const int32_t toucher : {0, 1}) {
        State(*match).lastTouchTeamIndex = toucher;
        home.UpdateActivePlayer();
        EXPECT_EQ(Controlled(0) == 0, toucher == 0);
    }
}

TEST_F(UserSlotsTest, SwitchPlayersByButton)
{
    home.AddUserControl(0, UserSlotColor::Blue);
    State(*match).possessingSide = 0;
    State(home).activePlayer = 5;
    home.UpdateActivePlayer();
    EXPECT_EQ(home.SwitchCandidate(), &Player(5));
    EXPECT_EQ(Controlled(0), 3);
    Press(true);
    home.UpdateActivePlayer();
    EXPECT_EQ(Controlled(0), 5);
    // The press is used up.
    State(home).activePlayer = 6;
    // The button is still down, as nothing has released it, but holding it must not switch again.
    home.UpdateActivePlayer();
    EXPECT_EQ(Controlled(0), 5);
}

TEST_F(UserSlotsTest, SwitchPlayersAfterALongPassByTheOpponents)
{
    home.AddUserControl(0, UserSlotColor::Blue);
    State(*match).possessingSide = 0;
    State(home).activePlayer = 5;
    State(*match).previousBallOwner = 14;
    State(*match).ballOwner = 15;
    // A cooldown of 500 blocks the switch even at 160000. With 10 left the distance decides, and
    // it must exceed 150000. The case that switches comes last, because the others expect the user
    // to be still on player 3.
    struct {
        int32_t cooldown;
        int64_t distance;
        PlayerIndex controlled;
    } const cases[] = {{500, 160000, 3}, {10, 150000, 3}, {10, 150001, 5}};
    for (const auto& test : cases) {
        State(home).switchCooldownMs = test.cooldown;
        State(home).activePlayer = 5;
        // Player 14 made the pass, so the distance runs from him to the player whom the user
        // controls.
        PlacePlayer(14, Player(3).Position() + IntVector3{0, test.distance, 0});
        home.UpdateActivePlayer();
        EXPECT_EQ(Controlled(0), test.controlled) << test.cooldown << ", " << test.distance;
    }
}

/// Users have no button for saves.
TEST_F(UserSlotsTest, LeaveHighBallsToTheKeeper)
{
    home.AddUserControl(0, UserSlotColor::Blue);
    for (const PlayerIndex first : {0, 7}) {
        // The keeper's 500 remains for the second round, in which player 7 beats it by only 7 with
        // 493. The flag is set again each time, since it holds for a single ball.
        State(Player(first)).arrivalTime = 500 - first;
        home.FlagHighBall();
        home.UpdateActivePlayer();
        EXPECT_EQ(&home.ActivePlayer(), &Player(first));
        EXPECT_EQ(Controlled(0), first == 0 ? 3 : first);
    }
}

TEST_F(UserSlotsTest, MoveOnWhenAPlayerLeaves)
{
    home.AddUserControl(0, UserSlotColor::Blue);
    State(Player(3)).isActive = false;
    home.OnPlayerLeft(Player(3));
    EXPECT_EQ(Controlled(0), 2);
    // Player 2 is still marked active when he is reported as leaving, so he has to be passed over
    // in the search for a successor, and nobody else is left.
    for (MatchPlayer* player : home.Players())
        State(*player).isActive = player == &Player(2);
    home.OnPlayerLeft(Player(2));
    EXPECT_EQ(Controlled(0), kNobody);
}

} // namespace
