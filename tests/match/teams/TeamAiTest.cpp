/*
 * Poses a situation by writing positions and state directly, then checks the plans that the team
 * AI makes from it. Step fixes the clock, captures the perception and ticks both teams, so a test
 * has to place its players and ball before calling it. Some tests call a single decision instead,
 * such as ReassignSlots or AssignMarkers. The results are read from the AI's state or from the
 * players whom it has given targets, slots or opponents to mark.
 */
#include "data/MatchData.h"
#include "match/PosedMatch.h"
#include "match/teams/ScoredPlayer.h"

#include <random>

using namespace drevan;

namespace {

class TeamAiTest : public PosedMatch {
protected:
    TeamAiTest() { State(*match).isBallInPlay = true; }

    /// Sets the match time to a moment at which all periodic decisions are due, and lets both teams make them.
    void Step()
    {
        State(*match).simTime = 6000;
        match->CapturePerception();
        for (int32_t side : {0, 1})
            match->TeamAt(side).GetTeamAi().Tick();
    }

    MatchTeam& home = match->TeamAt(0);
    // Members are initialised in the order of their declaration, so this has to stay below `home`.
    TeamAi& homeAi = home.GetTeamAi();
};

TEST_F(TeamAiTest, AttacksMoreWhenBehind)
{
    // A mood of 32768 is the middle. A minute of possession by side 1 moves the two sides a
    // quarter apart from it, to 0.25 and 0.75. Being three goals behind changes nothing yet, while
    // a fourth adds an eighth: 32768 + 8192 = 40960.
    struct {
        int32_t possession; ///< 60 if side 1 has had the ball for the last minute
        std::array<int32_t, 2> goals;
        int32_t side;
        int64_t mood; ///< as a raw value: 0 to defend, 65536 to attack
    } const cases[] = {{60, {0, 0}, 0, 16384}, {60, {0, 0}, 1, 49152}, {0, {0, 3}, 0, 32768}, {0, {0, 4}, 0, 40960}};
    for (const auto& test : cases) {
        State(match->data).momentum = test.possession;
        State(match->data).goals = test.goals;
        TeamAi& ai = match->TeamAt(test.side).GetTeamAi();
        ai.RefreshTacticParams();
        EXPECT_EQ(ai.State().teamMood.rawValue, test.mood);
    }
}

TEST_F(TeamAiTest, DefensiveLineFollowsBallAndAttackers)
{
    // The first three cases show the line dropping with the ball. In the others it stays 40000
    // behind an attacker at -250000, and a tenth of his speed further back if he runs at the goal:
    // 290000 + 8000 = 298000. Defenders who are at -400000 themselves hold it 40000 in front of
    // them.
    struct {
        int64_t ball, attacker, speed, defence; ///< x of the ball, of an attacker with this speed, and of the home team
        int64_t line;
    } const cases[] = {
        {300000, 500000, 0, 0, -150000}, {0, 500000, 0, 0, -207653},       {-300000, 500000, 0, 0, -380528},
        {0, -250000, 0, 0, -290000},     {0, -250000, -80000, 0, -298000}, {0, 500000, 0, -400000, -360000},
    };
    for (const auto& test : cases) {
        PlaceBall({test.ball, 0, 0});
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
            PlacePlayer(i, {i < 11 ? test.defence : 500000, 0, 0});
        // This has to follow the loop, which puts all the opponents at 500000, far from the home
        // goal. Only this one can then push the line back.
        PlacePlayer(match->TeamAt(1).ActivePlayer().GetPlayerIndex(), {test.attacker, 0, 0}, {test.speed, 0, 0});
        Step();
        EXPECT_EQ(homeAi.DefensiveLine(), test.line);
    }
    State(homeAi).defensiveLine = -200000;
    // Targets are slowed down before they are stopped. From 20000 in front of the line, further
    // depth counts half, so 190000 becomes 180000 + 10000 / 2 = 185000. At 220000 the target
    // reaches the line, and anything deeper stays on it. The y coordinate isn't touched.
    for (const auto& [depth, limited] :
         {std::pair(170000, 170000), std::pair(190000, 185000), std::pair(200000, 190000), std::pair(220000, 200000),
          std::pair(500000, 200000)})
    {
        IntVector3 target = {-depth, 70000, 0};
        homeAi.LimitToDefensiveLine(target);
        EXPECT_EQ(target, IntVector3(-limited, 70000, 0));
    }
}

TEST_F(TeamAiTest, FormsABlockAroundTheBall)
{
    home.GetTeamData().ChangeTactic(1); // a balanced one
    PlaceBall({100000, 50000, 0});
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        PlacePlayer(i, {0, 0, 0});
    PlacePlayer(9, {100000, 50000, 0});
    State(*match).ballOwner = 9;
    // Above 1, the home team is nearer to the ball than its opponents.
    State(home).momentum = SFix::FromRatio(13, 10);
    Step();
    // Relative to the ball at x = 100000, player 2 stays 162700 behind, player 5 stays 59000
    // behind, and player 9 goes 121900 ahead.
    const std::pair<PlayerIndex, IntVector3> expected[] = {
        {2, {-62700, 90000, 0}}, {5, {41000, 18100, 0}}, {9, {221900, 17500, 0}}};
    for (const auto& [player, target] : expected)
        EXPECT_LT(IntVector3::Distance(homeAi.FormationTarget(Player(player), false), target), 100) << player;
}

TEST_F(TeamAiTest, SwapsSlotsToShortenRuns)
{
    // Everybody starts on his own target, so after players 2 and 10 trade places, only these two
    // gain by a swap. The keeper is left out.
    for (PlayerIndex i = 1; i < 11; ++i)
        PlacePlayer(i, homeAi.FormationTarget(Player(i), false));
    const IntVector3 place = Player(2).Position();
    PlacePlayer(2, Player(10).Position());
    PlacePlayer(10, place);
    homeAi.ReassignSlots();
    for (PlayerIndex i = 1; i < 11; ++i)
        EXPECT_EQ(Player(i).FormationSlotNumber(), i == 2 ? 10 : i == 10 ? 2 : i);

    // Two players must be able to swap slots, or they would run past each other.
    for (PlayerIndex i = 1; i < 11; ++i)
        State(Player(i)).isActive = i == 2 || i == 10;
    homeAi.ReassignSlots();
    EXPECT_EQ(Player(2).FormationSlotNumber(), 10);
}

TEST_F(TeamAiTest, MarksTheThreeMostDangerous)
{
    // The home team forms a row at x = -400000, with y from -250000 to 250000 in steps of 50000.
    // The opponents mirror it at 200000, until three of them are moved to within 30000 of that
    // row.
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        PlacePlayer(i, {i < 11 ? -400000 : 200000, (i % 11 - 5) * 50000, 0});
    PlacePlayer(0, {-380000, 0, 0}); // the keeper is near, but doesn't mark anybody
    for (PlayerIndex i : {14, 17, 20})
        PlacePlayer(i, {-370000, (i - 17) * 30000, 0});
    homeAi.AssignMarkers();
    // Only the set of marked opponents is compared, so it stays open which defender takes whom.
    std::set<PlayerIndex> marked;
    for (const MatchPlayer* player : home.Players()) {
        if (player->MarkTargetIndex() != kNobody) marked.insert(player->MarkTargetIndex());
    }
    EXPECT_EQ(marked, (std::set<PlayerIndex>{14, 17, 20}));
    EXPECT_EQ(Player(0).MarkTargetIndex(), kNobody);
}

/// Neither end of the pitch has an advantage: a situation that is turned round together with the ends is played in the
/// same way.
TEST_F(TeamAiTest, PlaysTheSameAtBothEnds)
{
    // Choices are indices and counts, which don't depend on the end and must match exactly.
    // Targets are turned back to one end first and may differ by rounding.
    struct Decisions {
        std::vector<int32_t> choices;
        std::vector<IntVector3> targets;
    };
    // The fixed seed repeats the same rounds on each run, though another standard library may draw
    // different numbers from the distribution.
    std::minstd_rand random(3);
    const auto any = [&](int64_t most) { return std::uniform_int_distribution<int64_t>(-most, most)(random); };
    for (int round = 0; round < 40; ++round) {
        std::array<std::pair<IntVector3, IntVector3>, kMaxPlayers> places;
        for (auto& [place, velocity] : places) {
            // Setting the lowest bit makes y odd and so never 0. A player on the middle line would
            // stay there when the pitch is turned round, and ties between left and right could
            // then be decided differently.
            place = {any(500000), any(330000) | 1, 0};
            velocity = {any(60000), any(60000), 0};
        }
        const IntVector3 ball = {any(540000), any(340000) | 1, 0};
        // The sum runs from 0 to 20, so either side can have the ball, and so can either keeper.
        // Dividing by 11 gives the side.
        const auto owner = static_cast<PlayerIndex>((any(10) + 10) % 22);
        const SFix momentum = SFix::FromRatio(static_cast<int32_t>(100 + any(50)), 100);

        // Plays the situation at one end: `end` turns all positions and speeds round, and the
        // period makes the teams change ends with them.
        const auto decide = [&](int32_t end) {
            State(*match).period = end > 0 ? MatchPhase::FirstHalf : MatchPhase::SecondHalf;
            State(*match).ballOwner = owner;
            State(*match).possessingSide = owner / 11;
            for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
                PlacePlayer(i, places[i].first * end, places[i].second * end);
                // The previous call has left runs and slots behind. Without this, the second end
                // would start from other conditions than the first.
                State(Player(i)).crossRunUntil = State(Player(i)).headerRunUntil = 0;
                State(Player(i)).formationSlot = Player(i).HomeSlotNumber();
            }
            PlaceBall(ball * end);
            for (int32_t side : {0, 1}) {
                MatchTeam& team = match->TeamAt(side);
                State(team).activePlayer = owner / 11 == side ? owner : side * 11 + 6;
                // The two values lie equally far from 1, such as 1.3 and 0.7, as both describe the
                // same race for the ball.
                State(team).momentum = side == 0 ? momentum : 2 - momentum;
                team.GetTeamAi().Reset();
                // Written after Reset, so that Step starts with this budget whatever Reset leaves
                // there.
                State(team.GetTeamAi()).runBudget = 3;
            }
            Step();
            Decisions result;
            for (int32_t side : {0, 1}) {
                TeamAi& ai = match->TeamAt(side).GetTeamAi();
                // Called directly, so that slots and markers are settled for this situation before
                // the targets are read.
                ai.ReassignSlots();
                ai.AssignMarkers();
                const TeamAiState& plans = ai.State();
                result.choices.insert(result.choices.end(), {plans.forwardRunner, plans.teamPressurePlayer,
                                                             plans.coverPlayer, int32_t(plans.headerRunners.size())});
                result.targets.push_back(IntVector3{ai.DefensiveLine(), 0, 0} * end);
                for (const MatchPlayer* player : match->TeamAt(side).Players()) {
                    result.choices.push_back(player->FormationSlotNumber());
                    result.choices.push_back(player->MarkTargetIndex());
                    if (!player->IsGoalkeeper()) result.targets.push_back(ai.FormationTarget(*player, true) * end);
                }
            }
            return result;
        };
        const Decisions first = decide(1), second = decide(-1);
        ASSERT_EQ(first.choices, second.choices) << "round " << round;
        // In a failure message, index 0 is the defensive line of side 0, 1 to 10 are its outfield
        // players, and 11 is the line of side 1.
        for (size_t i = 0; i < first.targets.size(); ++i)
            ASSERT_LE(IntVector3::Distance(first.targets[i], second.targets[i]), 30) << "round " << round << ", " << i;
    }
}

