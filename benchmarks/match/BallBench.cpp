#include "match/DemoMatch.h"

#include <benchmark/benchmark.h>

using namespace drevan;

/// One tick of a ball at rest.
static void BallRests(benchmark::State& state)
{
    DemoMatch demo;
    demo.PlaceBall({0, 0, BallFlight::kGroundHeight});
    for (auto _ : state)
        demo.match->ball.Process();
}
BENCHMARK(BallRests);

/// A kick, after which the ball has to predict its whole path again. The argument is its upward speed in 0.1 mm/s.
static void BallTouch(benchmark::State& state)
{
    DemoMatch demo;
    demo.PlaceBall({0, 0, BallFlight::kGroundHeight});
    for (auto _ : state)
        demo.match->ball.Touch({200000, 0, state.range(0)}, PlayerAction::None, nullptr);
}
BENCHMARK(BallTouch)->Arg(0)->Arg(100000);

/// One tick of a flying ball, on average over two seconds of flight.
static void BallFlies(benchmark::State& state)
{
    DemoMatch demo;
    demo.PlaceBall({0, 0, BallFlight::kGroundHeight}, {200000, 0, 100000});
    const BallState kicked = demo.match->ball.State();
    int tick = 0;
    for (auto _ : state) {
        if (++tick % 200 == 0) DemoMatch::State(demo.match->ball) = kicked;
        demo.match->ball.Process();
    }
}
BENCHMARK(BallFlies);

static void BallInHands(benchmark::State& state)
{
    DemoMatch demo;
    DemoMatch::State(*demo.match).forcedBallOwner = 3;
    for (auto _ : state) {
        demo.match->ball.Hold({0, 0, 12000}, PlayerAction::Catch, demo.Player(3));
        demo.match->ball.Process();
    }
}
BENCHMARK(BallInHands);

/// Working out when a player reaches a ball. The argument is its distance in metres.
static void PlayerBallReach(benchmark::State& state)
{
    DemoMatch demo;
    demo.PlacePlayer(5, {0, 0, 0});
    demo.PlaceBall({state.range(0) * 10000, 0, BallFlight::kGroundHeight});
    for (auto _ : state)
        demo.Player(5).UpdateBallReach();
}
BENCHMARK(PlayerBallReach)->Arg(2)->Arg(10)->Arg(40);

/// Contests between all pairs of players in open play.
static void PlayerContests(benchmark::State& state)
{
    DemoMatch demo;
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        demo.PlacePlayer(i, {i * 37 % 22 * 40000 - 440000, i * 53 % 22 * 25000 - 275000, 0});
    for (auto _ : state)
        demo.match->bodyContests.Resolve();
}
BENCHMARK(PlayerContests);
