/*
 * Checks the calculations behind the players' decisions: arrival times, delayed sight, searches
 * for players, offside, space, passes, kicks and shots. The tests set up a small scene by hand,
 * call AiEvaluator or a PerceptionFrame directly and compare the result with worked-out numbers,
 * without running the match. Raw positions count 10000 to the metre and raw directions have length
 * 10000, so 300000 is 30 m. A frame holds what was captured, so Look() has to follow every change
 * of the scene that a calculation should see.
 */
#include "match/ai/ControllerTest.h"
#include "match/ai/FormationMap.h"
#include "match/ai/Interception.h"
#include "match/ai/Kicks.h"
#include "match/ai/Receivers.h"
#include "match/ai/Space.h"

using namespace drevan;

namespace {

class EvaluationTest : public ControllerTest {};

TEST_F(EvaluationTest, EstimatesArrivalTimes)
{
    struct Case {
        const char* name;
        IntVector3 velocity, point;
        uint32_t controlMs, challengeMs; ///< until the player is within 0.28 m and 0.9 m of the point
    };
    // The order of the cases doesn't matter. Running away costs time: the point 1 m behind a
    // player who leaves at 2 m/s takes 550 ms, more than the 480 ms for 1.5 m from a standstill.
    // The last point, 0.1 m away, is already inside both radii, so both times are the same.
    const Case cases[] = {
        {"near", {}, Metres(1.5, 0), 480, 320},
        {"across the box", {}, Metres(5, 0), 1029, 938},
        {"beyond all range", {}, Metres(48.5, 0), 8081, 7881},
        {"behind somebody who leaves", Metres(2, 0), Metres(-1, 0), 550, 404},
        {"at his feet", {}, Metres(0.1, 0), 3, 3},
    };
    for (const Case& c : cases) {
        const auto times = AiEvaluator::InterceptTime({}, c.velocity, c.point, 80000, true);
        EXPECT_EQ(times.controlMs, c.controlMs) << c.name;
        EXPECT_EQ(times.challengeMs, c.challengeMs) << c.name;
    }
    // Times above the limit are only rough.
    EXPECT_EQ(AiEvaluator::InterceptTime({}, {}, Metres(5, 0), 80000, true, 310).controlMs, 840);
}

TEST_F(EvaluationTest, LimitsTheErrorsOfPerception)
{
    MatchPlayer& forward = Put(0, PlayerRole::CF, Metres(10, 0), Metres(8, 0));
    MatchPlayer& keeper = Put(0, PlayerRole::GK, Metres(-50, 0));
    PutBall(Metres(0, 0), Metres(10, 0));
    PerceptionRecord record;
    record.Capture(*match);
    // The frame treats the record as 300 ms old and carries it forward: the forward, captured at
    // 10 m with 8 m/s, would now appear at 10 + 8 * 0.3 = 12.4 m.
    const PerceptionFrame frame(*match, record, 300);

    // The correction works towards the real state. The forward really is at 16.4 m, so 12.4 m is
    // pulled up to 16.4 - 2.5 = 13.9 m. He really stands still, so his captured 8 m/s shrink to 5
    // m/s.
    PlacePlayer(forward.GetPlayerIndex(), Metres(16.4, 0), {}); // 4 m beyond where others see the forward
    PutBall(Metres(20, 0));
    // Players see each other at most 2.5 m and 5 m/s off, and the ball 2.5 m. Goalkeepers see the ball on its old path.
    EXPECT_EQ(frame.Image(forward.GetPlayerIndex()).position, Metres(13.9, 0));
    EXPECT_EQ(frame.Image(forward.GetPlayerIndex()).velocity, Metres(5, 0));
    EXPECT_EQ(frame.PredictedBall(200, &forward), Metres(17.5, 0));
    // The delay is added to the requested time: 300 + 200 ms at 10 m/s give 5 m. For the forward,
    // the same 5 m are too far from the real ball at 20 m, which leads to 17.5 m.
    EXPECT_EQ(frame.PredictedBall(200, &keeper), Metres(5, 0));
    // 2999 + 300 ms lie beyond the prediction, so the last sample counts: 2.99 s at 10 m/s, which
    // is 29.9 m.
    EXPECT_EQ(frame.PredictedBall(2999, &keeper), Metres(29.9, 0));

    // A player who has just come on is seen as he is. One who has left isn't seen any more.
    MatchPlayer& substitute = Put(0, PlayerRole::DM, Metres(1, 1));
    EXPECT_EQ(frame.Image(substitute.GetPlayerIndex()).position, Metres(1, 1));
    State(forward).isActive = false;
    // The keeper and the substitute are both active here, yet the list has one entry. Its size is
    // therefore no count of the players on the pitch.
    EXPECT_EQ(frame.TeamImages(0).size(), 1u);
    EXPECT_EQ(frame.TeamRoleSpots(0, keeper.GetPlayerIndex()).size(), 0u);
}

TEST_F(EvaluationTest, FindsNearbyPlayers)
{
    const MatchTeam& team = match->TeamAt(0);
    MatchPlayer& keeper = Put(0, PlayerRole::GK, Metres(1, 0));
    MatchPlayer& back = Put(0, PlayerRole::CB, Metres(0, 3));
    MatchPlayer& other = Put(0, PlayerRole::CB, Metres(0, -3));
    MatchPlayer& forward = Put(0, PlayerRole::CF, Metres(20, 0));
    using List = std::vector<MatchPlayer*>;
    const auto list = [](const PlayerList& players) { return List(players.begin(), players.end()); };
    // Both backs are exactly 3 m away, so this radius includes its edge.
    EXPECT_EQ(list(AiEvaluator::PlayersWithin(team, {}, 3)), (List{&keeper, &back, &other}));
    EXPECT_EQ(list(AiEvaluator::PlayersWithin(team, {}, 0)).size(), 4u); // 0 for any distance
    EXPECT_EQ(list(AiEvaluator::NearestTeamPlayers(team, {}, 2, false, 0, PlayerRole::GK)), (List{&back, &other}));
    // Here the limit is a raw distance, 30000 for 3 m, and excludes its edge: the backs at exactly
    // 3 m drop out.
    EXPECT_EQ(list(AiEvaluator::NearestTeamPlayers(team, {}, 9, false, 30000)), (List{&keeper}));
    // The line is at x = 55 m. The forward is 35 m from it and the keeper 54 m, just ahead of the
    // backs with 55 m.
    EXPECT_EQ(list(AiEvaluator::PlayersNearestToLine(team, 55, 2, false)), (List{&forward, &keeper}));
    // Both backs are equally near, and the one put on the pitch first wins the tie.
    EXPECT_EQ(AiEvaluator::NearestTeammate(team, {}, false, &keeper), &back);
}

TEST_F(EvaluationTest, DrawsTheOffsideLine)
{
    // The sign of the side's own end, so that larger values of x * end are nearer to its goal.
    const int64_t end = match->TeamAt(1).OwnGoalSide();
    Put(1, PlayerRole::GK, Metres(54 * end, 0));
    MatchPlayer& back = Put(1, PlayerRole::CB, Metres(30 * end, 0), Metres(5 * end, 0));
    MatchPlayer& otherBack = Put(1, PlayerRole::CB, Metres(20 * end, 0));
    // The keeper is the last man at 54 m, so the line runs through the second last, at 30 m. A
    // look 240 ms ahead adds 5 * 0.24 = 1.2 m of his run.
    EXPECT_EQ(AiEvaluator::OffsideLine(*match, Look(), 1, 0), 300000 * end);
    EXPECT_EQ(AiEvaluator::OffsideLine(*match, Look(), 1, 240), 312000 * end);
    // From the centre, two backs are still between the ball and the keeper, so neither is the last
    // defender. With the ball at 25 m, the one at 20 m is passed and only the other remains.
    EXPECT_EQ(AiEvaluator::LastDefender(match->TeamAt(1), match->ball), nullptr);
    PutBall(Metres(25 * end, 0));
    EXPECT_EQ(AiEvaluator::LastDefender(match->TeamAt(1), match->ball), &back);
    PutBall(Metres(40 * end, 0));
    // The ball is nearer to the goal than the second last man, so it sets the line.
    EXPECT_EQ(AiEvaluator::OffsideLine(*match, Look(), 1, 0), 400000 * end);
    PutBall({});
    PlacePlayer(back.GetPlayerIndex(), Metres(-5 * end, 0));
    State(otherBack).isActive = false;
    // The second last man is now 5 m inside the other half, but the line goes no further than the
    // halfway line.
    EXPECT_EQ(AiEvaluator::OffsideLine(*match, Look(), 1, 0), 0);
}

TEST_F(EvaluationTest, WeighsSpace)
{
    AiEvaluator::Influences influences;
    influences.push_back(AiEvaluator::PullFrom(Metres(20, 0), 1));
    influences.push_back(AiEvaluator::Around(Metres(0, 3), InfluenceKind::Repel, 3, SFix::FromRatio(63, 10)));
    // The point 20 m ahead pulls towards +x, and the repelling one at y = 3 m pushes towards -y.
    // Each lies on an axis, so the two signs can be checked separately.
    EXPECT_EQ(AiEvaluator::SumInfluences(influences, {}, 50000), IntVector3(31104, -48880, 0));

    MatchPlayer& opponent = Put(1, PlayerRole::CB, Metres(3, 0));
    const auto space = [&](SFix time) {
        return SFix::ToFloat(AiEvaluator::OpponentPressureAt(*match, Look(), 0, {}, 5, time, false));
    };
    // More time lets the opponent 3 m away cover more ground, so the value falls from 0.84 to
    // 0.648. It is 1 where nobody presses.
    EXPECT_NEAR(space(SFix::kDotOne), 0.84, 1e-3);
    EXPECT_NEAR(space(SFix::kHalf), 0.648, 1e-3);
    State(opponent).isActive = false;
    // A goalkeeper on the very spot doesn't count as pressure.
    Put(1, PlayerRole::GK, {});
    EXPECT_EQ(space(1), 1);
}

TEST_F(EvaluationTest, RatesPassLanes)
{
    PutBall(Metres(0.3, 0));
    MatchPlayer& kicker = Put(0, PlayerRole::CM, {});
    const IntVector3 receiver = Metres(20, 0);
    // Pairs of an opponent's distance from the middle of a 20 m lane and the expected safety. At
    // 1.3 m he blocks the pass, at 2 m he endangers it, and at 3 m he no longer matters.
    const std::pair<double, double> cases[] = {{1.3, 0}, {2, 0.752}, {3, 1}};
    for (const auto& [beside, safety] : cases) {
        // The opponent exists just in this list, not on the pitch: the rating uses the spots it is
        // given.
        const RoleSpots opponents = {{14, Metres(10, beside), {}, PlayerRole::CB}};
        EXPECT_NEAR(SFix::ToFloat(
                        AiEvaluator::PassLaneSafety(kicker, receiver, receiver, PlayerAction::ShortPass, opponents, 3)),
                    safety, 2e-3);
    }
    // The receiver can't get there in time.
    EXPECT_EQ(AiEvaluator::PassLaneSafety(kicker, receiver, Metres(20, 36), PlayerAction::ShortPass, {}, 3), 0);
    for (const auto& [behind, safety] : {std::pair(0.3, 1), std::pair(1.0, 0)}) { // at the kicker's feet, or behind him
        PutBall(Metres(-behind, 0));
        EXPECT_EQ(AiEvaluator::PassLaneSafety(kicker, receiver, receiver, PlayerAction::ShortPass, {}, 3), safety);
    }
}

TEST_F(EvaluationTest, LeadsAPassIntoARun)
{
    MatchPlayer& kicker = Put(0, PlayerRole::CM, {});
    MatchPlayer& runner = Put(0, PlayerRole::CF, {}, Metres(0, 8));
    BodyState& body = State(runner.Body());
    body.plan.pathEndVelocity = Metres(0, 8);
    body.motion.snappedDirection = {0, 10000, 0};
    // The lead grows more slowly than the distance. At 8 m/s, 2.8 m are 0.35 s of running and 4.2
    // m are 0.525 s, for a pass four times as long.
    for (const auto& [distance, lead] : {std::pair(5, 2.8), std::pair(20, 4.2)}) {
        // Writes the position alone, so that the run set up above stays the same for both
        // distances.
        body.motion.position = Metres(distance, 0);
        EXPECT_NEAR(AiEvaluator::MeetingPoint(kicker, {}, runner).y, lead * 10000, 20);
    }
}

TEST_F(EvaluationTest, BuildsKicks)
{
    const int64_t ahead = match->TeamAt(0).AttackSide();
    MatchPlayer& kicker = Put(0, PlayerRole::CM, {});
    MatchPlayer& mate = Put(0, PlayerRole::CF, Metres(20 * ahead, 0));
    const auto build = [&](PlayerAction action) {
        ActionTarget target;
        target.autoDirection = target.autoPower = 1;
        target.aimDirection = {10000 * ahead, 0, 0};
        // The mate is moved between two kicks, so each kick needs a fresh capture.
        Look();
        AiEvaluator::BuildKick(kicker, SpecialMove::None, action, target, false, nullptr);
        return target;
    };
    ActionTarget kick = build(PlayerAction::ShortPass);
    EXPECT_EQ(kick.receiver, mate.GetPlayerIndex());
    // A short pass leaves almost flat, rising about 1 degree. The high pass below rises half as
    // much as it travels forward, about 27 degrees.
    EXPECT_EQ(kick.launchDirection, IntVector3(9999 * ahead, 0, 199));
    EXPECT_NEAR(SFix::ToFloat(kick.kickStrength), 0.811, 2e-3);
    PlacePlayer(mate.GetPlayerIndex(), Metres(40 * ahead, 0));
    kick = build(PlayerAction::HighPass);
    EXPECT_EQ(kick.launchDirection, IntVector3(8944 * ahead, 0, 4472));
    EXPECT_NEAR(SFix::ToFloat(kick.kickStrength), 0.504, 2e-3);

    // Without team-mates or assistance, the kicker plays the ball exactly where he aims.
    State(mate).isActive = false;
    ActionTarget clearance;
    clearance.aimDirection = {0, 10000, 0};
    clearance.kickPower = SFix::kHalf;
    // The result is the target of the kick: half power carries a high pass 25 m along the aim.
    EXPECT_EQ(AiEvaluator::BuildKick(kicker, SpecialMove::None, PlayerAction::HighPass, clearance, false, &kicker),
              Metres(0, 25));
    EXPECT_EQ(clearance.launchDirection.x, 0);
}

TEST_F(EvaluationTest, AimsThroughBallsAheadOfTheReceiver)
{
    const int64_t ahead = match->TeamAt(0).AttackSide();
    PutBall(Metres(0.3 * ahead, 0));
    MatchPlayer& kicker = Put(0, PlayerRole::CM, {});
    MatchPlayer& forward = Put(0, PlayerRole::CF, Metres(20 * ahead, 0));
    // Returns how far beyond the forward, who stands at 20 m, the pass is aimed. Multiplying by
    // the sign makes this positive towards the opponents' goal.
    const auto lead = [&] {
        ActionTarget target;
        target.autoDirection = target.autoPower = 1;
        Look();
        return AiEvaluator::BuildKick(kicker, SpecialMove::None, PlayerAction::ThroughPass, target, false, &forward).x *
                   ahead -
               200000;
    };
    EXPECT_NEAR(lead(), 155000, 3000);
    MatchPlayer& back = Put(1, PlayerRole::CB, Metres(30 * ahead, 3));
    Put(1, PlayerRole::GK, Metres(54 * ahead, 0));
    // The pass gets shorter so that it stays in front of the back: 24.6 m with him at 30 m, and 22
    // m once he stands at 24 m.
    EXPECT_NEAR(lead(), 46000, 3000);
    PlacePlayer(back.GetPlayerIndex(), Metres(24 * ahead, 0));
    EXPECT_NEAR(lead(), 20000, 3000);
}

TEST_F(EvaluationTest, LetsReceiversRunOntoThroughBalls)
{
    MatchPlayer& forward = Put(0, PlayerRole::CF, {}, Metres(8, 0));
    // The ball is 12 m behind and gains 7 m/s, so it would draw level with a forward who keeps
    // running after about 1.7 s, near x = 13.7 m and 0.4 m beside him.
    PutBall(Metres(-12, -3), Metres(15, 1.5));
    match->TeamAt(0).SetPassReceiver(&forward);
    // Must come after PutBall, or the reach would still belong to the ball at rest on the centre
    // spot.
    forward.UpdateBallReach();
    const PerceptionFrame frame = Look();
    const auto speed = [&](PlayerAction pass) {
        State(match->ball).lastTouchAction = pass;
        const Course run = AiEvaluator::InterceptSteer(frame, forward, {IntVector3::AxisX, 80000}, false).course;
        return static_cast<double>(run.Velocity().x) / 10000;
    };
    EXPECT_LT(speed(PlayerAction::ShortPass), 3); // the forward waits for the ball
    EXPECT_GT(speed(PlayerAction::ThroughPass), 7);
}

TEST_F(EvaluationTest, MapsTheFormation)
{
    AiEvaluator::FormationBlock block;
    block.yMin = -200000, block.yMax = 200000;
    for (const int32_t side : {0, 1}) {
        const MatchPlayer& player = Put(side, PlayerRole::CM, {});
        match->TeamAt(side).GetTeamData().GetFormationEntry(player.FormationSlotNumber())->position.y = SFix::kDotThree;
        // 0.3 of the 40 m wide block is 12 m from one edge, or 8 m from its middle. The sides face
        // each other, so the sign is mirrored.
        EXPECT_NEAR(AiEvaluator::MapFormationSlot(player, block).y, side == 0 ? 80000 : -80000, 40);
    }
}

TEST_F(EvaluationTest, DetectsShotsOnGoal)
{
    // The two points give the line of flight, here from 15 m before the goal line at 55 m. Three
    // steps of 5 m reach it, so 1 m sideways becomes 3 m, inside the post, and 1.5 m becomes 4.5
    // m, outside. Rising 1 m per step ends 4 m high.
    const auto heads = [](IntVector3 to) { return AiEvaluator::BallHeadingToGoal(Metres(40, 0, 1), to, 1); };
    EXPECT_TRUE(heads(Metres(45, 1, 1)));
    EXPECT_FALSE(heads(Metres(45, 1.5, 1)));
    EXPECT_FALSE(heads(Metres(45, 0, 2)));
    EXPECT_FALSE(AiEvaluator::BallHeadingToGoal(Metres(54, 0, 3), Metres(55, 0, 2), 1)); // still higher than the bar
}

TEST_F(EvaluationTest, AimsShotsAwayFromTheKeeper)
{
    // Returns how far from the centre of the goal a shot from 15 m crosses the line, in metres.
    const auto offCentre = [this](int32_t side) {
        const int64_t ahead = match->TeamAt(side).AttackSide();
        MatchPlayer& shooter = Put(side, PlayerRole::CF, Metres(40 * ahead, 0));
        SetStat(shooter, PlayerStat::TechShot, 0.8f);
        ActionCandidate shot;
        // The aim is dead centre, so any offset in the result comes from ResolveShotTarget.
        shot.target.aimDirection = {10000 * ahead, 0, 0};
        shot.target.autoDirection = 1;
        const IntVector3 direction = AiEvaluator::ResolveShotTarget(shooter, shot);
        // The ratio y / x doesn't depend on the length of the direction, and either corner is
        // accepted.
        return std::abs(15.0 * direction.y / direction.x);
    };
    EXPECT_NEAR(offCentre(0), 1.93, 0.01);
    EXPECT_EQ(offCentre(1), 0); // only a user's players avoid the keeper
}

TEST_F(EvaluationTest, ClassifiesCrossingZones)
{
    for (const int32_t side : {0, 1}) {
        const int64_t ahead = match->TeamAt(side).AttackSide();
        MatchPlayer& winger = Put(side, PlayerRole::CF, {});
        // The call below names a team and no player, so the winger has to be its active player.
        State(match->TeamAt(side)).activePlayer = winger.GetPlayerIndex();
        for (const auto& [x, y, zone] : {std::tuple(40, 25, 1), {40, -25, 2}, {40, 0, 0}, {-40, 25, 0}}) {
            // Only x is mirrored. Zone 1 is at positive y for both sides, although that is the
            // left wing of one and the right wing of the other.
            PlacePlayer(winger.GetPlayerIndex(), Metres(x * ahead, y));
            EXPECT_EQ(AiEvaluator::ClassifyCrossZone(match->TeamAt(side)), zone) << x << " " << y;
        }
    }
}

TEST_F(EvaluationTest, SwitchesToTheBestDefender)
{
    MatchPlayer& attacker = Put(1, PlayerRole::CF, Metres(-20, 0));
    GiveBall(attacker);
    Put(0, PlayerRole::GK, Metres(-54, 0));
    // The user's current player is nearest to the attacker, at 8 m, but upfield of him. The back
    // is 14.1 m away on the goal side, and the keeper 34 m.
    State(match->TeamAt(0)).activePlayer = Put(0, PlayerRole::CM, Metres(-12, 0)).GetPlayerIndex();
    const MatchPlayer& back = Put(0, PlayerRole::CB, Metres(-30, 10));
    EXPECT_EQ(AiEvaluator::SwitchTargetDefender(match->TeamAt(0), false), &back);
}

} // namespace