TEST_F(TeamAiTest, SendsRunnersIntoSpace)
{
    State(*match).possessingSide = 0;
    State(home).activePlayer = 5;
    State(homeAi).runCooldown = 0;
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
        // The home team is down to the player with the ball and one possible runner, so the result
        // can only be player 9 or nobody.
        State(Player(i)).isActive = i == 5 || i == 9 || i >= 11;
        PlacePlayer(i, {500000, 300000, 0});
    }
    PlacePlayer(5, {});
    PlacePlayer(9, {200000, 0, 0});
    for (PlayerIndex i = 12; i < 16; ++i)
        PlacePlayer(i, {300000, 0, 0}); // where player 9 would run
    Step();
    EXPECT_EQ(homeAi.State().forwardRunner, kNobody);

    // One opponent, 150000 in front of the runner, isn't enough to close the space that four had
    // filled.
    for (PlayerIndex i = 13; i < 16; ++i)
        PlacePlayer(i, {500000, 300000, 0});
    PlacePlayer(12, {350000, 0, 0});
    Step();
    EXPECT_EQ(homeAi.State().forwardRunner, 9);
    // Step sets the clock to 6000, and 6000 + 5000 = 11000.
    EXPECT_EQ(Player(9).CrossRunUntil(), 11000); // a forward run of five seconds
}

