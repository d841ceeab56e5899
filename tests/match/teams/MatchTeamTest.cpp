#include "engine/Log.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class MatchTeamTest : public PosedMatch {
protected:
    MatchTeamTest() { State(*match).isBallInPlay = true; }

    MatchTeam& home = match->TeamAt(0);
    MatchTeam& away = match->TeamAt(1);
};

TEST_F(MatchTeamTest, MomentumFollowsTheRaceForTheBall)
{
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        State(Player(i)).isActive = false; // a side without players counts as 100 s away from the ball
    struct {
        int32_t opponentsMs;
        SFix start;
        int64_t settled; // the momentum in the end, as a raw value: 65536 is 1, and means that neither side is nearer
        // Due to rounding, the momentum stops a little lower when it rises than when it falls.
    } const cases[] = {{100000, SFix::kHalf, 65201},      {100000, SFix::kOneAndHalf, 65400},
                       {150750, SFix::kHalf, 98001},      {150750, SFix::kOneAndHalf, 98200},
                       {49250, SFix::kOneAndHalf, 32600}, {1000, SFix::kHalf, 32600}};
    for (const auto& test : cases) {
        State(home).momentum = test.start;
        State(away).bestBallReachTime = test.opponentsMs;
        for (int i = 0; i < 3000; ++i)
            home.UpdateBallReach();
        EXPECT_EQ(home.Momentum().rawValue, test.settled) << test.opponentsMs;
    }
}

TEST_F(MatchTeamTest, SwitchesToAMuchNearerChaser)
{
    for (const auto& [arrival, follows] : {std::pair(700u, false), std::pair(699u, true)}) {
        for (MatchPlayer* player : home.Players())
            State(*player).arrivalTime = 5000;
        State(home).activePlayer = 3;
        State(Player(3)).arrivalTime = 1000;
        State(Player(7)).arrivalTime = arrival;
        home.UpdateActivePlayer();
        EXPECT_EQ(home.ActivePlayer().GetPlayerIndex(), follows ? 7 : 3);
    }
    home.FlagHighBall(); // the active player gets this ball, so the flag must not affect later ones
    home.UpdateActivePlayer();
    State(Player(3)).arrivalTime = 600;
    home.UpdateActivePlayer();
    EXPECT_EQ(home.ActivePlayer().GetPlayerIndex(), 7);

    home.SetPassReceiver(&Player(9)); // however far away the receiver is
    home.UpdateActivePlayer();
    EXPECT_EQ(&home.ActivePlayer(), &Player(9));
}

TEST_F(MatchTeamTest, HasOnePassTargetAtATime)
{
    home.SetShortPassTarget(&Player(5));
    home.SetShortPassTarget(&Player(7)); // the first pass never arrived
    EXPECT_FALSE(Player(5).IsPassTarget());
    EXPECT_TRUE(Player(7).IsPassTarget());
}

TEST_F(MatchTeamTest, ContinuesWithoutAPlayerWhoLeft)
{
    State(home).activePlayer = 9;
    home.SetPassReceiver(&Player(9));
    State(home.GetTeamAi()).setPieceTaker = State(home.GetTeamAi()).coverPlayer = 9;
    State(Player(9)).isActive = false;
    State(Player(4)).arrivalTime = 10;
    home.OnPlayerLeft(Player(9));
    EXPECT_EQ(&home.ActivePlayer(), &Player(4));
    EXPECT_EQ(home.BallPartner(nullptr), nullptr);
    EXPECT_EQ(home.GetTeamAi().SetPieceTaker(), nullptr);
    EXPECT_EQ(home.GetTeamAi().CoverPlayer(), kNobody);

    State(Player(0)).isActive = false;
    home.ResetState({});
    EXPECT_EQ(&home.ActivePlayer(), &Player(1));
}

TEST_F(MatchTeamTest, NumbersPlayersByTheirSlots)
{
    const engine::LogCapture log;
    const auto small = MakeMatch([](MatchConstants& constants) {
        for (auto& lineup : constants.lineups)
            lineup = {1, 3, 6, 8, 9, 12};
        constants.groundType = 4; // five-a-side
    });
    EXPECT_EQ(small->PlayerByIndex(5)->GetFormationEntry().role, PlayerRole::DM);
    std::vector<PlayerIndex> numbers;
    for (int32_t side : {0, 1}) {
        for (MatchPlayer* player : small->TeamAt(side).Players()) {
            numbers.push_back(player->GetPlayerIndex());
            EXPECT_EQ(player->GetPlayerData().FormationRole, player->GetFormationEntry().roleId);
        }
    }
    EXPECT_EQ(numbers, (std::vector{0, 2, 5, 7, 8, 11, 13, 16, 18, 19}));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2); // nobody has number 12
}