TEST_F(TeamAiTest, SendsRunnersForACross)
{
    State(*match).possessingSide = 0;
    State(home).activePlayer = 8;
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        PlacePlayer(i, {i < 11 ? -100000 * i / 10 : 500000, 0, 0});
    PlacePlayer(8, {450000, 250000, 0}); // on the wing, further forward than anybody
    PlacePlayer(9, {300000, 50000, 0});
    PlacePlayer(10, {250000, -50000, 0});
    Step();
    ASSERT_EQ(homeAi.State().headerRunners.size(), 2);
    EXPECT_FALSE(homeAi.State().headerRunners.Contains(8));
    // Player 10, on the side away from the crosser, takes the deeper place and keeps his y. Player
    // 9 arrives 30000 less deep, in the middle.
    EXPECT_EQ(Player(10).TeamAiTarget(), IntVector3(460000, -50000, 0));
    EXPECT_EQ(Player(9).TeamAiTarget(), IntVector3(430000, 0, 0));
}

TEST(ScoredPlayer, SortsTheMostDangerousFirst)
{
    std::vector<ScoredPlayer> players{{nullptr, SFix::kDotTwo}, {nullptr, SFix::kOne}, {nullptr, SFix::kHalf}};
    // An ascending sort puts the highest score first, so `<` on these objects means "more
    // dangerous". It has to work without a player too.
    std::stable_sort(players.begin(), players.end());
    EXPECT_EQ(players.front().Score, SFix::kOne);
    EXPECT_EQ(players.back().Score, SFix::kDotTwo);
}

} // namespace