TEST_F(MatchTeamTest, PlaysWithAnyNumberOfPlayers)
{
    for (const std::vector<int32_t>& lineup :
         {std::vector{1, 10}, {1, 3, 6}, {1, 3, 6, 8, 9}, {2, 3, 4, 5, 6, 7, 8, 9, 10, 11}, {2}})
    {
        const auto small = MakeMatch([&](MatchConstants& constants) {
            for (auto& numbers : constants.lineups)
                numbers = lineup;
        });
        Run(*small, 6000);
        EXPECT_EQ(small->SimTime(), 60000);
    }
    for (PlayerIndex i : {0, 3, 9, 10}) { // down to seven, in the middle of a match
        State(Player(i)).isActive = false;
        home.OnPlayerLeft(Player(i));
        Run(500);
    }
    Run(4000);
    EXPECT_EQ(match->SimTime(), 60000);
}

TEST_F(MatchTeamTest, SpecialistsTakeSetPiecesNearTheGoal)
{
    const auto idAt = [&](SetPieceType kind, IntVector3 ball) {
        PlaceBall(ball);
        return home.ChooseSetPieceTaker(kind)->GetPlayerData().DatabaseID;
    };
    // Player 1000 takes the team's free kicks, and 1010 its penalties. 1004 is player 3, who is the nearest.
    PlacePlayer(3, {100000, 0, 0});
    EXPECT_EQ(idAt(SetPieceType::FreeKick, {100000, 0, 0}), 1004);
    EXPECT_EQ(idAt(SetPieceType::FreeKick, {100001, 0, 0}), 1000);
    EXPECT_EQ(idAt(SetPieceType::Penalty, {440000, 0, 0}), 1010);
    home.GetTeamData().RightCornerPlayerDatabaseID = 1010;
    EXPECT_EQ(idAt(SetPieceType::Corner, {550000, -350000, 0}), 1010);
    State(*home.PlayerByDatabaseId(1010)).isActive = false;
    PlacePlayer(3, {440000, 0, 0});
    EXPECT_EQ(idAt(SetPieceType::Penalty, {440000, 0, 0}), 1004);
}

TEST_F(MatchTeamTest, RestoresStaminaOfABeatenKeeper)
{
    for (const auto& [power, points] : {std::pair(70, 9), std::pair(80, 10), std::pair(82, 11)}) {
        Player(0).GetPlayerData().Power = power;
        State(Player(0)).staminaRecoveryAmount = 0;
        home.AddKeeperCapacity();
        EXPECT_EQ(SFix::ToInt(State(Player(0)).staminaRecoveryAmount), points);
    }
}

TEST_F(MatchTeamTest, TouchesEndKeeperDamage)
{
    const PlayerIndex keeper = away.Goalkeeper()->GetPlayerIndex();
    KeeperDamage& damage = home.DamageToKeeper();
    damage.pool = -5;
    damage.SetTactic(-3, keeper);
    home.RegisterBallTouch(Player(9), nullptr, TouchIntent::Accidental);
    damage.OnTouch(keeper);
    home.RegisterBallTouch(Player(9), nullptr, TouchIntent::IntentionalKicked);
    EXPECT_EQ(damage.Total(), -8);
    home.RegisterBallTouch(Player(9), nullptr, TouchIntent::IntentionalNonkicked);
    EXPECT_EQ(damage.Total(), -3) << "the tactic's damage still counts after the keeper's touch";

    damage.SetTactic(-3, keeper);
    // If anybody but the keeper touches the ball first, the tactic's damage is lost.
    damage.OnTouch(8);
    EXPECT_EQ(damage.Total(), 0);
}

TEST_F(MatchTeamTest, ReportsATimeoutOnceDespiteARollback)
{
    const auto reports = [&] {
        int count = 0;
        match->outbox.Take(match->outbox.Mark(),
                           [&](const OutboxEntry& entry) { count += std::holds_alternative<TimeoutAnswered>(entry); });
        return count;
    };
    home.AddUserControl(0, UserSlotColor::Blue);
    Run(400); // the ball is in play
    match->TakeSnap();
    home.GetTeamData().SetPauseApplyData(5000, 1); // a time-out 5 s into the match
    Run(300);
    EXPECT_EQ(reports(), 1);
    const uint64_t value = match->CheckValue();
    match->RestoreSnap(true);
    Run(300);
    EXPECT_EQ(reports(), 1);
    EXPECT_EQ(match->CheckValue(), value);
}

/// Both clients notice a bad injury, but each may only ask for a time-out of its own side.
TEST_F(MatchTeamTest, AClientRequestsOnlyItsOwnTimeouts)
{
    const auto online = MakeMatch([](MatchConstants& constants) { constants.isOnline = true; });
    for (const int side : {1, 0}) {
        const uint64_t before = online->outbox.Mark();
        online->TeamAt(side).RequestPause(true);
        EXPECT_EQ(online->outbox.Mark() - before, side == 0 ? 1u : 0u);
    }
}

} // namespace
